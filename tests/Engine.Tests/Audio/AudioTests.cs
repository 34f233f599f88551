/*
 * Plays computed tones through the engine's audio and measures what comes out of the mixer,
 * without a sound card. Play and Tone set up a source, Hear mixes a stretch of stereo sound into
 * an array, and Level measures how strong one frequency is in one ear. Other tests let time pass
 * with Step to check playing, pausing and recording, or read wave files built by Wave. A frame
 * lasts a tenth of a second here, on which many of the expected values rest.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class AudioTests : EmptyWorld
{
    [Fact]
    public void Two_sounds_left_and_right_arrive_with_the_levels_that_were_computed()
    {
        var ears = new SceneObject("ears").AddComponent<AudioListener>();
        ears.Transform.Rotate(0, 90, 0);

        // The listener looks along x, so what lies along -z is to its right.
        var left = Play(Tone(440, 0.8f), new Vector3(0, 0, 20));
        (left.RollOff, left.MaxDistance) = (AudioRollOff.Linear, 39);
        Play(Tone(1000, 0.8f), new Vector3(0, 0, -4), source => source.Volume = 0.5f);
        var heard = Hear(1);
        // The linear fall-off runs from distance 1 to 39, so at 20 it leaves (39 - 20) / (39 - 1),
        // one half, of the level.
        Assert.Equal(0.8f * 19 / 38, Level(heard, 0, 440), 0.002f);
        Assert.Equal(0, Level(heard, 1, 440), 0.002f);
        Assert.Equal(0, Level(heard, 0, 1000), 0.002f);
        // Without the linear setting the level falls with one over the distance: 0.8 at half
        // volume and distance 4 gives 0.1.
        Assert.Equal(0.8f * 0.5f / 4, Level(heard, 1, 1000), 0.002f);
    }

    [Fact]
    public void A_listener_may_go_with_the_main_camera()
    {
        new SceneObject("ears").AddComponent<AudioListener>().FollowsMainCamera = true;
        Play(Tone(440, 0.8f, 4), new Vector3(12, 0, 0));
        // As long as there is no main camera, the listener hears from its own place, with the
        // sound 12 to the right.
        Assert.Equal(0.8f / 12, Level(Hear(1), 1, 440), 0.002f);
        var camera = new SceneObject("camera", typeof(Camera)) { Tag = "MainCamera" };
        camera.Transform.Position = new Vector3(14, 0, 0);
        // Lets a short stretch pass unmeasured, so that the move to the new place has settled
        // before the level is taken. From x = 14 the sound lies 2 to the left.
        Hear(0.1f);
        var heard = Hear(1);
        Assert.Equal(0.8f / 2, Level(heard, 0, 440), 0.002f);
        Assert.Equal(0, Level(heard, 1, 440), 0.002f);
    }

    [Fact]
    public void Groups_pitch_and_blend_change_what_is_heard()
    {
        new SceneObject("ears").AddComponent<AudioListener>();
        // A level of -6.0206 decibels halves the amplitude. The names under "volume" are those by
        // which SetFloat reaches the groups.
        var mixer = AudioMixer.Parse("""
            [{ "name": "Master", "volume": "ALL" },
             { "name": "Music", "parent": "Master", "volume": "MUSIC", "level": -6.0206 }]
            """);
        Assert.Equal(["Master", "Music"], mixer.FindGroups("").Select(group => group.Name));
        var source = Play(Tone(300, 0.8f, 4), new Vector3(3, 0, 0), source =>
            (source.Group, source.SpatialBlend, source.Pitch, source.Volume) = (mixer.FindGroups("Music")[0], 0, 2, 3));
        // Pitch 2 turns 300 Hz into 600. Blend 0 ignores the place, and a volume of 3 counts as 1,
        // so 0.8 times one half is left.
        Assert.Equal(0.4f, Level(Hear(0.5f), 1, 600), 0.002f);
        // Set on the parent group, -20 decibels means a tenth, and the music below it falls from
        // 0.4 to 0.04.
        Assert.True(mixer.SetFloat("ALL", -20));
        Hear(0.1f);
        Assert.Equal(0.04f, Level(Hear(0.5f), 0, 600), 0.002f);
        mixer.SetFloat("ALL", -80);
        Hear(0.1f);
        // No tolerance here: -80 decibels has to be complete silence, not just a very soft sound.
        Assert.Equal(0, Level(Hear(0.5f), 0, 600));
        Assert.False(mixer.SetFloat("NOBODY", 1));
        Assert.False(mixer.GetFloat("NOBODY", out var none));
        Assert.Equal(0, none);
        // A group whose parent is not in the list is refused when the mixer is read.
        Assert.Throws<AssetFormatException>(() => AudioMixer.Parse("[{ \"name\": \"A\", \"parent\": \"B\" }]"));
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public void A_sound_that_is_nowhere_for_a_moment_silences_neither_the_others_nor_itself()
    {
        new SceneObject("ears").AddComponent<AudioListener>();
        var lost = Play(Tone(300, 0.5f, 4), new Vector3(0, 0, 1));
        Play(Tone(1000, 0.5f, 4), new Vector3(0, 0, 1));
        Step();
        // A position that is not a number would spread through each sum it enters. The mixer adds
        // up all sources, so one bad level could ruin the whole output.
        lost.Transform.Position = new Vector3(float.NaN);
        Step();
        Assert.Equal(0.5f, Level(Hear(0.5f), 0, 1000), 0.002f);
        lost.Transform.Position = new Vector3(0, 0, 1);
        // Back at a real place, the source has to be heard again at full level, which shows that
        // no broken value stayed behind in it.
        Step(2);
        Assert.Equal(0.5f, Level(Hear(0.5f), 0, 300), 0.002f);
    }

    [Fact]
    public void Time_passes_for_sounds_without_a_sound_card()
    {
        var once = Play(Tone(440, 0.1f, 0.45f));
        var again = Play(Tone(440, 0.1f, 0.45f), change: source => source.Loop = true);
        // Four frames make 0.4 s of the 0.45 s. The five paused frames do not count, and two more
        // reach 0.6 s, past the end.
        Step(4);
        Assert.True(once.IsPlaying);
        once.Pause();
        Assert.False(once.IsPlaying);
        Step(5);
        once.Play();
        Assert.True(once.IsPlaying);
        Step(2);
        Assert.False(once.IsPlaying);
        Assert.True(again.IsPlaying);
        again.Enabled = false;
        Assert.False(again.IsPlaying);
        // Switching a source off silences it, and switching it on again makes it play without a
        // call to Play.
        again.Enabled = true;
        Assert.True(again.IsPlaying);
        EngineObject.DestroyNow(again.Clip, assets: true);
        Step();
        Assert.False(again.IsPlaying);
        Assert.Null(again.Clip);
    }

    [Fact]
    public void Hours_in_which_the_program_was_stopped_are_not_made_up_for()
    {
        var source = Play(AudioClip.Create("silence", 100_000, 1, 1000));
        // Eight hours at once, while the clip lasts 100 seconds. The source still plays, so a huge
        // gap is not counted in full.
        Runtime.Current.Audio.Update(8 * 3600);
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public void What_is_cut_short_or_goes_on_does_not_click()
    {
        var source = Play(Tone(100, 0.5f), change: source => (source.Loop, source.SpatialBlend) = (true, 0));
        var mixer = Runtime.Current.Audio.Mixer;
        // Carried over from one event to the next, so a jump exactly at the moment of change is
        // noticed too.
        var last = 0f;
        (string What, Action Happens, bool IsHeard)[] events =
        [
            ("begins", static () => { }, true),
            ("paused", source.Pause, false),
            ("resumed", source.Play, true),
            ("paused for a moment", Hesitate, true),
            ("begun anew", source.Play, true),
            ("replaced", Replace, true),
            ("held", () => mixer.IsHeld = true, false),
            ("held no more", () => mixer.IsHeld = false, true),
            ("switched off", () => source.Enabled = false, false),
        ];
        foreach (var (what, happens, isHeard) in events)
        {
            happens();
            // While the mixer is held nothing is heard, yet the source still counts as playing.
            Assert.Equal(isHeard || mixer.IsHeld, source.IsPlaying);

            // As much as a sound card asks for at once.
            var heard = new float[2048];
            for (var i = 0; i < 3; i++)
            {
                mixer.Mix(heard);
                // Even positions hold the left ear. Comparing neighbours in the raw array would
                // mix up both ears.
                foreach (var sample in heard.Where(static (_, i) => i % 2 == 0))
                {
                    // At 44,100 samples a second the 130 Hz tone moves by less than 0.01 from one
                    // sample to the next, so 0.02 lets the tone itself pass but not a sudden cut
                    // from its height.
                    Assert.True(Math.Abs(sample - last) < 0.02f, $"{what}: from {last} to {sample}");
                    last = sample;
                }
            }

            // Looks at the last of the three buffers only, since a sound that stops may still be
            // fading out in the first.
            Assert.Equal(isHeard, Array.Exists(heard, static sample => sample != 0));
        }

        void Hesitate()
        {
            source.Pause();
            source.Play();
        }

        void Replace()
        {
            source.Clip = Tone(130, 0.5f);
            source.Play();
        }
    }

    [Fact]
    public void Pauses_cost_a_sound_nothing_of_its_length()
    {
        var source = Play(Tone(100, 0.5f, 0.95f));
        // Each round plays one frame and pauses for another. The last check comes after 0.9 s of
        // sound, and the tenth frame passes the end at 0.95 s. Time lost or gained by pausing
        // would shift that end.
        for (var frame = 0; frame < 10; frame++)
        {
            Assert.True(source.IsPlaying);
            source.Pause();
            Step();
            source.Play();
            Step();
        }

        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void Clips_are_read_and_written_at_an_offset_and_go_round_at_the_end()
    {
        var clip = AudioClip.Create("clip", 4, 2, 8000);
        // The offset counts samples for each channel, not single values. From 3 on, the pair 1, 2
        // fills the last place of four, and 3, 4 go round to the beginning.
        clip.SetData([1, 2, 3, 4], 3);
        var all = new float[8];
        clip.GetData(all, 0);
        Assert.Equal([3, 4, 0, 0, 0, 0, 1, 2], all);
        Assert.Equal((4, 2, 8000, 0.0005f), (clip.Samples, clip.Channels, clip.Frequency, clip.Length));
        // An offset equal to the length is already outside, as the last valid one is 3.
        Assert.Throws<ArgumentOutOfRangeException>(() => clip.GetData(all, 4));
        Assert.Throws<ArgumentException>(() => AudioClip.Create("clip", int.MaxValue, 2, 8000));
    }

    [Theory]
    [InlineData("step.wav")]
    [InlineData("loading.ogg")]
    public void The_games_own_sounds_can_be_read(string file)
    {
        var clip = SoundFile.Read(File.ReadAllBytes(Path.Combine(GameFolder(), "sound", file)));
        var promised = clip.Samples;
        var samples = new float[clip.Samples * clip.Channels];
        // GetData returns only when the samples are there, so the clip counts as loaded
        // afterwards. Its length must still be the one promised before decoding.
        clip.GetData(samples, 0);
        Assert.True(clip.IsLoaded);
        Assert.Equal(promised, clip.Samples);
        Assert.InRange(samples.Max(), 0.05f, 1);
    }

    [Fact]
    public void Wave_files_of_all_kinds_hold_the_same_sound_and_damaged_ones_are_refused()
    {
        // The same two values, 0.5 and -1, in each width. Eight-bit samples are unsigned around
        // 128, so 192 gives 64 / 128 and 0 gives -1. Sixteen-bit ones are signed: 0x4000 is 16,384
        // of 32,768.
        byte[][] kinds =
        [
            Wave(1, 8, [192, 0]), Wave(1, 16, [0, 64, 0, 128]), Wave(1, 24, [0, 0, 64, 0, 0, 128]),
            Wave(1, 32, [0, 0, 0, 64, 0, 0, 0, 128]),
            Wave(3, 32, [.. BitConverter.GetBytes(0.5f), .. BitConverter.GetBytes(-1f)]),
        ];
        foreach (var bytes in kinds)
        {
            var samples = new float[2];
            SoundFile.Read(bytes).GetData(samples, 0);
            Assert.Equal([0.5f, -1], samples);
        }

        // A piece of odd length is followed by a byte that belongs to nobody.
        var titled = SoundFile.Read([.. kinds[0][..36], .. "LIST"u8, 3, 0, 0, 0, .. "abc"u8, 0, .. kinds[0][36..]]);
        Assert.Equal(2, titled.Samples);
        // The header promises two samples but the last one is cut off. The reader keeps what is
        // there instead of refusing the file.
        Assert.Equal(1, SoundFile.Read(kinds[1][..^2]).Samples);
        Assert.Throws<AssetFormatException>(() => SoundFile.Read(Wave(85, 16, [0, 0])));
        Assert.Throws<AssetFormatException>(() => SoundFile.Read([.. "OggS"u8, .. new byte[100]]));
        Assert.Throws<AssetFormatException>(() => SoundFile.Read([1, 2, 3]));
    }

    [Fact]
    public void A_file_stands_in_for_the_microphone_and_a_full_recording_stays_full()
    {
        // A fresh name for each run keeps tests that run at the same time from sharing the file.
        var file = Path.Combine(Path.GetTempPath(), $"microphone-{Guid.NewGuid():N}.wav");
        File.WriteAllBytes(file, Wave(1, 8, [.. Enumerable.Repeat((byte)192, 6000)]));
        Runtime.Current.Audio.Microphone.File = file;
        Assert.Single(Microphone.Devices);
        // A frequency of 10 is refused, and the next line makes sure that the failed call has not
        // started a recording.
        Assert.Throws<ArgumentException>(() => Microphone.Start(null, loop: false, seconds: 2, frequency: 10));
        Assert.False(Microphone.IsRecording());
        var clip = Microphone.Start(Microphone.Devices[0], loop: false, seconds: 2, frequency: 16000)!;
        // Deleted as soon as recording has begun, so the samples must have been taken from the
        // file by then.
        File.Delete(file);
        Assert.Equal(0, Microphone.GetPosition());
        Step(10);
        // Ten frames make one second, or 16,000 samples. Rounding of the frame times may leave a
        // few of them for the next frame.
        Assert.InRange(Microphone.GetPosition(), 15990, 16000);
        Step(20);
        // Three seconds have passed but the clip holds two. Without the loop the position stops at
        // the end and the recording is over.
        Assert.Equal(32000, Microphone.GetPosition());
        Assert.False(Microphone.IsRecording());

        // The file lasts 0.75 s; after it comes silence.
        var samples = new float[32000];
        clip.GetData(samples, 0);
        // The 6,000 samples at 8,000 Hz last 0.75 s, which becomes 12,000 at the clip's 16,000 Hz.
        // The other 20,000 are silence.
        Assert.Equal(12000, samples.Count(sample => sample == 0.5f));
        Assert.Equal(20000, samples.Count(sample => sample == 0));
    }

    [Fact]
    public void Nobody_listens_once_the_recording_is_destroyed()
    {
        var file = Path.Combine(Path.GetTempPath(), $"microphone-{Guid.NewGuid():N}.wav");
        File.WriteAllBytes(file, Wave(1, 8, [1, 2, 3, 4]));
        Runtime.Current.Audio.Microphone.File = file;
        // A looping recording does not end by itself, so only the destruction of its clip can
        // explain that it stops.
        var clip = Microphone.Start(null, loop: true, seconds: 1, frequency: 16000);
        File.Delete(file);
        Step();
        Assert.True(Microphone.IsRecording());
        EngineObject.DestroyNow(clip, assets: true);
        Step();
        Assert.False(Microphone.IsRecording());
    }

    static AudioSource Play(AudioClip clip, Vector3 position = default, Action<AudioSource>? change = null)
    {
        var source = new SceneObject("source").AddComponent<AudioSource>();
        source.Transform.Position = position;
        (source.Clip, source.SpatialBlend) = (clip, 1);
        // Runs after the defaults and before Play, so a test can override the blend or other
        // settings before the first sample is heard.
        change?.Invoke(source);
        source.Play();
        return source;
    }

    static AudioClip Tone(float pitch, float level, float seconds = 2)
    {
        // The samples are made at 44,100 Hz, so a length of 0.45 s gives 19,845 of them.
        var samples = new float[(int)(seconds * 44100)];
        for (var i = 0; i < samples.Length; i++)
            samples[i] = level * MathF.Sin(i * pitch / 44100 * MathF.Tau);
        var clip = AudioClip.Create($"{pitch} Hz", samples.Length, 1, 44100);
        clip.SetData(samples, 0);
        return clip;
    }

    static float[] Hear(float seconds)
    {
        // Takes over what a test has just changed without letting time pass, as the sources must
        // not run ahead of what is mixed next.
        Runtime.Current.Audio.Update(0);
        // Left and right alternate, so each moment takes two values.
        var output = new float[(int)(seconds * SoundMixer.Frequency) * 2];
        Runtime.Current.Audio.Mixer.Mix(output);
        return output;
    }

    /// <summary>How strong one tone is in one ear.</summary>
    static float Level(float[] heard, int ear, float pitch)
    {
        // Multiplying by a turning pointer of the wanted pitch and adding up cancels other tones
        // over whole periods. A sine of height A leaves A / 2 for each moment, and the moments are
        // half the array's length, so a factor of 4 / length gives back A.
        var sum = Complex.Zero;
        for (var i = 0; i < heard.Length / 2; i++)
            sum += heard[i * 2 + ear] * Complex.Exp(new Complex(0, -Math.Tau * pitch * i / SoundMixer.Frequency));
        return (float)(sum.Magnitude * 4 / heard.Length);
    }

    /// <summary>One channel, 8000 Hz.</summary>
    static byte[] Wave(short kind, short bits, byte[] data)
    {
        var output = new MemoryStream();
        using var writer = new BinaryWriter(output);
        writer.Write("RIFF"u8);
        // The size counts what follows these first eight bytes: 36 more bytes of header and the
        // samples.
        writer.Write(36 + data.Length);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write(kind);
        writer.Write((short)1);
        writer.Write(8000);
        writer.Write(8000 * bits / 8);
        writer.Write((short)(bits / 8));
        writer.Write(bits);
        writer.Write("data"u8);
        writer.Write(data.Length);
        writer.Write(data);
        return output.ToArray();
    }

    static string GameFolder()
    {
        var folder = AppContext.BaseDirectory;
        // Climbs from the folder of the test program until a parent contains game/sound. If none
        // does, the folder becomes null above the root and Path.Combine throws, so the search
        // cannot go on forever.
        while (!Directory.Exists(Path.Combine(folder, "game", "sound")))
            folder = Path.GetDirectoryName(folder)!;
        return Path.Combine(folder, "game");
    }
}
