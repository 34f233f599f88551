/*
 * Checks what belongs to the whole program: focus and pause, quitting, log lines from other
 * threads, stored preferences and facts about the machine. Requests are made from outside or
 * through Application and mostly take effect in the next Step, so the tests look before and after
 * it. Each test has its own storage folder, which Restart hands to a fresh runtime to see what was
 * kept.
 */
namespace Kelmo.Engine.Tests;

public sealed class ProgramTests : EmptyWorld
{
    readonly string storage = Directory.CreateTempSubdirectory("kelmo-test").FullName;

    public ProgramTests() => UseStorage();

    public override void Dispose()
    {
        // The world ends first, while its storage folder still exists.
        base.Dispose();
        Directory.Delete(storage, recursive: true);
    }

    [Fact]
    public void Focus_pause_and_quit_reach_scripts_and_handlers_in_the_next_frame()
    {
        var program = Runtime.Current.Program;
        var listener = new SceneObject("listener").AddComponent<Listener>();
        Application.FocusChanged += hasFocus => listener.Heard.Add($"event {hasFocus}");
        Application.Quitting += () => listener.Heard.Add("quitting");
        Step();
        program.SetFocus(false);
        program.SetPaused(true);
        // SetFocus and SetPaused only note the change; nobody is told before the next frame.
        Assert.Empty(listener.Heard);
        Step(2);
        program.SetPaused(false);
        Step();
        // Two frames passed after the change, yet it is told once. The handlers of the event hear
        // of it before the scripts.
        Assert.Equal(["event False", "focus False", "pause True", "pause False"], listener.Heard);

        listener.Heard.Clear();
        Runtime.Current.Shutdown();
        Assert.Equal(["quitting", "quit", "destroyed"], listener.Heard);
    }

    [Fact]
    public void One_handler_that_refuses_keeps_the_program_running()
    {
        var program = Runtime.Current.Program;
        var asked = 0;
        var answer = false;
        // Counts that it was asked and then gives its answer, which is a refusal as long as answer
        // is false.
        Application.QuitRequested += () => ++asked > 0 && answer;
        Application.QuitRequested += () => ++asked > 0;
        Application.QuitRequested += () => throw new InvalidOperationException("wanted");
        EngineEar.Expect("wanted");
        Application.Quit(3);
        Step(2);
        // Both counting handlers were asked, also after the first had refused, and the second
        // frame did not ask again.
        Assert.Equal((2, false), (asked, program.HasEnded));

        answer = true;
        Application.Quit(3);
        Assert.False(program.HasEnded);
        Step();
        // The third handler still throws, but an exception is no refusal, so the program ends with
        // the code 3.
        Assert.Equal((4, true, 3), (asked, program.HasEnded, program.ExitCode));
    }

    [Fact]
    public void A_handler_cannot_refuse_a_kill_also_when_the_game_asks_at_that_moment()
    {
        Application.QuitRequested += static () => false;
        Application.Unload();
        // This ordinary request comes after the kill in the same frame and must not turn it into
        // one that can be refused.
        Application.Quit();
        Step();
        Assert.True(Runtime.Current.Program.HasEnded);
    }

    [Fact]
    public void Log_lines_of_other_threads_arrive_on_the_main_thread()
    {
        var arrived = new List<(string, LogKind, int)>();
        Application.LogWritten += (text, _, kind) => arrived.Add((text, kind, Environment.CurrentManagedThreadId));
        var writer = new Thread(() => EngineLog.Write("from afar", LogKind.Warning));
        writer.Start();
        // Waiting for the thread makes sure that the line was written, so the empty list shows
        // that it is held back until the frame.
        writer.Join();
        Assert.Empty(arrived);
        Step();
        Assert.Equal([("from afar", LogKind.Warning, Environment.CurrentManagedThreadId)], arrived);
    }

    [Fact]
    public void Preferences_outlive_the_program_and_survive_a_damaged_file()
    {
        Preferences.SetInt("volume", 7);
        Preferences.SetText("name", "零 \"x\"");
        Step();
        Restart();
        // The number 0 is what GetInt gives for a name that holds a text.
        Assert.Equal((7, "零 \"x\"", 0), (Preferences.GetInt("volume"), Preferences.GetText("name"), Preferences.GetInt("name")));
        Preferences.Remove("volume");
        Step();
        Restart();
        Assert.False(Preferences.Has("volume"));

        // This JSON breaks off in the middle. The next start must go on without values and keep
        // the broken file under another name.
        File.WriteAllText(Path.Combine(storage, "preferences.json"), "{ \"name\": ");
        Restart();
        Assert.Equal("", Preferences.GetText("name"));
        Assert.True(File.Exists(Path.Combine(storage, "preferences.json.damaged")));
    }

    [Fact]
    public void The_machine_keeps_its_id_and_knows_only_real_formats()
    {
        var id = SystemInfo.DeviceId;
        Step();
        Restart();
        Assert.Equal(id, SystemInfo.DeviceId);
        Assert.NotEmpty(SystemInfo.ProcessorType);
        Assert.InRange(SystemInfo.SystemMemorySize, 100, 100_000_000);
        Assert.True(SystemInfo.SupportsTextureFormat(TextureFormat.Rgb565));
        // No format has the number 99, and the answer is false rather than an exception.
        Assert.False(SystemInfo.SupportsRenderFormat((RenderFormat)99));
        Assert.False(SystemInfo.SupportsFormat(GraphicsFormat.Depth, FormatUsage.Blend));
    }

    void Restart()
    {
        // The folder is set after the reset, so that the new world finds the files of the old one.
        Runtime.Reset();
        UseStorage();
    }

    void UseStorage() => ApplicationHost.Folders = new Folders { Storage = storage };

    sealed class Listener : ScriptComponent
    {
        /// <summary>
        /// An ordinary list, which the tests can still read after the component was destroyed.
        /// </summary>
        public List<string> Heard { get; } = [];

        protected internal override void OnFocus(bool hasFocus) => Heard.Add($"focus {hasFocus}");
        protected internal override void OnPause(bool isPaused) => Heard.Add($"pause {isPaused}");
        protected internal override void OnQuit() => Heard.Add("quit");
        protected internal override void OnDestroyed() => Heard.Add("destroyed");
    }
}
