using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Waves that run outwards over the picture for a while, as on water.</summary>
sealed class Ripple
{
    public const string ShaderFile = nameof(Ripple);

    static readonly int Look = Shader.PropertyId("_Look");
    static readonly int Elapsed = Shader.PropertyId("_Elapsed");

    Vector4 look;
    float speed;
    float start;
    LuaFunctionRef? ended;

    /// <param name="distanceFactor">How close the waves follow each other.</param>
    /// <param name="timeFactor">How fast each moves within the band; below 0 outwards.</param>
    /// <param name="waveWidth">Of the band that runs outwards, in parts of the picture.</param>
    /// <param name="waveSpeed">Of the band.</param>
    public void Set(
        float distanceFactor, float timeFactor, float totalFactor, float waveWidth, float waveSpeed, LuaFunctionRef? onEnd)
    {
        look = new Vector4(distanceFactor, timeFactor, totalFactor, waveWidth);
        (speed, ended) = (waveSpeed, onEnd);
    }

    public void Restart() => start = GameClock.Time;

    public void EndAfter(float seconds, ScreenEffect effect)
    {
        if (GameClock.Time - start <= seconds)
            return;
        effect.Enabled = false;
        ended.RunOnce();
    }

    public void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        material.SetVector(Look, look);
        material.SetFloat(Elapsed, (GameClock.Time - start) * speed);
        Graphics.Blit(source, destination, material);
    }
}
