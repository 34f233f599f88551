using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Moves, turns, sizes and colours its object by curves.</summary>
public sealed class NcCurveAnimation : NcEffectAniBehaviour
{
    public List<NcInfoCurve> m_CurveInfoList = [];

    /// <summary>Seconds in which the object is not seen yet.</summary>
    public float m_fDelayTime;

    /// <summary>Seconds; without any, the curves run over seconds and never end.</summary>
    public float m_fDurationTime = 0.6f;

    /// <summary>The object ends with its curves.</summary>
    public bool m_bAutoDestruct = true;

    /// <summary>Seconds of the curves that are left out.</summary>
    public float m_fAddElapsedTime;

    CurveTrack[]? tracks;
    float delay;
    float duration;

    /// <summary>By how much the object stands elsewhere than without these curves.</summary>
    internal Vector3 Moved
    {
        get
        {
            var moved = Vector3.Zero;
            foreach (var track in tracks ?? [])
                moved += track.Moved;
            return moved;
        }
    }

    internal override float PlayTime(int level) =>
        m_fDurationTime > 0 ? Math.Max(m_fDelayTime, 0) + m_fDurationTime - m_fAddElapsedTime : 0;

    internal override bool AnswersFor(string clip)
    {
        foreach (var curve in m_CurveInfoList)
            if (curve.m_CurveName == clip)
                return true;
        return false;
    }

    protected override void Begin()
    {
        delay = Amount(m_fDelayTime, nameof(m_fDelayTime));
        duration = Amount(m_fDurationTime, nameof(m_fDurationTime));
        SceneObject.FindComponent<NcDetachParent>().OrNull()?.NoteStart();
        foreach (var track in tracks ??= MakeTracks())
            track.Begin(Transform);
        if (delay == 0)
            Apply(0);
        else
            HideRenderer();
    }

    /// <summary>
    /// Late, when whatever else moves the object has done so; not in the frame in which it begins, since new objects only move on
    /// in the next one.
    /// </summary>
    protected override void OnLate()
    {
        var time = ReadClock();
        if (time == 0 || time < delay)
            return;
        time -= delay;
        ShowRenderer();
        Apply(time);
        if (duration == 0 || time + m_fAddElapsedTime <= duration || IsAnimationEnded)
            return;
        EndAnimation();
        if (m_bAutoDestruct)
            EndObject();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var track in tracks ?? [])
            track.End(Transform);
    }

    void Apply(float time)
    {
        time += m_fAddElapsedTime;
        foreach (var track in tracks!)
            track.Apply(Transform, duration == 0 ? time : time / duration);
    }

    CurveTrack[] MakeTracks()
    {
        foreach (var curve in m_CurveInfoList)
            if (curve.m_AniCurve.Length == 0)
                Complain($"the curve {curve.m_CurveName} has no keys");
        return [.. m_CurveInfoList.Where(static curve => curve.m_bEnabled && curve.m_AniCurve.Length > 0)
            .Select(static curve => new CurveTrack(curve))];
    }
}
