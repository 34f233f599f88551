/*
 * Draws shadow casters into one area of a target: a draw is pushed, given the viewer's values and
 * the matrices passed in, filled by the scene, submitted and popped.
 */
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

internal sealed partial class RenderSystem
{
    /// <summary>Depths of everything that casts shadows onto what a camera sees.</summary>
    public void DrawCasters(in DrawTarget target, PixelArea part, Camera viewer, in Matrix view, in Matrix projection, bool isNear)
    {
        var draw = Push(null, target);
        try
        {
            var values = BaseValues(part);
            // Must precede the matrices below, which replace any that the viewer wrote.
            viewer.Write(ref values);
            (values.View, values.Projection, values.ViewProjection) = (view, projection, view * projection);
            draw.SetView(values, values.ViewProjection);
            viewer.Choose(draw);
            (draw.LayersAreSpheres, draw.Lights, draw.IsRepeated) = (true, LightParts.Casting, true);
            Bind(target, part, ClearParts.None);
            Scene.CollectCasters(draw, isNear);
            draw.Submit(null);
        }
        finally
        {
            // Keeps Push paired when collecting or submitting throws.
            Pop();
        }
    }
}
