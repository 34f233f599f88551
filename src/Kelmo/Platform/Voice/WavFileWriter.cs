/*
 * Turns float samples into a complete 16-bit PCM wave file in memory and then writes it through a
 * StagedFile in one piece. Save sizes the whole buffer first, because Header derives both of its
 * length fields from the total, and then fills in the samples behind the header.
 */
using System.Buffers.Binary;

namespace Kelmo;

/// <summary>Writes sounds as wave files with whole numbers of 16 bits.</summary>
static class WavFileWriter
{
    public const int HeaderSize = 44;

    /// <param name="samples">Between -1 and 1, one value a channel.</param>
    public static void Save(string path, ReadOnlySpan<float> samples, int channels, int frequency)
    {
        var bytes = new byte[HeaderSize + samples.Length * sizeof(short)];
        Header(bytes.Length, channels, frequency).CopyTo(bytes.AsSpan());
        // Scaling by 32767 maps 1 to 32767 and -1 to -32767. The cast cuts off the fraction, so
        // 0.5 becomes 16383.
        for (var i = 0; i < samples.Length; i++)
            BinaryPrimitives.WriteInt16LittleEndian(
                bytes.AsSpan(HeaderSize + i * sizeof(short)), (short)(samples[i] * short.MaxValue));
        using var file = new StagedFile(path);
        file.Stream.Write(bytes);
        file.Finish();
    }

    /// <summary>How a file of that length begins.</summary>
    public static byte[] Header(int length, int channels, int frequency)
    {
        // Bytes for one moment across the channels: 4 for stereo, which at 44100 Hz makes 176400
        // bytes a second.
        var size = channels * sizeof(short);
        var bytes = new byte[HeaderSize];
        "RIFF"u8.CopyTo(bytes);
        // RIFF does not count its own first 8 bytes. For 100 samples the length is 244, which
        // gives 236 here and 200 for the data.
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(4), length - 8);
        "WAVEfmt "u8.CopyTo(bytes.AsSpan(8));
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(16), 16);
        BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(20), 1);
        BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(22), (short)channels);
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(24), frequency);
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(28), frequency * size);
        BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(32), (short)size);
        BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(34), 8 * sizeof(short));
        "data"u8.CopyTo(bytes.AsSpan(36));
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(40), length - HeaderSize);
        return bytes;
    }
}
