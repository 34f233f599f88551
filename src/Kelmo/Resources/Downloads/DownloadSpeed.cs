using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Measures downloads once a second, in bytes a millisecond: mostly the whole run, a little the last seconds.
/// </summary>
internal sealed class DownloadSpeed
{
    const float SampleTime = 1000;

    readonly float[] samples = new float[5];
    bool isOn;
    float start;
    float lastTime;
    float lastBytes;
    float overall;

    public float Value => overall * 0.8f + samples.Average() * 0.2f;

    static float Now => GameClock.Time * 1000;

    public void Reset()
    {
        Array.Clear(samples);
        (isOn, overall, lastBytes) = (true, 0, 0);
        start = lastTime = Now;
    }

    public void Stop() => isOn = false;

    public void Sample(long bytes)
    {
        var elapsed = Now - lastTime;
        if (!isOn || elapsed < SampleTime)
            return;
        Array.Copy(samples, 1, samples, 0, samples.Length - 1);
        samples[^1] = Math.Max(bytes - lastBytes, 0) / elapsed;
        lastBytes = Math.Max(bytes, lastBytes);
        lastTime = Now;
        overall = bytes / (Now - start);
    }
}
