/*
 * Walks the chunks of a wave file, takes the format and the sample data from them, and converts
 * the samples to floats at once, so the resulting store is complete from the start. Read finds and
 * checks the header fields; Convert picks the arithmetic by kind and bits. The walk ends at the
 * first data chunk that is not empty, so the format has to come before it.
 */
using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>Reads uncompressed wave files with whole numbers of 8 to 32 bits or with floating point ones.</summary>
internal static class WaveFile
{
    const int PlainFormat = 1, FloatFormat = 3, ExtendedFormat = 0xFFFE;

    public static SampleStore Read(byte[] bytes)
    {
        ReadOnlySpan<byte> format = default, data = default;
        // The first 12 bytes are the file's own header. The place is a long because a chunk may
        // claim up to 4 GB, which would overflow an int.
        for (long at = 12; at + 8 <= bytes.Length && data.IsEmpty;)
        {
            var size = BinaryPrimitives.ReadUInt32LittleEndian(bytes.AsSpan((int)at + 4));
            var start = (int)at + 8;

            // Writers that could not go back leave a size that is too large: then the chunk ends with the file.
            var chunk = bytes.AsSpan(start, (int)Math.Min(size, bytes.Length - start));
            var name = bytes.AsSpan((int)at, 4);
            if (name.SequenceEqual("fmt "u8))
                format = chunk;
            else if (name.SequenceEqual("data"u8))
                data = chunk;
            // Chunks begin at even places: one of 5 bytes at 12 is followed by the next at 12 + 8
            // + 5 + 1 = 26.
            at = start + size + (size & 1);
        }

        if (format.Length < 16)
            throw new AssetFormatException("the wave file does not say what it holds");
        var kind = BinaryPrimitives.ReadUInt16LittleEndian(format);
        // The extended format holds the real kind in the first two bytes of its sub-format, at 24.
        if (kind == ExtendedFormat && format.Length >= 26)
            kind = BinaryPrimitives.ReadUInt16LittleEndian(format[24..]);
        int channels = BinaryPrimitives.ReadUInt16LittleEndian(format[2..]);
        var frequency = BinaryPrimitives.ReadInt32LittleEndian(format[4..]);
        var bits = BinaryPrimitives.ReadUInt16LittleEndian(format[14..]);
        if (channels is < 1 or > 8 || frequency is < 1000 or > 384_000)
            throw new AssetFormatException($"a sound with {channels} channels and {frequency} Hz");
        // A moment that is cut off at the end is dropped: 10 bytes of 16-bit stereo make 2
        // moments. The lower bound of 1 keeps fewer than 8 bits from dividing by zero.
        var moments = data.Length / (channels * Math.Max(bits / 8, 1));
        return new SampleStore(Convert(kind, bits, data, moments * channels), channels, frequency);
    }

    static float[] Convert(int kind, int bits, ReadOnlySpan<byte> data, int count)
    {
        var samples = new float[count];
        for (var i = 0; i < count; i++)
        {
            // 8-bit samples are unsigned around 128, so 0 gives -1. The three bytes of 24-bit ones
            // go to the top of an int, which puts their sign in place and makes the divisor that
            // of 32 bits.
            samples[i] = (kind, bits) switch
            {
                (PlainFormat, 8) => (data[i] - 128) / 128f,
                (PlainFormat, 16) => BinaryPrimitives.ReadInt16LittleEndian(data[(i * 2)..]) / 32768f,
                (PlainFormat, 24) => (data[i * 3] << 8 | data[i * 3 + 1] << 16 | data[i * 3 + 2] << 24) / 2147483648f,
                (PlainFormat, 32) => BinaryPrimitives.ReadInt32LittleEndian(data[(i * 4)..]) / 2147483648f,
                (FloatFormat, 32) => MemoryMarshal.Read<float>(data[(i * 4)..]),
                _ => throw new AssetFormatException($"a wave file of kind {kind} with {bits} bits"),
            };
        }

        return samples;
    }
}
