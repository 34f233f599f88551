using Kelmo.Engine;

namespace Kelmo;

/// <summary>Darkens the picture and keeps it dark until it is switched off.</summary>
public sealed class ScreenFadeOut : CameraEffect
{
    static readonly int Amount = Shader.PropertyId("_Amount");

    float start;

    /// <summary>Part of the light that goes in a second.</summary>
    public float Speed { get; set; } = 0.5f;

    protected override void OnCreated()
    {
        if (SceneObject.FindComponent<Camera>() == null)
            ClientLog.Error("{0} cannot fade out: it has no camera", SceneObject.Name);
    }

    protected override void OnEnabled() => start = GameClock.Time;

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        material.SetFloat(Amount, Math.Clamp((GameClock.Time - start) * Speed, 0, 1));
        Graphics.Blit(source, destination, material);
    }
}
