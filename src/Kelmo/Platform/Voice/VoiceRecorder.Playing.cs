using System.Collections;
using System.Runtime.InteropServices;
using Kelmo.Engine;

namespace Kelmo;

// One message at a time; music and effects step aside for it.
public partial class VoiceRecorder
{
    const string Group = "Voice";
    const int LongestMessage = 5 * 60 * Frequency * sizeof(short);

    static readonly ClientValue<AudioSource?> voice = new(default(AudioSource?));

    static readonly ClientValue<Routine?> playing = new(default(Routine?));

    static AudioSource Voice
    {
        get
        {
            if (voice.Value.OrNull() is { } known)
                return known;
            var holder = new SceneObject("Voice");
            EngineObject.Keep(holder);
            var made = holder.AddComponent<AudioSource>();
            made.Group = AudioMixerManager.Current.GetGroup(Group);
            return voice.Value = made;
        }
    }

    /// <summary>A recording below the client's storage. One that cannot be played is logged.</summary>
    public void PlayLocal(string path)
    {
        StopPlayback();
        if (PathGuard.StaysInside(path) && ScriptFolders.Open(ClientPaths.PersistentPath(path)) is { } file)
            playing.Value = ClientRoutines.StartTimed(Play(file));
        else
            ClientLog.Warning("There is no voice message {0}.", path);
    }

    public void StopPlayback()
    {
        if (playing.Value != null)
            ClientRoutines.Stop(playing.Value);
        playing.Value = null;
        voice.Value.OrNull()?.Stop();

        // Also for a message that is just over: nobody watches it any more.
        AudioMixerManager.Current.EndVoice();
    }

    IEnumerator Play(FileStream file)
    {
        var reading = Task.Run(() => ReadMessage(file));
        while (!reading.IsCompleted)
            yield return null;
        if (reading.Exception is { InnerException: var reason })
        {
            ClientLog.Warning("The voice message {0} cannot be played: {1}", file.Name, reason!.Message);
            yield break;
        }

        var clip = AudioClip.Create(file.Name, reading.Result, Channels, Frequency);
        var speaking = Voice;
        speaking.Clip = clip;
        AudioMixerManager.Current.BeginVoice();
        speaking.Play();
        while (speaking != null && speaking.IsPlaying)
            yield return LevelInterval;
        AudioMixerManager.Current.EndVoice();
    }

    /// <summary>
    /// Messages come from other players: one is what a recorder makes, and not too long, or it is not read at all.
    /// </summary>
    static float[] ReadMessage(FileStream file)
    {
        using (file)
        {
            if (file.Length > WavFileWriter.HeaderSize + LongestMessage)
                throw new InvalidDataException("it is too long");
            var bytes = ScriptFolders.TakeAll(file);
            if (!bytes.AsSpan().StartsWith(WavFileWriter.Header(bytes.Length, Channels, Frequency)))
                throw new InvalidDataException("it is no recording");
            var values = MemoryMarshal.Cast<byte, short>(bytes.AsSpan(WavFileWriter.HeaderSize));
            if (values.IsEmpty)
                throw new InvalidDataException("it is empty");
            var samples = new float[values.Length];
            for (var i = 0; i < samples.Length; i++)
                samples[i] = values[i] / 32768f;
            Amplify(samples);
            return samples;
        }
    }
}
