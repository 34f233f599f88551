using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Places copies, each a little further than the one before. Copies that have ended play again.</summary>
public abstract class EffectSpawner : NcEffectBehaviour
{
    public Vector3 m_AddStartPos;

    /// <summary>Degrees by which each copy is turned further than the one before.</summary>
    public Vector3 m_AccumStartRot;

    /// <summary>Metres by which copies may stray on each axis.</summary>
    public Vector3 m_RandomRange;

    readonly EffectCopies copies = new();
    EffectRepeats repeats;
    int count;

    internal override float Speed
    {
        set
        {
            base.Speed = value;
            copies.SetSpeed(value * CopySpeed);
        }
    }

    internal override bool IsPaused
    {
        set
        {
            base.IsPaused = value;
            copies.SetPaused(value);
        }
    }

    internal override bool IsAway => copies.HavePartsAway;

    private protected EffectCopies Copies => copies;

    /// <summary>What copies are made of when the template alone does not do. It ends with this component.</summary>
    private protected SceneObject? Prepared { get; set; }

    private protected virtual float CopySpeed => 1;

    internal override void StopEmitting() => repeats.Stop();

    internal override void OnPutAway() => copies.PutAllAway();

    protected override void OnFrame()
    {
        var time = ReadClock();
        if (!repeats.IsOver)
            PlaceDue(time);
    }

    protected override void OnDisabled() => copies.PutAllAway();

    protected override void OnDestroyed()
    {
        copies.End();
        Destroy(Prepared);
    }

    /// <summary>From now on.</summary>
    private protected void Start(EffectRepeats times)
    {
        copies.PutAllAway();
        (repeats, count) = (times, 0);
        PlaceDue(0);
    }

    /// <summary>False when there can be no more.</summary>
    private protected abstract bool PlaceCopy();

    /// <summary>It has its parent and, below that, the place of its template.</summary>
    private protected void Show(EffectInstance copy)
    {
        count++;
        copy.Node.Transform.Position += m_AddStartPos + EffectTree.Scatter(m_RandomRange);
        copy.Node.Transform.LocalRotation *= Maths.FromEuler(m_AccumStartRot * count);
        copy.Appear(SceneObject, Speed * CopySpeed, Effect?.HideLevel ?? EffectHideLevel.NotHide);
    }

    void PlaceDue(float time)
    {
        for (var due = repeats.TakeDue(time); due > 0; due--)
            if (!PlaceCopy())
                repeats.Stop();
    }
}
