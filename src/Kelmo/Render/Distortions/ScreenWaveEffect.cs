using Kelmo.Engine;

namespace Kelmo;

/// <summary>A <see cref="PictureWave"/> until it is switched off, over a picture that may be coarser.</summary>
public sealed class ScreenWaveEffect : CameraEffect
{
    internal PictureWave Wave { get; set; }

    internal float Divisor { get; set; } = 1;

    private protected override string ShaderFile => PictureWave.ShaderFile;

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material) =>
        Wave.Draw(source, destination, material, Divisor);
}
