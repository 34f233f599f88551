/*
 * Turns the bytes of an Ogg Vorbis file into a SampleStore in two passes. Read opens them only for
 * length, channels and rate; the samples follow when the store is loaded and runs Decode with a
 * second reader over the same array. That array must therefore stay unchanged until decoding ends.
 */
using NVorbis;

namespace Kelmo.Engine;

internal static class VorbisFile
{
    public static SampleStore Read(byte[] bytes)
    {
        try
        {
            using var reader = Open(bytes);
            // A total beyond the range of int overflows here and ends as the format error below.
            return new SampleStore(
                checked((int)reader.TotalSamples), reader.Channels, reader.SampleRate, store => Decode(bytes, store));
        }
        catch (Exception exception) when (exception is not OutOfMemoryException)
        {
            // The library throws whatever its tables run into.
            throw new AssetFormatException($"the Ogg file is damaged: {exception.Message}");
        }
    }

    static VorbisReader Open(byte[] bytes) => new(new MemoryStream(bytes), closeOnDispose: true);

    static void Decode(byte[] bytes, SampleStore store)
    {
        using var reader = Open(bytes);
        var decoded = new float[store.Channels * 4096];
        var samples = new short[decoded.Length];
        while (reader.ReadSamples(decoded, 0, decoded.Length) is > 0 and var count)
        {
            // Values beyond full scale are cut, not wrapped: 1.2 gives 39320 and is stored as
            // 32767.
            for (var i = 0; i < count; i++)
                samples[i] = (short)Math.Clamp(decoded[i] * 32767, short.MinValue, short.MaxValue);
            store.Add(samples.AsSpan(0, count));
        }
    }
}
