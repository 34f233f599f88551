using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The wind that all plants feel.</summary>
public sealed class GlobalWindManager : ScriptComponent
{
    static readonly int VertexWind = Shader.PropertyId("_Wind");
    static readonly int UVWind = Shader.PropertyId("_WindUV");
    static readonly int Detail = Shader.PropertyId("_WindDetail");
    static readonly int Branch = Shader.PropertyId("_WindBranch");

    /// <summary>Metres by which it bends, three ways, and how much each leaf trembles.</summary>
    [Stored("BaseVeterxColorWind")]
    Vector4 baseWind = new(0.85f, 0.1f, 0.8f, 0.1f);

    /// <summary>In radians a second, like that of the quick wind.</summary>
    [Stored("VeterxColorWindFrequency")]
    float frequency = 0.75f;

    [Stored("VeterxColorDetailIntensity")]
    float detail = 0.13f;

    [Stored("VeterxColorBranchIntensity")]
    float branch = 0.3f;

    /// <summary>A second, quick wind, for textures and what is as light as a leaf.</summary>
    [Stored("UVWindFrequency")]
    float uvFrequency = 4;

    [Stored("UVWindAmplitude")]
    float uvAmplitude = 0.1f;

    public static GlobalWindManager Current => ClientParts.Component<GlobalWindManager>();

    /// <summary>Switched off, plants stay as the last gust bent them.</summary>
    public void SetWindEnabled(bool enabled) => Enabled = enabled;

    public void SetWindParams(float frequency, float uvFrequency, float uvAmplitude, Vector4 baseWind) =>
        (this.frequency, this.uvFrequency, this.uvAmplitude, this.baseWind) = (frequency, uvFrequency, uvAmplitude, baseWind);

    /// <param name="detail">How far leaves tremble.</param>
    /// <param name="branch">How far plants bend.</param>
    public void SetDetailAndBranch(float detail, float branch)
    {
        (this.detail, this.branch) = (detail, branch);
        Shader.SetGlobalFloat(Detail, detail);
        Shader.SetGlobalFloat(Branch, branch);
    }

    /// <summary>Until the next frame, unless the wind is off.</summary>
    public void SetGlobalWindVectors(Vector4 vertexWind, Vector4 uvWind)
    {
        Shader.SetGlobalVector(VertexWind, vertexWind);
        Shader.SetGlobalVector(UVWind, uvWind);
    }

    protected override void OnStart()
    {
        SetGlobalWindVectors(baseWind, baseWind);
        SetDetailAndBranch(detail, branch);
    }

    protected override void OnFrame()
    {
        var time = GameClock.RealTime;
        var sway = MathF.Sin(time * frequency);
        var (sine, cosine) = MathF.SinCos(time * uvFrequency);
        SetGlobalWindVectors(
            new Vector4(baseWind.AsVector3() * sway, baseWind.W),
            new Vector4(sine, 0, cosine, 0) * uvAmplitude);
    }
}
