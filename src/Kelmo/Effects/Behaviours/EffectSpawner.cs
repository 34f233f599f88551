using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Places copies, each a little further than the one before. Copies that have ended play again.</summary>
public abstract class EffectSpawner : EffectMaker
{
    public Vector3 m_AddStartPos;

    /// <summary>Degrees by which each copy is turned further than the one before.</summary>
    public Vector3 m_AccumStartRot;

    /// <summary>Metres by which copies may stray on each axis.</summary>
    public Vector3 m_RandomRange;

    EffectRepeats repeats;
    int count;

    internal override void StopEmitting() => repeats.Stop();

    protected override void OnFrame()
    {
        var time = ReadClock();
        if (!repeats.IsOver)
            PlaceDue(time);
    }

    /// <summary>From now on.</summary>
    private protected void Start(EffectRepeats times)
    {
        Copies.PutAllAway();
        (repeats, count) = (times, 0);
        PlaceDue(0);
    }

    /// <summary>False when there can be no more.</summary>
    private protected abstract bool PlaceCopy();

    /// <summary>It has its parent and, below that, the place of its template.</summary>
    private protected void ShowNext(EffectInstance copy)
    {
        count++;
        copy.Node.Transform.Position += m_AddStartPos + EffectTree.Scatter(m_RandomRange);
        copy.Node.Transform.LocalRotation *= Maths.FromEuler(m_AccumStartRot * count);
        Show(copy);
    }

    void PlaceDue(float time)
    {
        for (var due = repeats.TakeDue(time); due > 0; due--)
        {
            if (PlaceCopy())
                continue;
            repeats.Stop();
            return;
        }
    }
}
