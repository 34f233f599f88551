namespace Kelmo.Engine;

/// <summary>
/// A sound. Samples lie between -1 and 1, one value a channel, and offsets count moments, not values.
/// </summary>
public sealed class AudioClip : EngineObject
{
    readonly SampleStore store;

    internal AudioClip(SampleStore store) => this.store = store;

    /// <summary>Moments, each with one value a channel.</summary>
    public int Samples => store.Length;

    public int Channels => store.Channels;

    /// <summary>Moments a second.</summary>
    public int Frequency => store.Frequency;

    /// <summary>In seconds.</summary>
    public float Length => (float)Samples / Frequency;

    /// <summary>Whether all samples are there; those of a file are read when they are first needed.</summary>
    public bool IsLoaded => store.IsComplete;

    /// <summary>Bytes that the samples take now.</summary>
    public long MemorySize => store.MemorySize;

    internal override long HeldBytes => MemorySize;

    internal SampleStore Store => store;

    /// <summary>The values are the clip's own from now on.</summary>
    public static AudioClip Create(string name, float[] values, int channels, int frequency) =>
        new(new SampleStore(values, channels, frequency)) { Name = name };

    /// <summary>A silent clip, to be filled with <see cref="SetData"/>.</summary>
    public static AudioClip Create(string name, int samples, int channels, int frequency)
    {
        if (samples is < 1 or > 1 << 28 || channels is < 1 or > 8 || frequency is < 1000 or > 384_000)
            throw new ArgumentException($"no sound has {samples} samples, {channels} channels and {frequency} Hz");
        return new AudioClip(new SampleStore(new float[(long)samples * channels], channels, frequency)) { Name = name };
    }

    /// <summary>Starts reading the samples on another thread. Playing does the same.</summary>
    public void LoadData() => store.Load();

    /// <summary>Fills the array, beginning again at the clip's start when it reaches the end.</summary>
    public void GetData(float[] into, int offset)
    {
        store.WaitUntilComplete();
        for (int i = 0, at = Start(offset); i < into.Length; i++, at = at + 1 == Samples * Channels ? 0 : at + 1)
            into[i] = store[at];
    }

    public void SetData(float[] samples, int offset)
    {
        store.WaitUntilComplete();
        for (int i = 0, at = Start(offset); i < samples.Length; i++, at = at + 1 == Samples * Channels ? 0 : at + 1)
            store[at] = samples[i];
    }

    private protected override EngineObject Duplicate()
    {
        store.WaitUntilComplete();
        var samples = new float[Samples * Channels];
        for (var i = 0; i < samples.Length; i++)
            samples[i] = store[i];
        return new AudioClip(new SampleStore(samples, Channels, Frequency)) { Name = Name };
    }

    private protected override void OnEnd() => store.Abandon();

    int Start(int offset) => (uint)offset < (uint)Samples
        ? offset * Channels
        : throw new ArgumentOutOfRangeException(nameof(offset), offset, $"{Name} has {Samples} samples");
}
