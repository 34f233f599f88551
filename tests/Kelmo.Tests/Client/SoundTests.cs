/*
 * Plays silent sound files through the shared SoundManager and AudioMixerManager and checks which
 * clips are playing. The constructor packs and installs three clips of five seconds and fixes the
 * length of a frame; Dispose silences the sources that a test leaves behind. A test makes its
 * calls, lets LoadAll finish the loading or Step pass a known time, and compares Heard with the
 * expected names. Calls made before LoadAll meet clips that are still on their way, and much of
 * what is checked here is how such calls combine.
 */
using System.Buffers.Binary;
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class SoundTests : IDisposable
{
    readonly ResourceWorld world = new();
    readonly PackedGame game = new();

    /// <summary>Frames of a fiftieth of a second.</summary>
    public SoundTests()
    {
        GameClock.CaptureFrameRate = 50;
        // The files have to be written before Install packs them, and the workers start once the
        // game is installed. Each clip lasts 250 frames at this rate.
        foreach (var name in (string[])["drum", "flute", "waves"])
            game.Write($"sound/{name}.wav", Tone(seconds: 5));
        game.Install(world);
        DownloadManager.Current.StartWorkers();
        // The manager is static and may still hold what an earlier test played.
        Sounds.StopAll();
    }

    static SoundManager Sounds => SoundManager.Current;

    static AudioMixerManager Mixer => AudioMixerManager.Current;

    /// <summary>The clips that are heard, in the order of their names.</summary>
    static string Heard => string.Join(' ', Playing.Select(static clip => clip.Name).Order());

    /// <summary>
    /// Looks at the audio sources themselves rather than asking the manager, so it also finds
    /// sounds on objects and at places. A clip played by two sources comes twice.
    /// </summary>
    static IEnumerable<AudioClip> Playing => Resources.FindAll(typeof(AudioSource)).Cast<AudioSource>()
        .Where(static source => source.IsPlaying).Select(static source => source.Clip!);

    /// <summary>
    /// In decibels, as the mixer holds them, not as the volume from 0 to 1 that SetEffectVolume
    /// takes.
    /// </summary>
    static (float Music, float Effects) Levels
    {
        get
        {
            Mixer.GetParameter("BGM_VOLUME", out var music);
            Mixer.GetParameter("SFX_VOLUME", out var effects);
            return (music, effects);
        }
    }

    public void Dispose()
    {
        // StopAll would not do, as it leaves sounds on objects going. A source that played on
        // would be heard in the next test, because Playing looks at all of them.
        foreach (var source in Resources.FindAll(typeof(AudioSource)).Cast<AudioSource>())
        {
            source.Stop();
            source.PlaysOnStart = false;
        }

        game.Dispose();
        world.Dispose();
    }

    /// <summary>A sound file with nothing but silence.</summary>
    static byte[] Tone(int seconds)
    {
        const int rate = 8000;
        // A header of 44 bytes and one byte per sample: five seconds make 40,044 bytes.
        var file = new byte[44 + rate * seconds];
        "RIFF    WAVEfmt "u8.CopyTo(file);
        "data"u8.CopyTo(file.AsSpan(36));
        // Some of these numbers fill two fields of 16 bits at once, the lower half coming first: 1
        // | 8 << 16 is one byte per sample frame and then 8 bits per sample.
        foreach (var (at, value) in (ReadOnlySpan<(int, int)>)
        [
            (4, file.Length - 8), (16, 16), (20, 1 | 1 << 16), (24, rate), (28, rate), (32, 1 | 8 << 16),
            (40, file.Length - 44),
        ])
        {
            BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(at), value);
        }

        // Samples of 8 bits are unsigned, so silence lies at 128 and not at 0.
        file.AsSpan(44).Fill(128);
        return file;
    }

    /// <summary>
    /// One frame of the runtime, followed by the managers that the client updates late.
    /// </summary>
    static void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            Runtime.Current.Step();
            Client.UpdateLateManagers();
        }
    }

    /// <summary>Next to no time passes for sounds meanwhile: none is over before the last one has come.</summary>
    void LoadAll()
    {
        // A frame is now ten microseconds long, so a thousand of them take a hundredth of a second
        // from a clip of five seconds. The usual rate has to come back afterwards, since tests
        // count frames as time.
        GameClock.CaptureFrameRate = 100_000;
        world.RunUntil(static () =>
        {
            Step();
            return BatchManager.Current.LoaderCount == 0;
        });
        GameClock.CaptureFrameRate = 50;
    }

    [Fact]
    public void Named_sources_play_one_effect_each_and_four_more_serve_everybody()
    {
        // Six requests without a number get the four common sources, so four drums are heard.
        // Source 3 adds the flute, and a clip that does not exist adds nothing.
        for (var i = 0; i < 6; i++)
            Sounds.PlayEffect("drum", false);
        Sounds.PlayEffect("flute", true, 3);
        Sounds.PlayEffect("nowhere", true, 4);
        LoadAll();
        Assert.Equal("drum drum drum drum flute", Heard);

        // A source plays what was asked for last, however long that takes to load.
        Sounds.PlayEffect("waves", true, 3);
        // The name is found whatever its case. This request replaces the one for waves, which must
        // not be heard even if it loads later.
        Sounds.PlayEffect("DRUM", false, 3);
        LoadAll();
        Assert.Equal("drum drum drum drum drum", Heard);
        Sounds.PauseAll();
        Assert.Equal("", Heard);
        Sounds.ResumeAll();
        Sounds.StopEffect(3);
        // The second resume shows that a stopped source is no longer among the paused ones: four
        // drums are left of five.
        Sounds.ResumeAll();
        Assert.Equal("drum drum drum drum", Heard);
    }

    [Fact]
    public void An_effect_begins_at_its_start_where_the_same_one_was_paused()
    {
        Sounds.PlayEffect("drum", false);
        LoadAll();
        // Four of the drum's five seconds pass before the pause and two after the new request. Had
        // it gone on from where it was paused, it would have ended after one second and nothing
        // would be heard.
        Step(200);
        Sounds.PauseAll();
        Sounds.PlayEffect("drum", false);
        Step(100);
        Assert.Equal("drum", Heard);
    }

    [Fact]
    public void Music_changes_when_the_new_piece_is_there_and_stays_silent_once_stopped()
    {
        Sounds.PlayMusic("flute", true);
        LoadAll();
        Sounds.PlayMusic("waves", true);
        Assert.Equal("flute", Heard);
        LoadAll();
        Assert.Equal("waves", Heard);
        // A piece that cannot be loaded does not silence the one that plays.
        Sounds.PlayMusic("nowhere", true);
        LoadAll();
        Assert.Equal("waves", Heard);
        Sounds.PlayMusic("flute", true);
        // Stops the waves that play and also drops the flute that is on its way.
        Sounds.StopMusic();
        LoadAll();
        Assert.Equal("", Heard);
    }

    [Fact]
    public void What_is_stopped_before_it_is_loaded_is_never_heard()
    {
        var drummer = new SceneObject("drummer");
        Sounds.PlayOnObject(drummer, "drum", true);
        Sounds.StopObjectSound(drummer);
        Sounds.PlayEffect("flute", true, 0);
        Sounds.StopEffect(0);
        LoadAll();
        Assert.Equal("", Heard);
    }

    [Fact]
    public void What_was_stopped_neither_goes_on_nor_comes_back_until_it_is_played()
    {
        var (drummer, flutist) = (new SceneObject("drummer"), new SceneObject("flutist"));
        Sounds.PlayEffect("waves", true, 3);
        Sounds.PlayOnObject(drummer, "drum", true);
        Sounds.PlayOnObject(flutist, "flute", true);
        Sounds.PlayMusic("waves", true);
        LoadAll();
        // Each sound is paused or halted first and then stopped, save the music, which stays
        // halted. Neither resuming nor hiding and showing the objects may wake one of them.
        Sounds.HaltMusic();
        Sounds.PauseAll();
        Sounds.StopEffect(3);
        Sounds.PauseObjectSound(drummer);
        Sounds.StopObjectSound(drummer);
        // The flutist is stopped while hidden, the drummer while shown; both must stay silent when
        // they are shown again.
        flutist.SetActive(false);
        Sounds.StopObjectSound(flutist);
        Sounds.ResumeAll();
        ShowAgain();
        Assert.Equal("", Heard);

        // Both have kept their sounds, which from now on are endless again.
        Sounds.PlayObjectSound(drummer);
        Sounds.PlayObjectSound(flutist);
        Assert.Equal("drum flute", Heard);
        ShowAgain();
        Assert.Equal("drum flute", Heard);

        // Music comes back when it is switched on again, unless it was halted.
        SwitchMusicOffAndOn();
        Assert.Equal("drum flute", Heard);
        Sounds.ResumeMusic();
        SwitchMusicOffAndOn();
        // The effect on source 3 was stopped above, so the waves heard here are the music.
        Assert.Equal("drum flute waves", Heard);

        void ShowAgain()
        {
            foreach (var one in (SceneObject[])[drummer, flutist])
            {
                one.SetActive(false);
                one.SetActive(true);
            }
        }

        static void SwitchMusicOffAndOn()
        {
            Sounds.SetMusicEnabled(false);
            Sounds.SetMusicEnabled(true);
        }
    }

    [Fact]
    public void What_is_paused_stays_so_while_it_is_hidden_and_shown()
    {
        var drummer = new SceneObject("drummer");
        Sounds.PlayMusic("waves", true);
        Sounds.PlayOnObject(drummer, "drum", true);
        LoadAll();
        // First everything is paused and resumed while shown, then while hidden. In both cases it
        // has to be silent when shown after the pause and heard when shown after the resume.
        foreach (var isShown in (bool[])[true, false])
        {
            Show(isShown);
            Sounds.PauseAll();
            Sounds.PauseObjectSound(drummer);
            Show(false);
            Show(true);
            Assert.Equal("", Heard);
            Show(isShown);
            Sounds.ResumeAll();
            Sounds.PlayObjectSound(drummer);
            Show(true);
            Assert.Equal("drum waves", Heard);
        }

        // Hides or shows both kinds at once: the drummer by its object, the music by its switch.
        void Show(bool isShown)
        {
            drummer.SetActive(isShown);
            Sounds.SetMusicEnabled(isShown);
        }
    }

    [Fact]
    public void What_is_paused_before_it_is_loaded_waits_until_it_is_resumed()
    {
        var drummer = new SceneObject("drummer");
        foreach (var (pause, resume) in (ReadOnlySpan<(Action, Action)>)
        [
            (Sounds.PauseAll, Sounds.ResumeAll),
            (Sounds.PauseMusic, Sounds.ResumeMusic),
            (Sounds.HaltMusic, Sounds.ResumeMusic),
        ])
        {
            Sounds.PlayMusic("waves", true);
            pause();
            LoadAll();
            Assert.Equal("", Heard);
            resume();
            // No LoadAll comes in between: the clip is there already, and resuming alone has to
            // start it.
            Assert.Equal("waves", Heard);

            // The old piece waits with the new one.
            Sounds.PlayMusic("flute", true);
            pause();
            Assert.Equal("", Heard);
            resume();
            LoadAll();
            Assert.Equal("flute", Heard);
            // Leaves no piece behind, so that the next pair of calls starts from silence.
            Sounds.StopMusic();
        }

        // Only its own call lets halted music go on, whatever else is paused and resumed.
        Sounds.PlayMusic("waves", true);
        Sounds.HaltMusic();
        Sounds.PauseAll();
        Sounds.ResumeAll();
        LoadAll();
        // Tried once while the clip loads and once when it is there; neither may lift the halt.
        Sounds.ResumeAll();
        Assert.Equal("", Heard);
        Sounds.ResumeMusic();
        Assert.Equal("waves", Heard);
        Sounds.StopMusic();

        Sounds.PlayEffect("flute", true, 3);
        Sounds.PauseEffect(3);
        Sounds.PlayOnObject(drummer, "drum", true);
        Sounds.PauseObjectSound(drummer);
        LoadAll();
        Assert.Equal("", Heard);
        Sounds.ResumeAll();
        Sounds.PlayObjectSound(drummer);
        Assert.Equal("drum flute", Heard);
    }

    /// <summary>Scripts say what they like, once while everything loads, and once with all clips there.</summary>
    [Fact]
    public void What_is_said_while_clips_load_counts_as_later()
    {
        var drummer = new SceneObject("drummer");
        // The calls read the variable drummer when they run, so they reach the new object that
        // Live puts there for each life.
        Action[] calls =
        [
            () => Sounds.PlayMusic("flute", true), () => Sounds.PlayMusic("waves", true),
            () => Sounds.PlayEffect("flute", true, 3), () => Sounds.PlayOnObject(drummer, "drum", true),
            Sounds.PauseMusic, Sounds.HaltMusic, Sounds.ResumeMusic, Sounds.StopMusic,
            () => Sounds.PauseEffect(3), () => Sounds.StopEffect(3), Sounds.PauseAll, Sounds.ResumeAll, Sounds.StopAll,
            () => Sounds.PauseObjectSound(drummer), () => Sounds.PlayObjectSound(drummer),
            () => drummer.SetActive(false), () => drummer.SetActive(true),
        ];
        var random = new Random(1);
        for (var life = 0; life < 1000; life++)
        {
            // Six calls, of which some may be the same. Both lives get the same six: the first
            // loads everything after each call and gives the expected result, the second loads
            // only at the end.
            var said = random.GetItems(calls, 6);
            Assert.Equal(Live(said, LoadAll), Live(said, static () => { }));
        }

        (string, string) Live(Action[] said, Action afterEach)
        {
            drummer = new SceneObject("drummer");
            foreach (var call in said)
            {
                call();
                afterEach();
            }

            LoadAll();
            var heard = Heard;
            // What is heard at first does not tell silent states apart. Showing the drummer and
            // resuming brings out sounds that were merely hidden or paused, so these have to agree
            // too.
            drummer.SetActive(true);
            Sounds.ResumeAll();
            var end = (heard, Heard);
            EngineObject.DestroyNow(drummer);
            Sounds.StopAll();
            // Without this the next life would find its clips loaded, and nothing would be said
            // while they load.
            Sounds.ClearClipCache();
            return end;
        }
    }

    [Fact]
    public void Only_endless_sounds_come_back_with_their_object()
    {
        var (drummer, flutist, late) = (new SceneObject("drummer"), new SceneObject("flutist"), new SceneObject("late"));
        // A sound given to a hidden object waits, though it is not endless: it has not begun yet
        // and starts when the object is shown.
        late.SetActive(false);
        Sounds.PlayOnObject(drummer, "drum", false);
        Sounds.PlayOnObject(flutist, "flute", true);
        Sounds.PlayOnObject(late, "waves", false);
        LoadAll();
        Assert.Equal("drum flute", Heard);
        foreach (var one in (SceneObject[])[drummer, flutist, late])
        {
            one.SetActive(false);
            one.SetActive(true);
        }

        // The drum had begun and is not endless, so hiding ended it for good. The flute starts
        // again, and the waves start for the first time.
        Assert.Equal("flute waves", Heard);
    }

    [Fact]
    public void Clips_that_nobody_plays_are_let_go()
    {
        var drummer = new SceneObject("drummer");
        Sounds.PlayOnObject(drummer, "drum", true);
        Sounds.PlayEffect("flute", false, 0);
        Sounds.PlayEffect("waves", true, 1);
        LoadAll();
        var flute = Playing.Single(static clip => clip.Name == "flute");
        // Takes source 0 from the flute, whose clip then has no user left.
        Sounds.PlayEffect("drum", false, 0);
        LoadAll();
        Sounds.StopEffect(0);
        Sounds.PauseObjectSound(drummer);
        // Clips are released once while the drummer is paused and once while it is hidden. Its
        // drum has to outlast both, or it could not play afterwards.
        Sounds.ReleaseClips();
        Sounds.PlayObjectSound(drummer);
        drummer.SetActive(false);
        Sounds.ReleaseClips();
        drummer.SetActive(true);
        Assert.Equal("drum waves", Heard);
        // The variable still refers to an object, so this is true by the clip's own == operator,
        // which takes a destroyed object for null. Assert.Null would look at the reference and
        // fail.
        Assert.True(flute == null);

        Sounds.PlayEffect("flute", false, 0);
        LoadAll();
        Assert.Equal("drum flute waves", Heard);

        Sounds.StopAll();
        Sounds.PlayMusic("waves", true);
        // The music has just been asked for, and releasing clips must not take it away. The drum
        // is heard as well because StopAll does not reach sounds on objects.
        Sounds.ReleaseClips();
        LoadAll();
        Assert.Equal("drum waves", Heard);
    }

    [Fact]
    public void Sounds_at_places_lie_where_they_were_put_until_all_go()
    {
        Sounds.PlayAt("waves", new Vector3(10, 2, -5), 40, 3);
        LoadAll();
        // The object that carries the sound is found by the name of its clip.
        var source = SceneObject.Find("waves")!.FindComponent<AudioSource>()!;
        Assert.Equal((new Vector3(10, 2, -5), 40, 3, 1, true),
            (source.Transform.Position, source.MaxDistance, source.MinDistance, source.SpatialBlend, source.Loop));
        // This one is still loading when all are destroyed, the waves already play; neither may be
        // heard afterwards.
        Sounds.PlayAt("drum", default, 40, 3);
        Sounds.DestroyPositionalSounds();
        LoadAll();
        Assert.Equal("", Heard);
    }

    [Fact]
    public void Music_and_effects_grow_softer_while_voices_speak_and_find_their_volumes_again()
    {
        Mixer.SetEffectVolume(0.5f);
        var usual = Levels;
        // Half the volume is 20 * log10(0.5), about -6.02 decibels.
        Assert.Equal(-6.02f, usual.Effects, 0.01f);
        Mixer.BeginVoice();
        // Ten frames are a fifth of a second, enough to reach the lower level.
        Step(10);
        Assert.Equal((-30, -30), Levels);

        // The next voice begins before the old volumes are back.
        Mixer.EndVoice();
        // After two frames the levels are still on their way up. If the second voice took them for
        // the usual ones, the last comparison with usual would fail.
        Step(2);
        Mixer.BeginVoice();
        Step(10);
        Assert.Equal((-30, -30), Levels);
        Mixer.EndVoice();
        Step(20);
        Assert.Equal(usual, Levels);

        Mixer.BeginVoice();
        Step(3);
        // Forbidden while the levels are still falling: they have to return although the voice has
        // not ended, and the next voice no longer lowers them.
        Mixer.SetDuckingAllowed(false);
        Step(10);
        Assert.Equal(usual, Levels);
        Mixer.BeginVoice();
        Step(10);
        Assert.Equal(usual, Levels);
    }
}
