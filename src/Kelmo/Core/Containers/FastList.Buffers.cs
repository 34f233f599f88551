namespace Kelmo;

/// <summary>
/// The pooled mode: lists of one element type share their arrays, kept by capacity and dropped after a time without
/// use. An array taken again still holds what its last list left in it. Off unless someone switches it on before
/// the first list is made.
/// </summary>
public partial class FastList<T>
{
    static readonly Dictionary<int, Bucket> bucketsByCapacity = [];
    internal static bool usePooledBuffers;
    internal static float bufferIdleLimit = 30;

    Buffer? itemsBuffer;

    /// <summary>Gives a pooled array back and leaves the count alone: for lists about to be discarded.</summary>
    public void ReleasePooledBuffer()
    {
        if (usePooledBuffers)
            Drop();
    }

    internal static int NextPowerOfTwo(int n)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(n, Array.MaxLength);
        var power = 2;
        while (power < n)
            power = Doubled(power);
        return power;
    }

    /// <summary>Drops at most one array of each capacity, the first one idle for longer than the limit.</summary>
    internal static void TrimPool(float now)
    {
        foreach (var bucket in bucketsByCapacity.Values)
            bucket.TrimIdle(now);
    }

    internal static Buffer TakeBuffer(int capacity) => BucketOf(capacity).Take();

    internal static void GiveBackBuffer(Buffer? buffer, float now)
    {
        if (buffer == null)
            return;
        buffer.ReleaseTime = now;
        BucketOf(buffer.Array.Length).Free.Add(buffer);
    }

    static Bucket BucketOf(int capacity)
    {
        if (!bucketsByCapacity.TryGetValue(capacity, out var bucket))
            bucketsByCapacity.Add(capacity, bucket = new Bucket(capacity));
        return bucket;
    }

    void Replace(int capacity, int kept)
    {
        var old = items;
        var buffer = usePooledBuffers ? TakeBuffer(capacity) : null;
        var array = buffer?.Array ?? new T[capacity];
        if (old != null)
            Array.Copy(old, array, kept);
        Drop();
        items = array;
        itemsBuffer = buffer;
    }

    void Drop()
    {
        if (itemsBuffer != null)
            GiveBackBuffer(itemsBuffer, Environment.TickCount64 / 1000f);
        items = null;
        itemsBuffer = null;
    }

    internal sealed class Buffer(int capacity)
    {
        public readonly T[] Array = new T[capacity];
        public float ReleaseTime;
    }

    sealed class Bucket(int capacity)
    {
        public readonly List<Buffer> Free = [];

        public Buffer Take()
        {
            if (Free.Count == 0)
                return new Buffer(capacity);
            var oldest = Free[0];
            Free.RemoveAt(0);
            return oldest;
        }

        public void TrimIdle(float now)
        {
            var index = Free.FindIndex(buffer => now - buffer.ReleaseTime > bufferIdleLimit);
            if (index >= 0)
                Free.RemoveAt(index);
        }
    }
}
