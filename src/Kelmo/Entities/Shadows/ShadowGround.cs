using Kelmo.Engine;

namespace Kelmo;

/// <summary>Where a scene's ground is only a collider, shadows need a surface to fall on, which nobody sees.</summary>
static class ShadowGround
{
    const string Tag = "Ground";

    public static void Prepare()
    {
        if (SceneObject.FindByTag(Tag) is not { } ground)
            return;
        ground.Layer = GameDefines.Current.LayerGround;
        if (ground.FindComponent<MeshCollider>() is not { } collider || ground.FindComponent<MeshFilter>() != null)
            return;
        ground.AddComponent<MeshFilter>().SharedMesh = collider.Mesh;
        ground.FindOrAdd<MeshRenderer>().SharedMaterial = new Material(ScreenShaders.Find(nameof(ShadowGround)));
    }
}
