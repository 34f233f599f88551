/*
 * Builds a plain scene in one pass: a camera, a sun, a ground plane and a row of primitive shapes,
 * one for each kind from Cube to Quad.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class Village : Demo
{
    public override string Summary => "a ground and twenty figures in the sun";

    public override void Build()
    {
        var eye = new SceneObject("Camera", typeof(Camera));
        eye.Transform.Position = new Vector3(0, 3, -10);
        eye.Transform.LookAt(new Vector3(0, 1, 0));
        var sun = new SceneObject("Sun", typeof(Light));
        sun.Transform.EulerAngles = new Vector3(50, 30, 0);
        SceneObject.CreatePrimitive(PrimitiveKind.Plane);
        // The enum's number also sets the place, so neighbours stand 2 apart: kind 3 would be at x
        // 1.
        for (var kind = PrimitiveKind.Cube; kind <= PrimitiveKind.Quad; kind++)
            SceneObject.CreatePrimitive(kind).Transform.Position = new Vector3((int)kind * 2 - 5, 1, 0);
    }
}
