/*
 * Records and plays voice messages through the VoiceRecorder that scripts use, with a sound file
 * in place of the microphone. The constructor writes that file, hands it to the microphone and
 * defines begin and finish in Lua, which collect loudness in levels and outcomes in results. A
 * test begins a recording, steps frames until the microphone's position is far enough, stops, and
 * examines results or voice/message.wav. Whether a message is playing is judged by the music's
 * level in the mixer.
 */
using System.Buffers.Binary;
using System.Runtime.InteropServices;
using Kelmo.Engine;
using SDL;

namespace Kelmo.Tests;

public sealed class VoiceMessageTests : IDisposable
{
    readonly TemporaryFolder folder = new();
    readonly ScriptHost host;

    public VoiceMessageTests()
    {
        Runtime.Reset();
        _ = new Client();
        ClientPaths.PersistentRoot = folder.Root;
        GameClock.CaptureFrameRate = 50;
        host = new ScriptHost();
        host.Start();
        LuaBindingRegistrar.RegisterAll(host.State);
        LuaDelegateFactory.Init();

        // A second of a loud voice, then a quiet one.
        var voice = new float[32000];
        // At 16000 samples a second each half lasts a second. The quiet half is negative, so the
        // saved file shows by sign as well as by size which half a sample came from.
        voice.AsSpan(0, 16000).Fill(0.5f);
        voice.AsSpan(16000).Fill(-0.04f);
        WavFileWriter.Save(folder["speaker.wav"], voice, 1, 16000);
        // With a file set, the microphone reads from it; the tests that need a real device set
        // this to null.
        Runtime.Current.Audio.Microphone.File = folder["speaker.wav"];
        // The inner parentheses in finish keep only the first argument, which tostring turns into
        // text because table.concat refuses booleans. The values true, 'message.wav' and 100
        // become "true message.wav 100".
        host.RunScript("""
            levels, results = {}, {}
            recorder = VoiceRecorder.Instance()
            function finish(...) results[#results + 1] = table.concat({ tostring((...)), select(2, ...) }, ' ') end
            function begin() return recorder:StartRecording(finish, function(level) levels[#levels + 1] = level end) end
            """);
    }

    public void Dispose()
    {
        host.State.Dispose();
        Runtime.Reset();
        folder.Dispose();
    }

    [Fact]
    public void A_message_is_recorded_saved_and_played_while_music_steps_aside()
    {
        host.RunScript("assert(not recorder:StopRecording() and begin())");
        // 32000 samples are the whole file, so both voices have been heard.
        RunUntil(() => Microphone.GetPosition() >= 32000);
        host.RunScript("""
            assert(recorder:StopRecording() and not recorder:StopRecording())
            assert(levels[1] == 100 and levels[#levels] == 10, table.concat(levels, ' '))
            """);

        var file = File.ReadAllBytes(folder["voice/message.wav"]);
        Assert.Equal($"true message.wav {file.Length}", host.RunScript<string>("return results[1]"));
        // The WAV header takes 44 bytes. The length of the sound stands at 40, and at 28 the bytes
        // a second: 16000 samples of 2 bytes in one channel are 32000.
        Assert.Equal(file.Length - 44, BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(40)));
        Assert.Equal(32000, BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(28)));
        // Samples are saved about 2.5 times as loud. 0.5 would become 1.25 and is held at 0.99,
        // which is 32439 of 32767.
        Assert.Equal(32439, BinaryPrimitives.ReadInt16LittleEndian(file.AsSpan(44)));
        // Sample 20000 is in the quiet half, where -0.04 becomes -0.1, about -3277.
        Assert.InRange(BinaryPrimitives.ReadInt16LittleEndian(file.AsSpan(44 + 2 * 20000)), -3277, -3270);

        // Music drops to -30 during a message and comes back by itself at its end. The second
        // message is cut short instead, and the missing file asked for right after must not keep
        // the music down.
        host.RunScript("recorder:PlayLocal('voice/message.wav')");
        RunUntil(() => MusicLevel == -30);
        RunUntil(() => MusicLevel == 0);
        host.RunScript("recorder:PlayLocal('voice/message.wav')");
        RunUntil(() => MusicLevel == -30);
        host.RunScript("recorder:StopPlayback() recorder:PlayLocal('voice/gone.wav')");
        RunUntil(() => MusicLevel == 0);
    }

    [Fact]
    public void Music_returns_after_a_message_that_is_stopped_at_its_very_end()
    {
        host.RunScript("begin()");
        RunUntil(() => Microphone.GetPosition() >= 8000);
        host.RunScript("recorder:StopRecording() recorder:PlayLocal('voice/message.wav')");
        RunUntil(() => MusicLevel == -30);
        var voice = Resources.FindAll(typeof(AudioSource)).Cast<AudioSource>().Single();
        // Steps without the pauses of RunUntil and ends as soon as the source is silent.
        // StopPlayback then arrives before another frame can pass, when the sound has ended but
        // the music may still be lowered.
        Patience.StepWhile(() => voice.IsPlaying, Runtime.Current.Step);
        host.RunScript("recorder:StopPlayback()");
        RunUntil(() => MusicLevel == 0);
    }

    [Fact]
    public void A_recording_can_be_stopped_although_its_recorder_was_released()
    {
        host.RunScript("assert(begin())");
        RunUntil(() => Microphone.GetPosition() > 1000);
        // The global recorder still holds the released object, so Instance has to give a different
        // one. That one can stop the recording the old one began, and finish is still called, as
        // the single result shows.
        host.RunScript("""
            VoiceRecorder.ReleaseInstance()
            assert(VoiceRecorder.Instance() ~= recorder and VoiceRecorder.Instance():StopRecording() and #results == 1)
            """);
        Assert.False(Microphone.IsRecording());
    }

    [Fact]
    public void What_cannot_be_played_is_only_logged()
    {
        // Only here does this class open the client log, because the refusals are read from it. It
        // is closed again at the end, before Dispose removes the folder.
        ClientLog.Init(0);
        WavFileWriter.Save(folder["empty.wav"], [], 1, 16000);
        WavFileWriter.Save(folder["music.wav"], new float[1000], 2, 48000);
        File.WriteAllText(folder["text.wav"], "no sound");

        // Players send these: one claims a gigabyte in a few bytes, the other is an hour long.
        File.WriteAllBytes(folder["claim.wav"], [.. WavFileWriter.Header(1 << 30, 1, 16000), .. new byte[4000]]);
        // 57,600,000 samples of 2 bytes, about 115 MB. Here the length in the header is true, so
        // the refusal has to come from the length itself.
        WavFileWriter.Save(folder["hour.wav"], new float[3600 * 16000], 1, 16000);
        // For a path out of the folder and for a missing file it is enough that the script gets no
        // error.
        host.RunScript("recorder:PlayLocal('../outside.wav') recorder:PlayLocal('gone.wav')");
        foreach (var name in (string[])["text.wav", "empty.wav", "music.wav", "claim.wav", "hour.wav"])
        {
            host.State.SetGlobal("name", name);
            host.RunScript("recorder:PlayLocal(name)");
            // Waits for each name in turn, as the refusal may come some frames after the call.
            RunUntil(() => File.ReadAllText(folder["client.log"]).Contains($"{name} cannot be played"));
        }

        ClientLog.CloseFiles();
    }

    /// <summary>The sound system's own driver for files stands in for the sound card.</summary>
    [Fact]
    public void The_machines_own_microphone_is_heard()
    {
        // Raw samples without a header, 4,194,304 floats. As they all have the same value, the
        // rate and number of channels at which the driver reads them make no difference.
        var heard = new byte[16 << 20];
        MemoryMarshal.Cast<byte, float>(heard.AsSpan()).Fill(0.25f);
        File.WriteAllBytes(folder["card.raw"], heard);
        (string Name, string Value)[] hints = [("SDL_AUDIO_DRIVER", "disk"), ("SDL_AUDIO_DISK_INPUT_FILE", folder["card.raw"])];
        // SDL chooses its audio driver when audio is initialised, so the hints must be set before
        // the recording opens a device.
        foreach (var (name, value) in hints)
            SDL3.SDL_SetHint(name, value);
        try
        {
            Runtime.Current.Audio.Microphone.File = null;
            host.RunScript("assert(begin())");
            RunUntil(() => Microphone.GetPosition() > 8000);
            host.RunScript("assert(recorder:StopRecording())");
            var file = File.ReadAllBytes(folder["voice/message.wav"]);
            // 0.25 made 2.5 times louder is 0.625, or 20479 of 32767; the range leaves room for
            // conversion.
            Assert.InRange(BinaryPrimitives.ReadInt16LittleEndian(file.AsSpan(44 + 2 * 4000)), 20400, 20560);
        }
        finally
        {
            // Hints hold for the whole process, so they are reset even when an assertion fails, or
            // later tests would get the file driver too.
            foreach (var (name, _) in hints)
                SDL3.SDL_ResetHint(name);
        }
    }

    [Fact]
    public void What_cannot_be_recorded_or_saved_is_told()
    {
        // Both calls run in one script with no frame between them, so there are no samples.
        // StopRecording returns false, yet finish is still told why.
        host.RunScript("assert(begin() and not recorder:StopRecording())");
        Assert.Equal("false nothing was recorded 0", host.RunScript<string>("return results[1]"));

        // A file now has the name of the folder that messages are saved in, so the folder cannot
        // be made and saving fails.
        File.WriteAllText(folder["voice"], "no folder");
        host.RunScript("begin()");
        RunUntil(() => Microphone.GetPosition() > 1000);
        host.RunScript("assert(not recorder:StopRecording())");
        Assert.Equal("false the recording could not be saved 0", host.RunScript<string>("return results[2]"));

        Runtime.Current.Audio.Microphone.File = null;
        // Can only be checked on a machine without a microphone; elsewhere the step is passed
        // over.
        if (Microphone.Devices.Length == 0)
            host.RunScript("assert(begin() == false)");
    }

    [Fact]
    public void Scripts_move_and_delete_their_own_files_only()
    {
        File.WriteAllText(folder["a.wav"], "a");
        File.WriteAllText(folder["b.wav"], "b");
        var outside = Path.GetTempFileName();
        host.State.SetGlobal("folder", folder.Root + "/");
        host.State.SetGlobal("outside", outside);
        // A move replaces an existing target, and repeating it raises an error because the source
        // is gone. Deleting is more lenient: a missing file, or even a missing folder, is no
        // error. Paths outside the folder raise an error for both.
        host.RunScript("""
            recorder:MoveFile(folder .. 'a.wav', folder .. 'b.wav')
            assert(not pcall(recorder.MoveFile, recorder, folder .. 'a.wav', folder .. 'b.wav'))
            assert(not pcall(recorder.DeleteFile, recorder, outside))
            assert(not pcall(recorder.MoveFile, recorder, outside, folder .. 'c.wav'))
            recorder:DeleteFile(folder .. 'a.wav')
            recorder:DeleteFile(folder .. 'no folder/a.wav')
            """);
        Assert.Equal("a", File.ReadAllText(folder["b.wav"]));
        Assert.True(File.Exists(outside));
        File.Delete(outside);
    }

    /// <summary>
    /// 0 is the usual level and -30 the one during a message.
    /// </summary>
    static float MusicLevel
    {
        get
        {
            AudioMixerManager.Current.GetParameter("BGM_VOLUME", out var level);
            return level;
        }
    }

    /// <summary>The level is followed in real time, so frames take theirs.</summary>
    static void RunUntil(Func<bool> isSo) => Assert.True(Patience.Until(() =>
    {
        Runtime.Current.Step();
        Thread.Sleep(10);
        return isSo();
    }));
}
