using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// A picture that is thrown on the ground from above, around the entity.
public partial class SceneEntity
{
    const string ProjectorShader = "Ground/Projector";
    const string ProjectorPicture = "effect/ground_ring.tex";
    const string ProjectorFalloff = "effect/ground_falloff.tex";

    Projector? projector;
    Vector3 projectorOffset;

    /// <summary>Size and ignored layers count the first time only.</summary>
    public void ShowGroundProjector(
        float size, float brightness, float farClip, int ignoreLayers, Colour colour, float aspect, Vector3 offset)
    {
        if (!NeedsModel() || GameDefines.Current.GroundProjectorsOff)
            return;
        if (projector == null)
        {
            projector = MakeProjector(size, ignoreLayers);
            projector.Transform.Position = position + offset;
        }

        projector.SceneObject.SetActive(true);
        (projector.FarClip, projector.Aspect, projectorOffset) = (farClip, aspect, offset);
        projector.Material!.SetFloat(ShaderRegistry.BrightnessId, brightness);
        projector.Material.SetColour(ShaderRegistry.ColorId, colour);
    }

    public void HideGroundProjector()
    {
        if (projector != null)
            projector.SceneObject.SetActive(false);
    }

    static Projector MakeProjector(float size, int ignoreLayers)
    {
        var made = new SceneObject("Ground projector").AddComponent<Projector>();
        made.Transform.EulerAngles = new Vector3(90, 0, 0);
        (made.Orthographic, made.OrthographicSize, made.IgnoreLayers) = (true, size, ignoreLayers);
        made.Material = new Material(ShaderRegistry.CurrentInstance.FindShader(ProjectorShader)!);
        made.Material.SetTexture(ShaderRegistry.BlitSourceId, Clamped(ProjectorPicture));
        made.Material.SetTexture("_FalloffTex", Clamped(ProjectorFalloff));
        return made;
    }

    static Texture2D? Clamped(string name)
    {
        var texture = BundleAssetHelper.LoadTexture(name + PackageLayout.BundleExtension);
        if (texture != null)
            texture.WrapMode = TextureWrapMode.Clamp;
        return texture;
    }

    void PlaceProjector()
    {
        if (projector == null)
            return;
        var hidden = GameDefines.Current.HeightLevel6 + GameDefines.Current.HeightStep / 2;
        projector.Transform.Position =
            GameDefines.Current.GroundProjectorsOff ? position with { Y = hidden } : position + projectorOffset;
    }

    void ReleaseProjector()
    {
        if (projector != null)
        {
            EngineObject.DestroyNow(projector.Material, assets: true);
            EngineObject.DestroyNow(projector.SceneObject);
        }

        (projector, projectorOffset) = (null, Vector3.Zero);
    }
}
