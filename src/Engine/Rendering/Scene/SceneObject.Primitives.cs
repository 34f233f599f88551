/*
 * Builds a scene object named after its kind, with a mesh filter and a mesh renderer that take
 * mesh and shared material from the runtime's primitives.
 */
namespace Kelmo.Engine;

public sealed partial class SceneObject
{
    /// <summary>A simple shape that is drawn.</summary>
    public static SceneObject CreatePrimitive(PrimitiveKind kind)
    {
        var primitives = Runtime.Current.Rendering.Primitives;
        var made = new SceneObject(kind.ToString());
        ((MeshFilter)made.AddComponent(typeof(MeshFilter))).SharedMesh = primitives[kind];
        ((MeshRenderer)made.AddComponent(typeof(MeshRenderer))).SharedMaterial = primitives.Material;
        return made;
    }
}
