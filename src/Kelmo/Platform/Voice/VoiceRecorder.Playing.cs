using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

// One message at a time; music and effects step aside for it.
public partial class VoiceRecorder
{
    const string Group = "Voice";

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

    /// <summary>A wave file below the client's storage. One that cannot be played is logged.</summary>
    public void PlayLocal(string path)
    {
        StopPlayback();
        if (PathGuard.StaysInside(path) && ClientPaths.PersistentPath(path) is var file && File.Exists(file))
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

    IEnumerator Play(string file)
    {
        var request = WebRequest.GetAudio("file://" + file);
        yield return request;
        if (request.Clip is not { Samples: > 0 } clip)
        {
            ClientLog.Warning("The voice message {0} cannot be played: {1}", file, request.Error ?? "it is empty");
            yield break;
        }

        var samples = new float[clip.Samples * clip.Channels];
        clip.GetData(samples, 0);
        Amplify(samples);
        clip.SetData(samples, 0);
        var speaking = Voice;
        speaking.Clip = clip;
        AudioMixerManager.Current.BeginVoice();
        speaking.Play();
        while (speaking != null && speaking.IsPlaying)
            yield return LevelInterval;
        AudioMixerManager.Current.EndVoice();
    }
}
