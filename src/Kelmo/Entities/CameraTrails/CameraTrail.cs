using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Keeps what a camera saw before, above all of the player's own model, and mixes it into its picture.</summary>
public abstract class CameraTrail : CameraEffect
{
    /// <summary>Of the point that tells how the camera moves, in metres.</summary>
    const float Distance = 10;

    static readonly int trailId = Shader.PropertyId("_Trail"), keptId = Shader.PropertyId("_Kept"),
        shiftId = Shader.PropertyId("_Shift"), heroId = Shader.PropertyId("_Hero");

    Camera? eye;
    RenderTexture? trail;
    Vector3 mark;

    /// <summary>The model alone, over nothing; null until it was seen.</summary>
    private protected RenderTexture? Hero { get; private set; }

    /// <summary>How far the ground has moved over the picture in this frame, to be added to its coordinates.</summary>
    private protected Vector2 Shift { get; private set; }

    protected override void OnDisabled()
    {
        Forget();
        base.OnDisabled();
    }

    protected override void OnDestroyed()
    {
        if (eye != null)
            EngineObject.DestroyNow(eye.SceneObject);
    }

    private protected void Follow(Camera main)
    {
        var place = main.WorldToViewport(mark);
        Shift = new Vector2(0.5f - place.X, 0.5f - place.Y);
        mark = main.Transform.Position + main.Transform.Forward * Distance;
    }

    /// <summary>Draws the model with the lens of the main camera.</summary>
    /// <param name="rotation">Null for that of the main camera.</param>
    private protected void See(Camera main, int width, int height, Quaternion? rotation = null)
    {
        var wanted = new RenderTextureDescriptor
        {
            Width = width,
            Height = height,
            DepthBits = 24,
            Samples = Quality.AntiAliasing,
        };
        if (Hero == null || Hero.Descriptor != wanted)
        {
            Forget();
            Hero = RenderTexture.GetTemporary(wanted);
        }

        if (eye == null)
        {
            eye = new SceneObject("Eye for trails").AddComponent<Camera>();
            eye.Enabled = false;
        }

        eye.CopySettings(main);
        (eye.ClearMode, eye.BackgroundColour) = (ClearMode.Colour, Colour.Clear);
        (eye.TargetTexture, eye.ViewportRect, eye.Aspect) = (Hero, new Rect(0, 0, 1, 1), main.Aspect);
        eye.CullingMask = 1 << GameDefines.Current.LayerMainRole;
        if (rotation is { } turned)
            eye.Transform.Rotation = turned;
        eye.Render();
    }

    /// <summary>Makes a new trail of a picture and the old trail, and hands it to the material.</summary>
    /// <param name="kept">Of the old trail.</param>
    private protected void Mix(
        RenderTexture seen, Material material, int pass, float kept, Vector2 shift, int softeningRounds = 0)
    {
        material.SetTexture(trailId, trail);
        material.SetFloat(keptId, trail == null ? 0 : kept);
        material.SetVector(shiftId, new Vector4(shift, 0, 0));
        var mixed = PassChain.Begin(seen, seen.Width, seen.Height, material, pass);
        for (var round = 0; round < softeningRounds; round++)
            PassChain.Continue(ref mixed, material, 0);
        Release(trail);
        trail = mixed;
        material.SetTexture(trailId, trail);
        material.SetTexture(heroId, Hero);

        // Nobody looks: neither picture was drawn.
        if (!Camera.FillsPixels)
            Forget();
    }

    private protected void Forget()
    {
        Release(trail);
        Release(Hero);
        (trail, Hero) = (null, null);
    }

    static void Release(RenderTexture? picture)
    {
        if (picture != null)
            RenderTexture.ReleaseTemporary(picture);
    }
}
