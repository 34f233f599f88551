using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A glow around what the camera drew brightly.</summary>
public sealed class BloomPass : PicturePass
{
    /// <summary>What changes the dark, the middle and the bright parts of the picture.</summary>
    static readonly int[] Grades = [Shader.PropertyId("_Dark"), Shader.PropertyId("_Middle"), Shader.PropertyId("_Bright")];

    readonly BloomPyramid pyramid = new();
    readonly Vector4[] grades = new Vector4[Grades.Length];

    public float intensity = 1.2f;
    public float threshold = 1;
    public float softThreshold;
    public float anamorphicRatio;
    public float diffusion = 7;
    public Colour addColour;
    public bool isFast;
    public bool isGraded;

    /// <summary>From 1 on, shows one level of the glow alone.</summary>
    public int shownLevel;

    internal override int Order => 20;

    private protected override string ShaderFile => nameof(BloomPyramid);

    /// <summary>Three colours in hundredths, one after the other.</summary>
    internal void Grade(ReadOnlySpan<float> values)
    {
        for (var i = 0; i < grades.Length; i++)
            grades[i] = new Vector4(values[i * 3], values[i * 3 + 1], values[i * 3 + 2], 0) / 100;
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        for (var i = 0; i < grades.Length; i++)
            material.SetVector(Grades[i], grades[i]);
        var look = BloomLook.Of(intensity, threshold, softThreshold, anamorphicRatio, diffusion, addColour, isFast);
        pyramid.Draw(Stack.Scene!, source, destination, material, look, isGraded, shownLevel);
    }
}
