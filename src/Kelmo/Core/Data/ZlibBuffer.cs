using System.IO.Compression;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Deflates and inflates whole buffers in the zlib format. Failures give -1 and are not logged.</summary>
public static class ZlibBuffer
{
    static readonly ZLibCompressionOptions fastest = new() { CompressionLevel = 1 };

    // The framework writes nothing at all for no input, which no reader accepts as a stream.
    static ReadOnlySpan<byte> EmptyStream => [0x78, 0x01, 0x03, 0, 0, 0, 0, 1];

    /// <summary>
    /// Returns the output length given, also when the data ends earlier; data that does not fit, or an incomplete
    /// stream, is a failure.
    /// </summary>
    public static int Inflate(byte[] input, int inputLength, byte[] output, int outputLength)
    {
        using var source = new CompleteStream(input, inputLength);
        using var inflater = new ZLibStream(source, CompressionMode.Decompress);
        try
        {
            var produced = inflater.ReadAtLeast(
                output.AsSpan(0, outputLength), outputLength, throwOnEndOfStream: false);
            return produced == outputLength && inflater.ReadByte() >= 0 ? -1 : outputLength;
        }
        catch (Exception exception) when (exception is InvalidDataException or IOException)
        {
            return -1;
        }
    }

    /// <summary>Returns the compressed length.</summary>
    public static int Deflate(byte[] output, int outputCapacity, byte[] input, int inputLength)
    {
        if (inputLength == 0)
            return EmptyStream.TryCopyTo(output.AsSpan(0, outputCapacity)) ? EmptyStream.Length : -1;
        using var target = new MemoryStream(output, 0, outputCapacity);
        try
        {
            using (var deflater = new ZLibStream(target, fastest, leaveOpen: true))
                deflater.Write(input, 0, inputLength);
            return (int)target.Position;
        }
        catch (NotSupportedException)
        {
            // The output is full: a stream over an array does not grow.
            return -1;
        }
    }
}
