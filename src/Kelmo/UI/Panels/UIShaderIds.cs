using Kelmo.Engine;

namespace Kelmo;

/// <summary>Values and switches of the shaders that change pictures of the UI.</summary>
public static class UIShaderIds
{
    public const string FastBlurKeyword = "FAST_BLUR";

    public static readonly int LuminanceId = Shader.PropertyId("_Luminance");
    public static readonly int BlurFactorId = Shader.PropertyId("_BlurFactor");
}
