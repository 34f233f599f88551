namespace Kelmo.Engine;

/// <summary>A component that clips move things with.</summary>
internal interface IAnimated
{
    AnimatorUpdate Clock { get; }

    void Step(double seconds);
}

/// <summary>Moves every running animator and clip player, in the order in which they were switched on.</summary>
internal sealed class AnimationSystem
{
    readonly List<IAnimated?> running = [];
    readonly Dictionary<(int Bones, int Values), (Pose, Pose)> scratch = [];
    int holes;

    /// <summary>Room for two poses in the making. Nobody runs foreign code while using it.</summary>
    public (Pose First, Pose Second) ScratchFor(Pose pose)
    {
        var size = (pose.Bones.Length, pose.Values.Length);
        if (!scratch.TryGetValue(size, out var poses))
            scratch.Add(size, poses = (new Pose(), new Pose()));
        return poses;
    }

    public void Add(IAnimated animated) => running.Add(animated);

    /// <summary>Leaves a hole: callbacks remove components while the list is walked.</summary>
    public void Remove(IAnimated animated)
    {
        running[running.IndexOf(animated)] = null;
        holes++;
    }

    public void AdvanceFrame()
    {
        var clock = Runtime.Current.Clock;
        Advance(AnimatorUpdate.Frame, clock.FrameTime);
        Advance(AnimatorUpdate.Unscaled, clock.UnscaledFrameTime);
        if (holes > 0)
            running.RemoveAll(static one => one == null);
        holes = 0;
    }

    public void AdvanceFixed() => Advance(AnimatorUpdate.FixedStep, Runtime.Current.Clock.FixedStep);

    void Advance(AnimatorUpdate mode, double seconds)
    {
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            if (running[i] is not { } animated || animated.Clock != mode)
                continue;
            try
            {
                animated.Step(seconds);
            }
            catch (Exception exception)
            {
                EngineLog.Write(exception, animated);
            }
        }
    }
}
