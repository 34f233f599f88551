/*
 * Draws the wave that was last set, and has no step per frame that would end it.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A <see cref="PictureWave"/> until it is switched off.</summary>
public sealed class SteadyWavePass : PicturePass
{
    /// <summary>
    /// Switching the pass off leaves it as it is.
    /// </summary>
    internal PictureWave Wave { get; set; }

    internal override int Order => 80;

    private protected override string ShaderFile => PictureWave.ShaderFile;

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material) =>
        Wave.Draw(source, destination, material);
}
