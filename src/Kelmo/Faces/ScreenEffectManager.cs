using System.Numerics;
using Kelmo.Engine;
using Matrix4x4 = Kelmo.Engine.Matrix4x4;

namespace Kelmo;

/// <summary>
/// Chooses the passes that the main camera's picture goes through. Without a main camera nothing happens. For scripts
/// alone: C# asks <see cref="MainPicture"/>.
/// </summary>
public partial class ScreenEffectManager : ScriptComponent
{
    const int MatrixValues = 12, GradeValues = 9;

    static readonly int ScriptMatrix = Shader.PropertyId("_ScriptMatrix");

    /// <summary>With all passes and their values.</summary>
    public static void RemoveEffect() => MainPicture.Remove();

    public static void SetBloom(
        bool enable, float intensity, float threshold, float softThreshold, float anamorphicRatio, float diffusion,
        Colour addColour, bool fastMode)
    {
        if (MainPicture.Switch<BloomPass>(enable) is not { } bloom || !enable)
            return;
        (bloom.intensity, bloom.threshold, bloom.softThreshold) = (intensity, threshold, softThreshold);
        (bloom.anamorphicRatio, bloom.diffusion) = (anamorphicRatio, diffusion);
        (bloom.addColour, bloom.isFast) = (addColour, fastMode);
    }

    /// <summary>From 1 on, shows one level of the glow alone.</summary>
    public static void SetBloomOption(int stage)
    {
        if (MainPicture.Find<BloomPass>() is { } bloom)
            bloom.shownLevel = stage;
    }

    /// <summary>0 both kinds of fog, 1 by distance only, 2 by height only.</summary>
    public static void SetFogMode(int mode)
    {
        if (MainPicture.Find<FogPass>() is { } fog)
            fog.mode = mode;
    }

    public static void SetHeightFog(
        bool enable, float density, float startHeight, float heightFallOff, float startDistance, float distanceFallOff,
        Colour colour, bool linearHeight, bool linearDistance)
    {
        if (MainPicture.Switch<FogPass>(enable) is not { } fog || !enable)
            return;
        (fog.density, fog.colour) = (density, colour);
        (fog.startHeight, fog.heightFallOff, fog.isHeightLinear) = (startHeight, heightFallOff, linearHeight);
        (fog.startDistance, fog.distanceFallOff, fog.isDistanceLinear) = (startDistance, distanceFallOff, linearDistance);
    }

    /// <summary>Only gets ready for passes.</summary>
    public static void SetNoOpSwitch(bool flag) => MainPicture.Open();

    public static void SetFlareLayer(bool enable)
    {
        if (Camera.Main is { } eye)
            eye.SceneObject.FindOrAdd<FlareLayer>().Enabled = enable;
    }

    /// <param name="values">Three colours in hundredths, for dark, middle and bright parts. Fewer change nothing.</param>
    public static void SetBloomExtra(bool enable, float[] values)
    {
        if (enable && values.Length < GradeValues || MainPicture.Find<BloomPass>() is not { } bloom)
            return;
        bloom.isGraded = enable;
        if (enable)
            bloom.Grade(values);
    }

    /// <param name="values">Three rows of four, for all shaders. Fewer change nothing.</param>
    public static void SetGlobalMatrix(float[] values)
    {
        if (values.Length < MatrixValues)
            return;
        var matrix = Matrix4x4.Identity;
        for (var row = 0; row < MatrixValues / 4; row++)
            matrix.SetRow(row, new Vector4(values.AsSpan(row * 4, 4)));
        Shader.SetGlobalMatrix(ScriptMatrix, matrix);
    }

    /// <summary>1 is neutral for all three.</summary>
    public static void SetColourScreen(bool enable, float saturation, float brightness, float contrast)
    {
        if (MainPicture.Switch<ColourPass>(enable) is { } colours)
            (colours.saturation, colours.brightness, colours.contrast) = (saturation, brightness, contrast);
    }

    /// <summary>Smooths edges while there is fog, though its density be 0: that is the quickest way.</summary>
    public static void SetFxaa(bool enable)
    {
        if (MainPicture.Find<FogPass>() is { } fog)
            fog.smoothsEdges = enable;
    }
}
