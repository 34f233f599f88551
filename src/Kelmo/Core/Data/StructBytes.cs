using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Kelmo;

/// <summary>Records of plain numbers to bytes and back, as they lie in files: in order, lowest byte first.</summary>
public static class StructBytes
{
    public static byte[] StructToBytes<T>(T record) where T : unmanaged
    {
        var bytes = new byte[SizeOf<T>()];
        MemoryMarshal.Write(bytes, record);
        return bytes;
    }

    /// <summary>The record at the start of the bytes; null when they are fewer than it needs.</summary>
    public static T? BytesToStruct<T>(ReadOnlySpan<byte> bytes) where T : unmanaged =>
        MemoryMarshal.TryRead<T>(bytes, out var record) ? record : null;

    public static int SizeOf<T>() where T : unmanaged => Unsafe.SizeOf<T>();
}
