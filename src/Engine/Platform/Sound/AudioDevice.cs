using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>The sound card, which asks the mixer for samples on a thread of its own.</summary>
internal sealed unsafe class AudioDevice : IDisposable
{
    const int MostBytes = 32_768;

    readonly SDL_AudioStream* stream;
    readonly GCHandle mixer;

    AudioDevice(SDL_AudioStream* stream, GCHandle mixer)
    {
        this.stream = stream;
        this.mixer = mixer;
    }

    /// <summary>Null without a sound card, which one line in the log says.</summary>
    public static AudioDevice? Open(SoundMixer mixer)
    {
        SoundLibraryLog.Silence();

        // 43 ms ahead, as threads that draw on few cores hold up the mixer's.
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "2048");
        var handle = GCHandle.Alloc(mixer);
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = SoundMixer.Frequency };
        var stream = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)
            ? SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, GCHandle.ToIntPtr(handle))
            : null;
        if (stream == null)
        {
            EngineLog.Write($"No sound: {SDL_GetError()}");
            handle.Free();
            return null;
        }

        SDL_ResumeAudioStreamDevice(stream);
        return new AudioDevice(stream, handle);
    }

    public void Dispose()
    {
        SDL_DestroyAudioStream(stream);
        mixer.Free();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(nint mixer, SDL_AudioStream* stream, int wanted, int total)
    {
        var size = Math.Min(wanted, MostBytes) / 8 * 8;
        var samples = stackalloc byte[size];
        for (var left = wanted; left > 0 && size > 0; left -= size)
        {
            // Nothing may be thrown into the library's thread.
            try
            {
                ((SoundMixer)GCHandle.FromIntPtr(mixer).Target!).Mix(new Span<float>(samples, size / sizeof(float)));
            }
            catch (Exception exception)
            {
                new Span<byte>(samples, size).Clear();
                EngineLog.Write(exception);
            }

            SDL_PutAudioStreamData(stream, (nint)samples, size);
        }
    }
}
