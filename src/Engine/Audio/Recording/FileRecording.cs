namespace Kelmo.Engine;

/// <summary>Plays a sound file to whoever records, in step with the frames; then it is silent.</summary>
internal sealed class FileRecording(AudioClip clip, int frequency) : IRecording
{
    double position;
    double owed;

    public int Read(Span<float> into, float frameTime)
    {
        owed += frameTime * frequency;
        var count = (int)Math.Min(owed, into.Length);
        owed -= count;
        clip.Store.WaitUntilComplete();
        for (var i = 0; i < count; i++)
        {
            into[i] = (int)position < clip.Samples ? clip.Store[(int)position * clip.Channels] : 0;
            position += clip.Frequency / (double)frequency;
        }

        return count;
    }

    public void Dispose()
    {
    }
}
