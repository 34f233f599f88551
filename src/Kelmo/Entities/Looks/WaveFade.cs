using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Lets an entity fade away in waves. Whoever hears of the end takes it away, for then it is whole again.</summary>
sealed class WaveFade : PassingLook
{
    const string ShaderName = "Character/Wave";

    static readonly int heightId = Shader.PropertyId("_WaveHeight");
    static readonly int countId = Shader.PropertyId("_WaveCount");

    float duration;
    float elapsed;

    /// <param name="height">How far the body is pushed aside, in metres.</param>
    /// <param name="count">Of waves on one metre of the body.</param>
    public void Start(float height, float count, float seconds, LuaFunctionRef? onEnd)
    {
        (duration, elapsed) = (seconds, 0);
        var isInWaves = IsShown;
        Begin(onEnd);
        if (isInWaves)
            return;
        foreach (var look in Looks.Whole)
        {
            look.SetShader(ShaderRegistry.Current.FindShader(ShaderName));
            foreach (var material in look.TakeOwnMaterials())
            {
                material.OrNull()?.SetFloat(heightId, height);
                material.OrNull()?.SetFloat(countId, count);
            }
        }
    }

    protected override bool GoOn()
    {
        elapsed += GameClock.FrameTime;
        if (!(elapsed <= duration))
            return false;
        Looks.SetAlpha(1 - elapsed / duration);
        return true;
    }

    protected override void TakeOff() => Looks.RestoreMaterials();
}
