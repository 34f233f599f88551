using System.Collections;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Records voice messages, all into the same file below the client's storage, and plays them. What becomes of the files is
/// up to the scripts.
/// </summary>
public partial class VoiceRecorder : Singleton<VoiceRecorder>
{
    const string Folder = "voice/";
    const string FileName = "message.wav";
    const int Channels = 1, Frequency = 16_000, LongestSeconds = 60;
    const int LevelSamples = 1024, LeastChange = 5;
    const float LevelInterval = 0.1f;

    /// <summary>Voices are quiet: they are made louder when they are saved, and again when they are played.</summary>
    const float Gain = 2.5f;

    static readonly ClientValue<LuaFunctionRef?> onFinished = new(default(LuaFunctionRef?));
    static readonly ClientValue<LuaFunctionRef?> onLevel = new(default(LuaFunctionRef?));

    /// <summary>There is one microphone, whichever recorder has started it.</summary>
    static readonly ClientValue<AudioClip?> recorded = new(default(AudioClip?));

    static readonly ClientValue<Routine?> levels = new(default(Routine?));

    readonly float[] window = new float[LevelSamples];
    int lastLevel;

    /// <summary>Hears whether there is a recording, its file name or the reason, and its bytes.</summary>
    public static LuaFunctionRef? RecordFinishCallback
    {
        get => onFinished.Value;
        set => onFinished.Value = value;
    }

    /// <summary>Hears how loud it is while a recording runs, 0 to 100.</summary>
    public static LuaFunctionRef? VolumeChangedCallback
    {
        get => onLevel.Value;
        set => onLevel.Value = value;
    }

    /// <summary>False without a microphone. After a minute nothing more is recorded.</summary>
    public bool StartRecording(LuaFunctionRef? finished, LuaFunctionRef? levelChanged)
    {
        (RecordFinishCallback, VolumeChangedCallback) = (finished, levelChanged);
        StopLevels();
        recorded.Value =
            Microphone.Devices.Length > 0 ? Microphone.Start(null, loop: false, LongestSeconds, Frequency) : null;
        if (recorded.Value is not { } clip)
        {
            ClientLog.Warning("There is no microphone that can record.");
            return false;
        }

        levels.Value = ClientRoutines.StartTimed(FollowLevel(clip));
        return true;
    }

    /// <summary>Saves the recording and tells the scripts. False when there is none.</summary>
    public bool StopRecording()
    {
        if (recorded.Value is not { } clip)
            return false;
        var count = Microphone.GetPosition();
        Abandon();
        var error = count > 0 ? Save(clip, count) : "nothing was recorded";
        if (error == null)
            Finish(true, FileName, (int)new FileInfo(PathOfRecording()).Length);
        else
            Finish(false, error, 0);
        return error == null;
    }

    /// <summary>For scripts that are about to be loaded anew: nobody waits for the recording any more.</summary>
    internal static void Abandon()
    {
        if (recorded.Value != null)
            Microphone.End();
        recorded.Value = null;
        StopLevels();
    }

    /// <summary>For a file that scripts may write. There need not be one.</summary>
    public void DeleteFile(string path)
    {
        var file = Own(path);
        if (File.Exists(file))
            File.Delete(file);
    }

    /// <summary>Replaces the target.</summary>
    public void MoveFile(string source, string target) => File.Move(Own(source), Own(target), overwrite: true);

    public void OnRecordFinish(string? unused) => EngineLog.Write("The host has finished a recording.");

    public void OnVolumeChanged(string? unused) => EngineLog.Write("The host's recording volume has changed.");

    /// <summary>Null when the recording is saved.</summary>
    static string? Save(AudioClip clip, int count)
    {
        var samples = new float[count * clip.Channels];
        clip.GetData(samples, 0);
        Amplify(samples);
        try
        {
            WavFileWriter.Save(PathOfRecording(), samples, clip.Channels, Frequency);
            return null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            ClientLog.Warning("The recording could not be saved: {0}", exception.Message);
            return "the recording could not be saved";
        }
    }

    static void Finish(bool isSaved, string text, int bytes)
    {
        if (LuaReference.IsSet(RecordFinishCallback))
            RecordFinishCallback!.Call(isSaved, text, bytes);
    }

    static string PathOfRecording() => ClientPaths.PersistentPath(Folder + FileName);

    static string Own(string path) => ScriptFolders.Rule.Find(path, forWriting: true)
        ?? throw new UnauthorizedAccessException($"Scripts may not change {path}");

    static void Amplify(Span<float> samples)
    {
        foreach (ref var sample in samples)
            sample = Math.Clamp(sample * Gain, -0.99f, 0.99f);
    }

    IEnumerator FollowLevel(AudioClip clip)
    {
        while (true)
        {
            if (Microphone.GetPosition() is > 0 and var position)
                TellLevel(LevelAt(clip, position));
            yield return LevelInterval;
        }
    }

    int LevelAt(AudioClip clip, int position)
    {
        clip.GetData(window, Math.Max(position, LevelSamples) - LevelSamples);
        var sum = 0f;
        foreach (var sample in window)
            sum += Math.Abs(sample);
        return (int)Math.Clamp(MathF.Round(100 * Gain * sum / LevelSamples), 0, 100);
    }

    /// <summary>Small changes are not worth a call.</summary>
    void TellLevel(int level)
    {
        if (Math.Abs(level - lastLevel) <= LeastChange)
            return;
        lastLevel = level;
        if (LuaReference.IsSet(VolumeChangedCallback))
            VolumeChangedCallback!.Call(level);
    }

    static void StopLevels()
    {
        if (levels.Value != null)
            ClientRoutines.Stop(levels.Value);
        levels.Value = null;
    }
}
