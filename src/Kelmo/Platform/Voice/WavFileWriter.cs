using System.Buffers.Binary;

namespace Kelmo;

/// <summary>Writes sounds as wave files with whole numbers of 16 bits.</summary>
static class WavFileWriter
{
    const int HeaderSize = 44;

    /// <param name="samples">Between -1 and 1, one value a channel.</param>
    public static void Save(string path, ReadOnlySpan<float> samples, int channels, int frequency)
    {
        var bytes = new byte[HeaderSize + samples.Length * sizeof(short)];
        WriteHeader(bytes, channels, frequency);
        for (var i = 0; i < samples.Length; i++)
            BinaryPrimitives.WriteInt16LittleEndian(
                bytes.AsSpan(HeaderSize + i * sizeof(short)), (short)(samples[i] * short.MaxValue));
        using var file = new StagedFile(path);
        file.Stream.Write(bytes);
        file.Finish();
    }

    static void WriteHeader(Span<byte> bytes, int channels, int frequency)
    {
        var size = channels * sizeof(short);
        "RIFF"u8.CopyTo(bytes);
        BinaryPrimitives.WriteInt32LittleEndian(bytes[4..], bytes.Length - 8);
        "WAVEfmt "u8.CopyTo(bytes[8..]);
        BinaryPrimitives.WriteInt32LittleEndian(bytes[16..], 16);
        BinaryPrimitives.WriteInt16LittleEndian(bytes[20..], 1);
        BinaryPrimitives.WriteInt16LittleEndian(bytes[22..], (short)channels);
        BinaryPrimitives.WriteInt32LittleEndian(bytes[24..], frequency);
        BinaryPrimitives.WriteInt32LittleEndian(bytes[28..], frequency * size);
        BinaryPrimitives.WriteInt16LittleEndian(bytes[32..], (short)size);
        BinaryPrimitives.WriteInt16LittleEndian(bytes[34..], 8 * sizeof(short));
        "data"u8.CopyTo(bytes[36..]);
        BinaryPrimitives.WriteInt32LittleEndian(bytes[40..], bytes.Length - HeaderSize);
    }
}
