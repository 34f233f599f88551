/*
 * Keeps one blur for the component's whole life, advances it each frame and draws it when the
 * stack runs the pass.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A <see cref="TimedBlurPass"/> of the main camera's picture.</summary>
public sealed class BlurPass : PicturePass
{
    internal TimedBlurPass Blur { get; } = new();

    internal override int Order => 60;

    /// <summary>
    /// Otherwise the shader would be sought under this class's own name.
    /// </summary>
    private protected override string ShaderFile => RadialBlur.ShaderFile;

    protected override void OnFrame() => Blur.Advance(this);

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material) =>
        Blur.Draw(source, destination, material);
}
