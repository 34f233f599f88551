/*
 * Drives the game from a text file so that a run can be repeated without a player. The constructor
 * splits the whole file into a queue of commands, and Play, called before each frame, runs them
 * from the front until one has to wait. Input commands add events to the runtime's input state,
 * and waits look for a scene object or for a line in the log, which Hear collects. A command
 * leaves the queue only once it has succeeded, and the first bad one ends the program with an
 * error.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Plays input events from a file, one a line: at, wait, frames, seconds, mouse, click, press, release, scroll, touch, key,
/// text, picture, quit. Pixels count from the bottom left; # starts a comment.
/// </summary>
internal sealed class InputScript
{
    /// <summary>
    /// Exit code of a run whose script had a bad command or waited in vain.
    /// </summary>
    const int FailureCode = 2;
    static readonly TimeSpan LongestWait = TimeSpan.FromSeconds(30);

    /// <summary>As many as there are in the longest wait, unless the machine is busy with something else.</summary>
    const int FramesOfLongestWait = 30 * 60;

    readonly string path;
    /// <summary>
    /// The line number is kept for error messages; all five steps of a click carry the same one.
    /// </summary>
    readonly Queue<(int Line, string[] Words)> commands = new();
    /// <summary>
    /// Log lines arrive from whichever thread writes them, while Play takes them out.
    /// </summary>
    readonly ConcurrentQueue<string> log = new();
    readonly Action<string> takePicture;
    (long Time, int Frame) waitingSince;
    /// <summary>
    /// The next command runs only when both this frame and the time below have been reached.
    /// </summary>
    int resumeFrame;
    double resumeTime;

    /// <param name="takePicture">Saves the frame that is about to be drawn.</param>
    public InputScript(string path, Action<string> takePicture)
    {
        this.path = path;
        this.takePicture = takePicture;
        var number = 0;
        foreach (var line in File.ReadLines(path))
        {
            // Blank lines and comments count too, so the number matches what an editor shows.
            // Names and arguments are checked only when their command runs.
            number++;
            if (Words(line) is { Length: > 0 } words)
                foreach (var step in Steps(words))
                    commands.Enqueue((number, step));
        }

        EngineLog.Heard += Hear;
    }

    void Hear(string line, string stack, LogKind kind) => log.Enqueue(line);

    /// <summary>A click takes a few frames, as it does with a hand.</summary>
    static string[][] Steps(string[] words) => words[0] == "click"
        ? [["mouse", .. words[1..]], ["press", "left"], ["frames", "2"], ["release", "left"], ["frames", "2"]]
        : [words];

    /// <summary>Before a frame: everything up to the next wait.</summary>
    public void Play()
    {
        // The step that follows raises the count, so this is the number of the frame about to run.
        var frame = Runtime.Current.Clock.FrameCount + 1;
        while (frame >= resumeFrame && FrameClock.HasCome(resumeTime, Runtime.Current.Clock.GameTime)
            && commands.TryPeek(out var command))
        {
            try
            {
                // The command was only peeked at. When it has to wait it stays at the front and is
                // tried again in the next frame.
                if (!Run(command.Words, frame))
                    return;
            }
            catch (Exception exception) when (exception is FormatException or IndexOutOfRangeException or ArgumentException)
            {
                // Commands index their words without checking the count, so a missing argument
                // shows up as this exception and gets a readable reason here.
                var reason = exception is IndexOutOfRangeException ? "something is missing" : exception.Message;
                EngineLog.Write($"{path}, line {command.Line}: {reason}", LogKind.Error);
                Application.Quit(FailureCode);
                commands.Clear();
                return;
            }

            commands.Dequeue();
            // The next wait starts its own time limit.
            waitingSince = default;
        }

        // With no commands left nobody reads the log lines, so the queue must stop growing.
        // Removing the handler again in later frames does nothing.
        if (commands.Count == 0)
            EngineLog.Heard -= Hear;
    }

    /// <summary>False while the command has to wait.</summary>
    bool Run(string[] words, int frame)
    {
        var input = Runtime.Current.Input;
        switch (words[0])
        {
            case "at":
                // Counted from the start of the program. A frame that has already passed does not
                // hold anything up.
                resumeFrame = Number(words[1]);
                break;
            case "frames":
                // In frame 10, "frames 2" lets the next command run in frame 12. A click started
                // there presses in 10, releases in 12 and lets the script go on in 14.
                resumeFrame = frame + Number(words[1]);
                break;
            case "seconds":
                // Measured in game time, so the real length depends on how fast the game's clock
                // runs.
                resumeTime = Runtime.Current.Clock.GameTime + Fraction(words[1]);
                break;
            case "wait":
                // Looks first, so a wait that is already fulfilled costs no frame. Waits either
                // returns false or throws.
                return HasHappened(words[1], words[2]) || Waits(words, frame);
            case "mouse":
                input.Add(InputEvent.OfPointer(Point(words, 1)));
                break;
            case "press" or "release":
                input.Add(InputEvent.OfButton(Button(words[1]), words[0] == "press"));
                break;
            case "scroll":
                input.Add(InputEvent.OfScroll(Point(words, 1)));
                break;
            case "touch":
                input.Add(InputEvent.OfTouch(Number(words[1]), Phase(words[2]), Point(words, 3)));
                break;
            case "key":
                // The last word is the direction, and all words between form the name, so names of
                // keys may consist of several words.
                input.Add(InputEvent.OfKey(KeyNames.Find(string.Join(' ', words[1..^1])), IsDown(words[^1])));
                break;
            case "text":
                input.Add(InputEvent.OfText(words[1]));
                break;
            case "picture":
                takePicture(words[1]);
                break;
            case "quit":
                Application.Quit();
                break;
            default:
                throw new FormatException($"there is no command \"{words[0]}\"");
        }

        return true;
    }

    /// <summary>A log line counts once: the next wait looks behind it.</summary>
    bool HasHappened(string kind, string name)
    {
        switch (kind)
        {
            case "object":
                return SceneObject.Find(name) != null;
            case "log":
                // Lines that do not match are thrown away as well. If "loaded" is logged before
                // "ready", a wait for "ready" uses up both, and a later wait for "loaded" needs a
                // new line.
                while (log.TryDequeue(out var line))
                    if (line.Contains(name, StringComparison.Ordinal))
                        return true;
                return false;
            default:
                throw new FormatException($"wait takes object or log, not \"{kind}\"");
        }
    }

    bool Waits(string[] words, int frame)
    {
        var now = TimeProvider.System.GetTimestamp();
        // The first failed look starts the limit, and later ones leave it alone.
        if (waitingSince == default)
            waitingSince = (now, frame);
        // Both limits must be passed: 30 seconds of real time and 1800 frames. At 10 frames a
        // second the wait gives up after about 180 seconds, and a run of 600 frames a second still
        // gets its 30. Play catches the exception and quits.
        if (TimeProvider.System.GetElapsedTime(waitingSince.Time, now) > LongestWait
            && frame - waitingSince.Frame > FramesOfLongestWait)
            throw new FormatException($"{words[1]} \"{words[2]}\" did not come within {LongestWait.TotalSeconds} s");
        return false;
    }

    /// <summary>The last word of a text, a picture and a wait may hold blanks, with or without quotes round it.</summary>
    static string[] Words(string line)
    {
        line = WithoutComment(line).Trim();
        // The limit leaves the rest of the line in one piece: "wait log level is ready" gives
        // "wait", "log" and "level is ready". An empty line gives no words, and the constructor
        // skips it.
        var count = line.Split(' ')[0] switch
        {
            "text" or "picture" => 2,
            "wait" => 3,
            _ => int.MaxValue,
        };
        var words = line.Split(' ', count, StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        // Needs a quote at both ends, so a single one stays part of the word. Blanks just inside
        // the quotes survive, because trimming happened outside them.
        if (words is [.., ['"', .. var quoted, '"']])
            words[^1] = quoted;
        return words;
    }

    static string WithoutComment(string line)
    {
        var isQuoted = false;
        for (var i = 0; i < line.Length; i++)
        {
            // Each quote switches the state, so the # in "level #2" is kept when quoted and starts
            // a comment when not.
            isQuoted ^= line[i] == '"';
            if (line[i] == '#' && !isQuoted)
                return line[..i];
        }

        return line;
    }

    static int Number(string text) => int.Parse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture);

    /// <summary>
    /// Takes two words from the given index on; when the second is missing, Play reports it.
    /// </summary>
    static Vector2 Point(string[] words, int first) => new(Fraction(words[first]), Fraction(words[first + 1]));

    /// <summary>
    /// The invariant culture makes the point the decimal sign on every machine, whatever its
    /// language.
    /// </summary>
    static float Fraction(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    static int Button(string name) => name switch
    {
        "left" => 0,
        "right" => 1,
        "middle" => 2,
        _ => throw new FormatException($"there is no mouse button \"{name}\""),
    };

    /// <summary>
    /// Only these exact lower-case words count. Anything else stops the script with the line's
    /// number instead of passing for "up".
    /// </summary>
    static bool IsDown(string word) => word switch
    {
        "down" => true,
        "up" => false,
        _ => throw new FormatException($"a key goes down or up, not \"{word}\""),
    };

    /// <summary>
    /// The script names each phase itself; a touch that gets no "up" is not ended here.
    /// </summary>
    static TouchPhase Phase(string word) => word switch
    {
        "down" => TouchPhase.Began,
        "move" => TouchPhase.Moved,
        "up" => TouchPhase.Ended,
        _ => throw new FormatException($"a touch goes down, moves or goes up, not \"{word}\""),
    };
}
