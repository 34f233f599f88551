using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>
/// A bundle: header (magic, version, whole length, checksum of all that follows, directory length), directory, data.
/// </summary>
internal static class BundleFormat
{
    public const uint Magic = 0x424D4C4B;
    public const int Version = 1;
    public const int HeaderSize = 24;

    public static uint Checksum(uint sum, ReadOnlySpan<byte> bytes)
    {
        foreach (var word in MemoryMarshal.Cast<byte, ulong>(bytes))
            sum = BitOperations.Crc32C(sum,
                BitConverter.IsLittleEndian ? word : BinaryPrimitives.ReverseEndianness(word));
        foreach (var rest in bytes[(bytes.Length & ~7)..])
            sum = BitOperations.Crc32C(sum, rest);
        return sum;
    }
}
