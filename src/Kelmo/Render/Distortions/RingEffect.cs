using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// A ring that runs outwards from a point of the picture, a step with each frame, and bends what lies behind it. Radii are
/// parts of the picture's height. When it is large enough it ends and calls a function of the scripts.
/// </summary>
public abstract class RingEffect : CameraEffect
{
    const float StepGrowth = 0.005f, LongestStep = 0.51f;

    static readonly int Centre = Shader.PropertyId("_Centre");
    static readonly int Radius = Shader.PropertyId("_Radius");
    static readonly int WaveSize = Shader.PropertyId("_WaveSize");
    static readonly int Shape = Shader.PropertyId("_Shape");

    Vector2 centre;
    float radius;
    float step;
    float maxRadius;
    float waveSize;
    Vector4 shape;
    LuaFunctionRef? ended;

    private protected abstract int Pass { get; }

    private protected virtual bool Accelerates => false;

    private protected sealed override string ShaderFile => nameof(RingEffect);

    /// <param name="step">By how much it grows with each frame.</param>
    /// <param name="shape">Two numbers and an edge, for the kinds that have them.</param>
    internal void Begin(
        Vector2 centre, float startRadius, float step, float maxRadius, float waveSize, LuaFunctionRef? onEnd,
        Vector4 shape = default)
    {
        (this.centre, radius, this.step) = (centre, startRadius, step);
        (this.maxRadius, this.waveSize, this.shape, ended) = (maxRadius, waveSize, shape, onEnd);
    }

    protected override void OnFrame()
    {
        // One that shrinks ends at its centre.
        if (!(radius < maxRadius) || radius < 0 && step <= 0)
        {
            Enabled = false;
            ended.RunOnce();
            return;
        }

        radius += step;
        if (Accelerates)
            step = Math.Min(step + StepGrowth, LongestStep);
    }

    private protected sealed override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        material.SetVector(Centre, new Vector4(centre, 0, 0));
        material.SetFloat(Radius, radius);
        material.SetFloat(WaveSize, waveSize);
        material.SetVector(Shape, shape);
        Bend(source, destination, material);
    }

    private protected virtual void Bend(RenderTexture source, RenderTexture destination, Material material) =>
        Graphics.Blit(source, destination, material, Pass);
}
