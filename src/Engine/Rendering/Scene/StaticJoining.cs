namespace Kelmo.Engine;

/// <summary>Prepares objects that never move for faster drawing.</summary>
public static class StaticJoining
{
    /// <summary>
    /// Marks all renderers of an object and below. Equal neighbours are drawn as one anyway, as fast as meshes that were
    /// copied into each other.
    /// </summary>
    public static void Join(SceneObject root)
    {
        foreach (var part in root.ComponentsBelow(typeof(MeshRenderer), true))
            ((MeshRenderer)part).IsStaticBatched = true;
    }
}
