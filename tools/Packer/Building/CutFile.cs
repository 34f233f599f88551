using System.Buffers.Binary;

namespace Kelmo.Packer;

/// <summary>
/// Finds photos and sounds whose end is missing. The decoders make do with the rest, so that nobody would hear of it.
/// </summary>
internal static class CutFile
{
    /// <summary>Writers that could not go back leave a size like this or above.</summary>
    const uint UnknownSize = 0x7FFF0000;

    public static void Check(string path, ReadOnlySpan<byte> bytes, SourceReader sources)
    {
        if (bytes switch
        {
            [0xFF, 0xD8, ..] => IsCutPhoto(bytes),
            [(byte)'O', (byte)'g', (byte)'g', (byte)'S', ..] => IsCutOgg(bytes),
            [(byte)'R', (byte)'I', (byte)'F', (byte)'F', ..] => IsCutWave(bytes),
            _ => false,
        })
            sources.Warn(new SourceValue(path, 0), "its end is missing");
    }

    /// <summary>The mark of the end counts only behind the head, which may hold a small photo of its own.</summary>
    static bool IsCutPhoto(ReadOnlySpan<byte> bytes)
    {
        const byte pixels = 0xDA;
        for (var at = 2; at + 4 <= bytes.Length; at += 2 + BinaryPrimitives.ReadUInt16BigEndian(bytes[(at + 2)..]))
            if (bytes[at + 1] == pixels)
                return bytes[at..].IndexOf(new byte[] { 0xFF, 0xD9 }) < 0;
        return true;
    }

    static bool IsCutOgg(ReadOnlySpan<byte> bytes)
    {
        const int head = 27;
        while (bytes.StartsWith("OggS"u8))
        {
            if (bytes.Length < head || bytes.Length < head + bytes[head - 1])
                return true;
            var size = head + bytes[head - 1];
            foreach (var part in bytes[head..size])
                size += part;
            if (bytes.Length < size)
                return true;
            bytes = bytes[size..];
        }

        return false;
    }

    static bool IsCutWave(ReadOnlySpan<byte> bytes)
    {
        const int head = 8;
        for (bytes = bytes[Math.Min(12, bytes.Length)..]; bytes.Length >= head;)
        {
            var size = BinaryPrimitives.ReadUInt32LittleEndian(bytes[4..]);
            if (size > bytes.Length - head)
                return size < UnknownSize;
            bytes = bytes[Math.Min(bytes.Length, head + (int)(size + (size & 1)))..];
        }

        return false;
    }
}
