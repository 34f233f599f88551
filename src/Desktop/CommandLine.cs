/*
 * Turns the program's arguments into one object that the rest of the program can read. Parse puts
 * them in a queue, and Take removes one option at a time together with its value, until the queue
 * is empty. Only then does SeparateStorage settle the storage folder and Check look for
 * contradictions and missing files, so the order of options on the line does not matter. Wrong
 * input ends in an ArgumentException whose message is meant for the user.
 */
using System.Globalization;
using System.Text;
using Kelmo.Engine;

namespace Kelmo.Desktop;

/// <summary>The program's own options. Pairs like --launch=TEXT are kept for the client.</summary>
internal sealed class CommandLine
{
    /// <summary>
    /// Written by hand beside the switch in Take, so a new option has to be added in both places.
    /// </summary>
    public const string Help = """
        ./run [option...]
          --demo NAME        show one scene of demos/; without a name, list them
          --offscreen        draw without a display
          --size WxH         size of the window, 1280x720 unless given
          --fixed-fps N      every frame advances by 1/N s: runs are repeatable
          --frames N         quit after N frames
          --picture FILE     save the last frame as PNG
          --picture-at N     save frame N instead
          --input FILE       play an input script, see docs/input-scripts.md
          --microphone FILE  a sound file that recordings hear instead of the microphone
          --package DIR      where the installed game lies
          --storage DIR      where the writable files lie; each package has its own folder unless given
          --host DIR         make the host activity visible there: answers.json, calls.log, the socket "control"
          --launch=TEXT      what the game's scripts find as LaunchParameter
          --check-effects DIR
                             load all effects of the game without a display, list broken ones and those with inactive
                             parts there, and quit; the exit code is 1 if one is broken
          --after FILE       begin to play once there is a line in it, as ./run does with the server's
          --surface FILE     write everything that scripts can reach as JSON, and quit
          --enumerations FILE
                             write the page that says what numbers mean to scripts, and quit
          --help             this page
        """;

    /// <summary>
    /// A constant, so that it can serve as a case label in Take and other code can name the option
    /// without repeating the text.
    /// </summary>
    public const string AfterOption = "--after";

    /// <summary>
    /// Remembers that the user chose a folder, even one equal to the default, so that
    /// SeparateStorage leaves it alone.
    /// </summary>
    bool hasStorage;

    /// <summary>
    /// Replaced by a changed copy at each option that concerns the engine; a reference taken during
    /// parsing would miss later options.
    /// </summary>
    public EngineOptions Engine { get; private set; } = new();
    public bool WantsHelp { get; private set; }
    /// <summary>
    /// Separate from Demo, because --demo without a name is valid: this is then true and Demo stays
    /// null.
    /// </summary>
    public bool WantsDemo { get; private set; }
    public string? Demo { get; private set; }
    public string? Surface { get; private set; }

    public string? Enumerations { get; private set; }
    public string? EffectReports { get; private set; }
    public string? After { get; private set; }
    public string? Host { get; private set; }
    /// <summary>
    /// Whole arguments in the order given, with the dashes and the equals sign still in them.
    /// </summary>
    public List<string> Pairs { get; } = [];

    public static CommandLine Parse(string[] arguments)
    {
        var line = new CommandLine();
        var rest = new Queue<string>(arguments);
        while (rest.TryDequeue(out var option))
            line.Take(option, rest);
        line.SeparateStorage();
        line.Check();
        return line;
    }

    /// <summary>What would go unnoticed until the end, or for ever.</summary>
    void Check()
    {
        // Number lets no 0 through, so a frame above 0 means that --picture-at was given.
        if (Engine is { PictureFrame: > 0, PicturePath: null })
            throw new ArgumentException("--picture-at says when; --picture FILE, which is missing, says where to");
        // The full path comes first because a bare name such as last.png has an empty folder part;
        // made full, it yields the current folder.
        if (Engine.PicturePath is { } picture && !Directory.Exists(Path.GetDirectoryName(Path.GetFullPath(picture))))
            throw new ArgumentException($"There is no folder for the picture {picture}");
        foreach (var (option, file) in new[] { ("--input", Engine.InputScript), ("--microphone", Engine.MicrophoneFile) })
            if (file != null && !File.Exists(file))
                throw new ArgumentException($"There is no file {file} for {option}");
    }

    /// <summary>What one game has downloaded would confuse another.</summary>
    void SeparateStorage()
    {
        var folders = Engine.Folders;
        // The default package keeps the plain storage folder; only another package gets a folder
        // of its own below it.
        if (hasStorage || folders.Data == new Folders().Data)
            return;
        // The name is made from the package's path, not its contents: the same path finds its
        // files again in the next run, while a moved package starts with an empty folder.
        var name = Digests.OfBytes(Encoding.UTF8.GetBytes(folders.Data))[..8];
        Engine = Engine with { Folders = folders with { Storage = Path.Combine(folders.Storage, name) } };
    }

    /// <summary>
    /// Removes from the queue just what belongs to this option, so that the next call starts at an
    /// option again. When a single-valued option is repeated, the later value wins.
    /// </summary>
    void Take(string option, Queue<string> rest)
    {
        switch (option)
        {
            case "--help":
                WantsHelp = true;
                break;
            case "--demo":
                WantsDemo = true;
                // Only peeks, since the name may be left out: in "--demo --offscreen" the second
                // word stays in the queue as the next option.
                if (rest.TryPeek(out var name) && !name.StartsWith('-'))
                    Demo = rest.Dequeue();
                break;
            case "--offscreen":
                Engine = Engine with { IsOffscreen = true };
                break;
            case "--size":
                var size = Value(option, rest).Split('x');
                // "1280x720" splits into two parts; "1280" gives one and "1x2x3" three, and both
                // are refused. Number then checks each part.
                if (size.Length != 2)
                    throw new ArgumentException("--size takes a width and a height, for instance 1280x720");
                Engine = Engine with { Width = Number(option, size[0]), Height = Number(option, size[1]) };
                break;
            case "--fixed-fps":
                Engine = Engine with { FixedFrameRate = Number(option, Value(option, rest)) };
                break;
            case "--frames":
                Engine = Engine with { FrameLimit = Number(option, Value(option, rest)) };
                break;
            case "--picture":
                Engine = Engine with { PicturePath = Value(option, rest) };
                break;
            case "--picture-at":
                Engine = Engine with { PictureFrame = Number(option, Value(option, rest)) };
                break;
            case "--input":
                Engine = Engine with { InputScript = Value(option, rest) };
                break;
            case "--microphone":
                Engine = Engine with { MicrophoneFile = Value(option, rest) };
                break;
            case "--package":
                // Made full at once, so that a relative and an absolute spelling of one folder
                // lead to the same storage name in SeparateStorage.
                var package = Path.GetFullPath(Value(option, rest));
                Engine = Engine with { Folders = Engine.Folders with { Data = package } };
                break;
            case "--storage":
                hasStorage = true;
                var storage = Path.GetFullPath(Value(option, rest));
                Engine = Engine with { Folders = Engine.Folders with { Storage = storage } };
                break;
            case "--surface":
                Surface = Value(option, rest);
                break;
            case "--enumerations":
                Enumerations = Value(option, rest);
                break;
            case "--check-effects":
                EffectReports = Path.GetFullPath(Value(option, rest));
                // The check draws nothing for a viewer, so it brings --offscreen with it.
                Engine = Engine with { IsOffscreen = true };
                break;
            case AfterOption:
                After = Value(option, rest);
                break;
            case "--host":
                Host = Path.GetFullPath(Value(option, rest));
                break;
            default:
                // Known options take their value as the next argument, so what has an equals sign
                // in it matches no case above and is kept as a pair. A single dash, or a word
                // without the sign, is an error.
                if (!option.StartsWith("--") || !option.Contains('='))
                    throw new ArgumentException($"{option} is no option; --help lists them");
                Pairs.Add(option);
                break;
        }
    }

    /// <summary>
    /// Takes the next argument as it stands, even if it begins with a dash, and throws only when
    /// none is left.
    /// </summary>
    static string Value(string option, Queue<string> rest) =>
        rest.TryDequeue(out var value) ? value : throw new ArgumentException($"{option} needs a value");

    /// <summary>
    /// NumberStyles.None allows digits alone, so "+5", "-5", " 5" and "1,000" are refused. So are 0
    /// and numbers too large for an int, such as 3000000000, for which TryParse returns false.
    /// </summary>
    static int Number(string option, string text) =>
        int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var number) && number > 0
            ? number
            : throw new ArgumentException($"{option} needs a whole number above 0, not \"{text}\"");
}
