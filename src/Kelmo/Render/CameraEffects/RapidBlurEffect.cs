/*
 * Shrinks the picture, blurs the small copy in rounds of an upright and an across pass, and
 * stretches the result over the destination. The public settings are read anew on each draw, so
 * changes show at once.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A blur of any strength, made of a smaller picture in several rounds.</summary>
public sealed class RapidBlurEffect : CameraEffect
{
    /// <summary>More show no difference.</summary>
    const int MostRounds = 16;

    const int Shrink = 0, Upright = 1, Across = 2;

    static readonly int Spread = Shader.PropertyId("_Spread");

    /// <summary>How often the sides are halved before.</summary>
    public int DownSampleNum = 1;

    public float BlurSpreadSize = 1;
    public int BlurIterations = 2;

    protected override void OnStart() => StopOnWeakDevice();

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        // The upper limit keeps 1 << halvings positive, as a shift by 31 would make it negative
        // and one by 32 would wrap round to 1.
        var halvings = Math.Clamp(DownSampleNum, 0, 30);
        var (width, height) = (source.Width >> halvings, source.Height >> halvings);
        if (width < 1 || height < 1)
            return;
        // A small pixel covers several of the source, so a spread of 4 after two halvings becomes
        // 1.
        var spread = BlurSpreadSize / (1 << halvings);
        material.SetFloat(Spread, spread);
        var small = PassChain.Begin(source, width, height, material, Shrink);
        for (var round = 0; round < Math.Min(BlurIterations, MostRounds); round++)
        {
            // Each round reaches 1 further than the one before, starting from the plain spread.
            material.SetFloat(Spread, spread + round);
            PassChain.Continue(ref small, material, Upright);
            PassChain.Continue(ref small, material, Across);
        }

        Graphics.Blit(small, destination);
        RenderTexture.ReleaseTemporary(small);
    }
}
