namespace Kelmo.Engine;

/// <summary>A state and how far it has played, counted in its lengths.</summary>
internal struct PlayingState(ControllerState state, double start)
{
    /// <summary>Where a state that does not repeat stands still. No number before its first step.</summary>
    double end = double.NaN;

    /// <summary>Events before this time have been told.</summary>
    double told = start;

    public ControllerState? State { get; } = state;

    public double Time { get; private set; } = start;

    /// <summary>As in its last step.</summary>
    public readonly bool Repeats => double.IsPositiveInfinity(end);

    /// <summary>Seconds within the clip.</summary>
    public readonly float ClipTime => (float)(Time >= end ? 1 : Time - Math.Floor(Time)) * State!.Length;

    public void Advance(double seconds, bool repeats)
    {
        if (repeats)
            end = double.PositiveInfinity;
        else if (double.IsNaN(end))
            end = 1;
        else if (double.IsPositiveInfinity(end))
            // Only at the end of the present round: a state that stops repeating must not jump.
            end = Math.Max(1, Math.Ceiling(Time));
        Time += seconds * State!.Speed / State.Length;
        if (!repeats && Time < 0)
            Time = 0;
    }

    /// <summary>Calls what the clip has come past since the last time.</summary>
    public void TellEvents(SceneObject? target)
    {
        var from = told;
        told = Time;
        if (target is not null && State!.Clip is { } clip)
            clip.TellEvents(from, Time, end, target);
    }
}
