/*
 * Keeps one ripple, gives it the limit of three seconds anew each frame, and draws it over what
 * passes of lower order left.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A <see cref="Ripple"/> of three seconds.</summary>
public sealed class ScreenWavePass : PicturePass
{
    const float Seconds = 3;

    internal Ripple Ripple { get; } = new();

    internal override int Order => 70;

    /// <summary>
    /// Otherwise the shader would be sought under this class's own name.
    /// </summary>
    private protected override string ShaderFile => Ripple.ShaderFile;

    protected override void OnFrame() => Ripple.EndAfter(Seconds, this);

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material) =>
        Ripple.Draw(source, destination, material);
}
