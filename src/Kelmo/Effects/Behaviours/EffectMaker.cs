using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Base of what places copies of templates. Copies that have ended play again. Those that stand elsewhere come to their own end
/// when the object has come to its own; all go with an object that is only hidden.
/// </summary>
public abstract class EffectMaker : NcEffectBehaviour
{
    readonly EffectCopies copies = new();
    SceneObject? original;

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

    /// <summary>This object as nobody has changed it; outside of effects as it is.</summary>
    private protected SceneObject Original => original.OrNull() ?? SceneObject;

    /// <summary>What copies are made of when the template alone does not do. It ends with this component.</summary>
    private protected SceneObject? Prepared { get; set; }

    private protected virtual float CopySpeed => 1;

    internal override void OnMade(EffectInstance effect) => original = effect.FindOriginal(SceneObject);

    internal override void OnEnding() => copies.EndAlone = true;

    internal override void OnSwitchedOff() => copies.PutAllAway(exceptAlone: true);

    internal override void OnHidden() => copies.Hide();

    internal override void OnPutAway() => copies.PutAllAway();

    protected override void OnEnabled()
    {
        copies.EndAlone = false;
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        if (!copies.EndAlone)
            copies.PutAllAway();
    }

    /// <summary>Also when it was never active: what is above it may have made it place copies at its end.</summary>
    protected override void OnEnded()
    {
        copies.End();
        Destroy(Prepared);
    }

    /// <param name="lifeTime">Seconds after which copies end; 0 leaves that to them.</param>
    private protected SceneObject Prepare(SceneObject template, float lifeTime)
    {
        Prepared = (SceneObject)Copy(template, EffectManager.Current.ParkedRoot);
        if (lifeTime > 0)
            EffectTree.Use<NcAutoDestruct>(Prepared).m_fLifeTime = lifeTime;
        return Prepared;
    }

    /// <summary>Copies would hold copies without end.</summary>
    private protected bool IsPartOf(SceneObject template)
    {
        var isPart = Original.Transform.IsChildOf(template.Transform) || Effect?.IsPartOf(template) == true;
        if (isPart)
            Complain("it attaches what it is part of");
        return isPart;
    }

    /// <summary>Below this object, or where it stands now, to stay there.</summary>
    private protected void Place(EffectInstance copy, bool staysBehind)
    {
        var place = copy.Node.Transform;
        place.SetParent(staysBehind ? EffectTree.OutsideOf(SceneObject) : Transform, keepWorld: false);
        if (!staysBehind)
            return;
        place.LocalPosition += Transform.Position;
        place.LocalScale *= Transform.LossyScale;
    }

    private protected void Show(EffectInstance copy) =>
        copy.Appear(SceneObject, Speed * CopySpeed, Effect?.HideLevel ?? EffectHideLevel.NotHide);
}
