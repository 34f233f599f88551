namespace Kelmo.Engine.Tests;

/// <summary>Every test starts with the empty world that the one before left.</summary>
[Collection("Engine")]
public abstract class EmptyWorld : IDisposable
{
    internal static List<(LogKind Kind, string Text)> Lines => EngineEar.Lines;

    public virtual void Dispose()
    {
        Runtime.Reset();
        GC.SuppressFinalize(this);
    }

    /// <summary>Frames of exactly a tenth of a second.</summary>
    protected static void Step(int frames = 1)
    {
        GameClock.CaptureFrameRate = 10;
        for (var i = 0; i < frames; i++)
            Runtime.Current.Step();
    }
}
