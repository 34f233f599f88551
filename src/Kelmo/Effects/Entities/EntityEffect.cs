using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>An effect that belongs to an entity. Once released it serves the next one.</summary>
public partial class EntityEffect : EffectHandle, IPoolable
{
    static readonly ClientValue<EffectSpawnParams> shared = new(static () => new EffectSpawnParams());

    readonly EffectAttachInfo place = new();
    SceneEntity? owner;
    Vector3 offset;
    Vector3 fixedRotation;
    float delay;
    float partFollowTime;
    float endTime;
    bool isAnnounced;
    bool isStarted;

    /// <summary>Counts the uses of this handle, since scripts may end it within a call.</summary>
    int use;

    /// <summary>Scripts can make one; no effect on an entity calls it yet.</summary>
    public delegate void mSuccessCallBack(EntityEffect effect);

    /// <summary>One for all: fill it and spawn at once. It never becomes null.</summary>
    public static EffectSpawnParams? sSharedParams
    {
        get => shared.Value;
        set => shared.Value = value ?? shared.Value;
    }

    /// <summary>Whatever is to be shown is there.</summary>
    internal bool IsLoaded => effect is { IsLoaded: true };

    /// <summary>What stood in for an effect that is not shown has no end: it is over as soon as it began.</summary>
    internal bool IsFinished => effect == null || effect.IsEmpty || effect.IsLoaded && isStarted && GameClock.Time > endTime;

    /// <summary>
    /// Counts the delay down by one frame, as the entity does in each frame, and starts the effect when it is over.
    /// </summary>
    public void UpdateDelay()
    {
        if (isStarted)
            return;
        delay -= GameClock.FrameTime;
        if (delay > 0 || effect is { IsLoaded: false })
            return;
        isStarted = true;
        if (effect == null)
            return;
        TurnAtStart();
        effect.Play();
        endTime = effect.IsPlaceholder ? 0 : GameClock.Time + delay + effect.Duration;
    }

    void IPoolable.ResetForPool()
    {
        use++;
        ReleaseEffectObject();
        (owner, offset, fixedRotation) = (null, Vector3.Zero, Vector3.Zero);
        (delay, partFollowTime, endTime) = (0, 0, 0);
        (isAnnounced, isStarted) = (false, false);
    }

    /// <summary>False when the effect has no name or no place.</summary>
    internal bool Spawn(SceneEntity newOwner, EffectSpawnParams parameters)
    {
        use++;
        (owner, partFollowTime) = (newOwner, parameters.mPartFollowTime);
        delay = float.IsNaN(parameters.mDelay) ? 0 : parameters.mDelay;
        place.CopyFrom(parameters.mAttachInfo);
        offset = place.mOffset;
        effect = SpawnAtPlace(parameters);
        if (effect == null)
            return false;
        effect.Loops = parameters.mKind == EffectKind.StaticFx;
        effect.SetLayer(parameters.mLayer == GameDefines.Current.LayerEntityEffectFixed
            ? GameDefines.Current.LayerEntityEffectFixed
            : GameDefines.Current.LayerEntityEffect);
        return true;
    }

    /// <summary>Once a frame.</summary>
    internal void Update()
    {
        if (effect is not { IsLoaded: true, IsEmpty: false })
            return;
        if (!isAnnounced)
        {
            var announced = use;
            isAnnounced = true;
            effect.NotifyLoaded();
            if (use != announced)
                return;
        }

        if (!effect.IsHidden)
            UpdateDelay();
        Follow();
    }

    internal void ReleaseEffectObject()
    {
        var shown = effect;
        effect = null;
        shown?.Release();
    }
}
