/*
 * Throws a tinted picture straight down on the ground, at an entity's position plus an offset. The
 * first Show builds the projector; later calls reuse it and overwrite its settings, while Hide
 * only switches it off. It hangs under a common root, so OnMoved has to copy the entity's position
 * to it. OnEnd destroys it with its material.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A picture that is thrown on the ground from above, around an entity.</summary>
sealed class GroundProjector : EntityPart
{
    const string ShaderName = "Ground/Projector";
    const string Picture = "effect/ground_ring.tex";
    const string Falloff = "effect/ground_falloff.tex";

    Projector? projector;
    Vector3 offset;

    public void Show(
        float size, float brightness, float farClip, int ignoreLayers, Colour colour, float aspect, Vector3 newOffset)
    {
        if (projector == null)
            projector = Make();
        projector.SceneObject.SetActive(true);
        (projector.OrthographicSize, projector.IgnoreLayers) = (size, ignoreLayers);
        (projector.FarClip, projector.Aspect, offset) = (farClip, aspect, newOffset);
        var material = projector.Material!;
        material.SetFloat(ShaderRegistry.BrightnessId, brightness);
        material.SetColour(ShaderRegistry.ColorId, colour);

        // They may have been downloaded since the last time.
        material.SetTexture(ShaderRegistry.BlitSourceId, Clamped(Picture));
        material.SetTexture("_FalloffTex", Clamped(Falloff));
        // Applies the new offset at once, even if the entity stands still.
        OnMoved();
    }

    public void Hide()
    {
        if (projector != null)
            projector.SceneObject.SetActive(false);
    }

    public override void OnMoved()
    {
        if (projector == null)
            return;
        var position = Entity.GetPosition();
        // With GroundProjectorsOff the projector stays active but is parked at this height,
        // without the offset: a HeightLevel6 of 60 and a HeightStep of 4 would give 62.
        var outOfSight = GameDefines.Current.HeightLevel6 + GameDefines.Current.HeightStep / 2;
        projector.Transform.Position =
            GameDefines.Current.GroundProjectorsOff ? position with { Y = outOfSight } : position + offset;
    }

    public override void OnEnd()
    {
        if (projector == null)
            return;
        // Comes first, as it is reached through the projector, which goes with its scene object.
        // That object would not take a material made by code with it.
        EngineObject.DestroyNow(projector.Material, assets: true);
        EngineObject.DestroyNow(projector.SceneObject);
    }

    static Projector Make()
    {
        var made = new SceneObject("Ground projector").AddComponent<Projector>();
        made.Transform.SetParent(ObjectParkingRoots.Current.EntityModelRoot);
        // A quarter turn about X points it downwards.
        made.Transform.EulerAngles = new Vector3(90, 0, 0);
        made.Orthographic = true;
        made.Material = new Material(ShaderRegistry.Current.FindShader(ShaderName)!);
        return made;
    }

    static Texture2D? Clamped(string name)
    {
        var texture = BundleAssetHelper.LoadTexture(name + PackageLayout.BundleExtension);
        if (texture != null)
            texture.WrapMode = TextureWrapMode.Clamp;
        return texture;
    }
}
