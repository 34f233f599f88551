using System.Buffers;

namespace Kelmo;

/// <summary>Bytes as they came in. They go back to the pool once the reader and every waiting message let go.</summary>
internal sealed class ReceiveBlock(int size)
{
    int users = 1;

    public byte[] Bytes { get; } = ArrayPool<byte>.Shared.Rent(size);

    public bool IsShared => Volatile.Read(ref users) > 1;

    public void Share() => Interlocked.Increment(ref users);

    public void Release()
    {
        if (Interlocked.Decrement(ref users) == 0)
            ArrayPool<byte>.Shared.Return(Bytes);
    }
}
