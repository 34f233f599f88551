namespace Kelmo.Engine;

/// <summary>
/// The samples of a clip, channel after channel within each moment. A decoder may still be adding to them while the
/// mixer reads: what is ready never moves.
/// </summary>
internal sealed class SampleStore
{
    const int BlockBits = 16;
    const int BlockSize = 1 << BlockBits;

    /// <summary>Some 20 minutes of music. A small file may hold days of silence.</summary>
    const int MostValues = 1 << 27;

    readonly Action<SampleStore>? decode;
    readonly CancellationTokenSource abandoned = new();
    float[]? exact;
    short[][] blocks = [];
    int ready;
    Task? loading;

    public SampleStore(float[] samples, int channels, int frequency)
    {
        (exact, ready, Channels, Frequency) = (samples, samples.Length, channels, frequency);
        (Length, IsComplete) = (samples.Length / channels, true);
    }

    /// <param name="length">What the file promises; the decoder may find fewer or more moments.</param>
    /// <param name="decode">Calls <see cref="Add"/> until there is nothing more, on another thread.</param>
    public SampleStore(int length, int channels, int frequency, Action<SampleStore> decode) =>
        (Length, Channels, Frequency, this.decode) = (length, channels, frequency, decode);

    public int Channels { get; }

    public int Frequency { get; }

    public int Length { get; private set; }

    public bool IsComplete { get; private set; }

    /// <summary>Nobody will read any more: a decoder that takes long had better stop.</summary>
    public CancellationToken Abandoned => abandoned.Token;

    public long MemorySize =>
        (exact?.LongLength ?? 0) * sizeof(float) + (long)blocks.Length * BlockSize * sizeof(short);

    /// <summary>Moments that can be read.</summary>
    public int Ready => Volatile.Read(ref ready) / Channels;

    public float this[int index]
    {
        get => exact is { } samples
            ? samples[index]
            : blocks[index >> BlockBits][index & (BlockSize - 1)] * (1f / 32768);
        set
        {
            if (exact == null)
                (exact, blocks) = (ToExact(), []);
            exact[index] = value;
        }
    }

    public void Load() => loading ??= decode == null ? Task.CompletedTask : Task.Run(Decode);

    public void Abandon() => abandoned.Cancel();

    public void WaitUntilComplete()
    {
        Load();
        loading!.Wait();
    }

    /// <summary>Whole moments. Called by the decoder alone.</summary>
    public void Add(ReadOnlySpan<short> samples)
    {
        var end = ready;
        if (end > MostValues)
            throw new InvalidDataException("it is too long");
        foreach (var sample in samples)
        {
            if ((end & (BlockSize - 1)) == 0)
                blocks = [.. blocks, new short[BlockSize]];
            blocks[end >> BlockBits][end++ & (BlockSize - 1)] = sample;
        }

        Volatile.Write(ref ready, end);
    }

    void Decode()
    {
        try
        {
            decode!(this);
        }
        catch (Exception exception)
        {
            EngineLog.Write($"A sound breaks off: {exception.Message}", LogKind.Warning);
        }

        Length = Ready;
        IsComplete = true;
    }

    float[] ToExact()
    {
        var samples = new float[ready];
        for (var i = 0; i < samples.Length; i++)
            samples[i] = this[i];
        return samples;
    }
}
