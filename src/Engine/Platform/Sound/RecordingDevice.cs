/*
 * Records from a microphone through an SDL audio stream of 32-bit floats. Open starts the stream,
 * SDL gathers samples in it, and Read takes out what has come so far. Each successful start of the
 * audio subsystem is matched by one quit: in Names itself, in Open when the stream fails, and
 * otherwise in Dispose.
 */
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>A microphone of the machine, one channel.</summary>
internal sealed unsafe class RecordingDevice : IRecording
{
    readonly SDL_AudioStream* stream;

    RecordingDevice(SDL_AudioStream* stream) => this.stream = stream;

    public static string[] Names()
    {
        SoundLibraryLog.Silence();
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return [];
        using var devices = SDL_GetAudioRecordingDevices();
        var names = new List<string>();
        // The list is null when SDL cannot give it, which counts as no devices.
        for (var i = 0; i < (devices?.Count ?? 0); i++)
            names.Add(SDL_GetAudioDeviceName(devices![i]) ?? "");
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        return [.. names];
    }

    /// <summary>
    /// Null when there is none or it cannot be opened. Without a name, the one that the system prefers.
    /// </summary>
    public static RecordingDevice? Open(string? name, int frequency)
    {
        SoundLibraryLog.Silence();
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return null;
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 1, freq = frequency };
        // Without a callback the samples stay in the stream until Read fetches them.
        var stream = SDL_OpenAudioDeviceStream(Find(name), &format, null, 0);
        if (stream == null)
        {
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            return null;
        }

        // SDL opens such a stream paused; without this nothing would be recorded.
        SDL_ResumeAudioStreamDevice(stream);
        return new RecordingDevice(stream);
    }

    public int Read(Span<float> into, float frameTime)
    {
        // SDL answers in bytes, or -1 on failure, which becomes 0 samples. 1920 bytes are 480
        // samples; fewer than asked for is normal, and the rest of the span is left as it was.
        fixed (float* samples = into)
            return Math.Max(
                SDL_GetAudioStreamData(stream, (nint)samples, into.Length * sizeof(float)), 0) / sizeof(float);
    }

    public void Dispose()
    {
        // Also closes the device, which was opened together with the stream, so it comes before
        // the subsystem is let go.
        SDL_DestroyAudioStream(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>
    /// The first device of that name wins. A name that is no longer there falls back to the
    /// system's default, as no name does.
    /// </summary>
    static SDL_AudioDeviceID Find(string? name)
    {
        using var devices = SDL_GetAudioRecordingDevices();
        for (var i = 0; i < (devices?.Count ?? 0); i++)
            if (!string.IsNullOrEmpty(name) && SDL_GetAudioDeviceName(devices![i]) == name)
                return devices[i];
        return SDL_AUDIO_DEVICE_DEFAULT_RECORDING;
    }
}
