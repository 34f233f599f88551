namespace Kelmo.Engine;

/// <summary>A stretch of a clip in seconds, and how long the way back to its first moment takes; 0 jumps.</summary>
internal readonly record struct ClipPart(float Start, float Length, float WayBack)
{
    /// <summary>The time in the whole clip, and how far the way back has been gone.</summary>
    public (float Time, float Back) At(float time) =>
        time <= Length || WayBack == 0 ? (Start + Math.Min(time, Length), 0)
            : (Start + Length, Math.Min((time - Length) / WayBack, 1));
}

internal sealed class PoseTrackPart(PoseTrack whole, ClipPart part) : PoseTrack(whole.Path)
{
    public override float Length => part.Length + part.WayBack;

    public override BoneParts Parts => whole.Parts;

    public override void Sample(float time, ref BonePose pose)
    {
        var (at, back) = part.At(time);
        var first = pose;
        whole.Sample(at, ref pose);
        if (back == 0)
            return;
        whole.Sample(part.Start, ref first);
        pose = BonePose.Lerp(pose, first, back);
    }
}

internal sealed class ValueTrackPart(ValueTrack whole, ClipPart part)
    : ValueTrack(whole.Path, whole.Component, whole.Property, new AnimationCurve())
{
    public override float Length => part.Length + part.WayBack;

    public override float Sample(float time)
    {
        var (at, back) = part.At(time);
        return back == 0 ? whole.Sample(at) : float.Lerp(whole.Sample(at), whole.Sample(part.Start), back);
    }
}
