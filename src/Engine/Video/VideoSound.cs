using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>The sound of a film as a clip. A film without sound gives an empty one.</summary>
internal static class VideoSound
{
    public static AudioClip Open(FilmAddress film)
    {
        var store = new SampleStore(0, 2, SoundMixer.Frequency, store => Decode(film, store));
        store.Load();
        return new AudioClip(store) { Name = film.Source };
    }

    static void Decode(FilmAddress film, SampleStore store)
    {
        using var reader = new MediaReader(
            film, loop: false, "-vn", "-f", "s16le", "-ac", "2", "-ar", $"{SoundMixer.Frequency}");

        // Its server may have fallen silent.
        using var ending = store.Abandoned.Register(reader.Dispose);
        var bytes = new byte[1 << 16];
        while (reader.Output.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false) is > 0 and var count)
            store.Add(MemoryMarshal.Cast<byte, short>(bytes.AsSpan(0, count / 4 * 4)));
    }
}
