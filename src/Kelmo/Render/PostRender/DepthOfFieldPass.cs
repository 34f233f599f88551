using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Keeps sharp what is as far away as a chosen thing, while that is close.</summary>
public sealed class DepthOfFieldPass : PicturePass
{
    /// <summary>More show no difference.</summary>
    const int MostRounds = 16;

    const int Upright = 0, Across = 1, Combine = 2;

    static readonly int Depth = Shader.PropertyId("_Depth");
    static readonly int Focus = Shader.PropertyId("_Focus");
    static readonly int Sharpness = Shader.PropertyId("_Sharpness");
    static readonly int Step = Shader.PropertyId("_Step");
    static readonly int Blurred = Shader.PropertyId("_Blurred");

    /// <summary>Finds the thing; without it nothing is blurred.</summary>
    public Func<Transform?>? focus;

    /// <summary>How close the thing must be, as part of the way from the near plane to the far one.</summary>
    public float blurDistance = 0.02f;

    /// <summary>From 0, almost everything is blurred, to 1, nothing is.</summary>
    public float range = 0.5f;

    /// <summary>By how much further samples lie apart with each round.</summary>
    public float spread = 0.6f;

    public int iterations = 3;

    /// <summary>How much smaller the picture is while it is blurred.</summary>
    public int divisor = 2;

    internal override int Order => 40;

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        var eye = SceneObject.FindComponent<Camera>()!;
        var away = focus?.Invoke().OrNull() is { } thing ? Vector3.Distance(thing.Position, Transform.Position) : float.NaN;
        if (!(MathF.Abs((away - eye.NearClip) / (eye.FarClip - eye.NearClip)) < blurDistance))
        {
            Graphics.Blit(source, destination);
            return;
        }

        var small = PassChain.Smaller(source, divisor);
        Graphics.Blit(source, small);
        for (var round = 0; round < Math.Min(iterations, MostRounds); round++)
        {
            material.SetFloat(Step, spread * round + 1);
            PassChain.Continue(ref small, material, Upright);
            PassChain.Continue(ref small, material, Across);
        }

        material.SetTexture(Depth, Stack.Depth);
        material.SetFloat(Focus, away);
        material.SetFloat(Sharpness, range);
        material.SetTexture(Blurred, small);
        Graphics.Blit(source, destination, material, Combine);
        RenderTexture.ReleaseTemporary(small);
    }
}
