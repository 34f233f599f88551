using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Light around what is bright: drawn smaller and smaller, and added up on the way back.</summary>
sealed class BloomPyramid
{
    /// <summary>Passes of the shader; the first three have a fast variant behind them.</summary>
    const int Bright = 0, Down = 2, Up = 4, Combine = 6, CombineGraded = 10;

    const int MostLevels = 16;

    static readonly int SampleScale = Shader.PropertyId("_SampleScale");
    static readonly int Threshold = Shader.PropertyId("_Threshold");
    static readonly int Intensity = Shader.PropertyId("_Intensity");
    static readonly int AddColour = Shader.PropertyId("_AddColour");
    static readonly int Most = Shader.PropertyId("_Most");
    static readonly int Picture = Shader.PropertyId("_Picture");

    readonly RenderTexture[] levels = new RenderTexture[MostLevels];

    /// <param name="scene">What glows.</param>
    /// <param name="picture">What the glow is laid over.</param>
    /// <param name="isGraded">Whether the material's three colours for dark, middle and bright parts count.</param>
    /// <param name="shownLevel">From 1 on, shows that level of the glow and nothing else.</param>
    public void Draw(
        RenderTexture scene, RenderTexture picture, RenderTexture destination, Material material, in BloomLook look,
        bool isGraded = false, int shownLevel = 0)
    {
        var (width, height, count, scale) = Measure(scene.Width, scene.Height, look);
        Write(material, look, scale);
        var fast = look.IsFast ? 1 : 0;
        var format = scene.Descriptor.Format;
        for (var i = 0; i < count; i++)
        {
            levels[i] = RenderTexture.GetTemporary(new RenderTextureDescriptor
            {
                Width = Math.Max(width >> i, 1), Height = Math.Max(height >> i, 1), Format = format,
            });
            Graphics.Blit(i == 0 ? scene : levels[i - 1], levels[i], material, (i == 0 ? Bright : Down) + fast);
        }

        for (var i = count - 1; i > 0; i--)
            Graphics.Blit(levels[i], levels[i - 1], material, Up + fast);
        material.SetTexture(Picture, picture);
        if (shownLevel >= 1 && shownLevel <= count)
            Graphics.Blit(levels[shownLevel - 1], destination);
        else
            Graphics.Blit(levels[0], destination, material, isGraded ? CombineGraded : Combine);
        for (var i = 0; i < count; i++)
            RenderTexture.ReleaseTemporary(levels[i]);
    }

    /// <summary>The size of the first level, how many there are, and how far apart samples lie on the way back.</summary>
    internal static (int Width, int Height, int Levels, float Scale) Measure(int width, int height, in BloomLook look)
    {
        var ratio = Math.Clamp(look.Ratio, -1, 1);
        var firstWidth = Math.Max((int)(width / (2 + Math.Min(ratio, 0))), 1);
        var firstHeight = Math.Max((int)(height / (2 - Math.Max(ratio, 0))), 1);
        var steps = MathF.Log2(Math.Max(firstWidth, firstHeight)) + Math.Min(look.Diffusion, 10) - 10;
        var whole = MathF.Floor(steps);

        // The first step keeps the size, so it needs no level.
        return (firstWidth, firstHeight, (int)Math.Clamp(whole - 1, 1, MostLevels), 0.5f + steps - whole);
    }

    static void Write(Material material, in BloomLook look, float scale)
    {
        var knee = look.Threshold * look.SoftThreshold + 0.00001f;
        material.SetFloat(SampleScale, scale);
        material.SetVector(Threshold, new Vector4(look.Threshold, look.Threshold - knee, knee * 2, 0.25f / knee));
        material.SetFloat(Intensity, look.Intensity);
        material.SetColour(AddColour, look.Added);
        material.SetFloat(Most, look.Most);
    }
}
