namespace Kelmo.Engine.Tests;

/// <summary>
/// What the engine and the client log during a test. An exception that ended in the log never reaches the test: it fails
/// unless the test has announced it.
/// </summary>
static class EngineEar
{
    static readonly List<(LogKind Kind, string Text)> lines = [];
    static readonly List<string> exceptions = [], announced = [];
    static bool isListening;

    static EngineEar()
    {
        EngineLog.Heard += Hear;
        Patience.Waiting += Check;
    }

    /// <summary>All lines since the test began, or since they were forgotten.</summary>
    public static List<(LogKind Kind, string Text)> Lines
    {
        get
        {
            lock (lines)
                return [.. lines];
        }
    }

    /// <summary>An exception whose line contains these words is what the test wants; it has to come.</summary>
    public static void Expect(string words)
    {
        lock (lines)
            announced.Add(words);
    }

    public static void Forget()
    {
        lock (lines)
            lines.Clear();
    }

    internal static void Begin()
    {
        lock (lines)
        {
            lines.Clear();
            exceptions.Clear();
            announced.Clear();
            isListening = true;
        }
    }

    /// <summary>Fails at once, where a test would wait for what cannot come any more.</summary>
    public static void Check()
    {
        lock (lines)
        {
            if (!isListening)
                return;
            var sudden = exceptions.FindAll(static text => !announced.Exists(text.Contains));
            if (sudden.Count > 0)
                Assert.Fail($"""
                    Exceptions that ended in the log, where no test sees them: {sudden.Count}. Is that what the test provokes?
                    Then announce it before with EngineEar.Expect("words of the line"). Else mend the code. The first one:
                    {sudden[0]}
                    """);
        }
    }

    internal static void End()
    {
        lock (lines)
        {
            try
            {
                Check();
            }
            finally
            {
                isListening = false;
            }

            var missing = announced.FindAll(static words => !exceptions.Exists(text => text.Contains(words)));
            Assert.True(missing.Count == 0, $"""No exception with "{missing.FirstOrDefault()}" was logged, but it was announced.""");
        }
    }

    static void Hear(string text, string stack, LogKind kind)
    {
        lock (lines)
        {
            if (isListening)
                lines.Add((kind, text));
            if (isListening && kind == LogKind.Exception)
                exceptions.Add($"{text}\n{stack}");
        }
    }
}
