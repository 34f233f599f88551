using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// An effect that stands in the scene by itself. A released handle serves the next effect, unless a script made it.
/// </summary>
public partial class SceneEffect : EffectHandle, IPoolable
{
    static readonly ClientValue<SceneEffectParams> shared = new(static () => new SceneEffectParams());

    LuaFunctionRef? releaseFunction;
    SceneEffectPlayMode playMode;
    float endTime;
    bool isAnnounced;
    bool isPlaying;

    /// <summary>Counts the uses of this handle, since scripts may give it back within a call.</summary>
    int use;

    public delegate void mSuccessCallBack(SceneEffect effect);

    /// <summary>One for all: fill it and play at once. It never becomes null.</summary>
    public static SceneEffectParams? sSharedParams
    {
        get => shared.Value;
        set => shared.Value = value ?? shared.Value;
    }

    /// <summary>Hears of the effect when it is there, a frame before it plays.</summary>
    public mSuccessCallBack? mOnLoaded { get; set; }

    internal string EffectName => effect?.EffectName ?? "";

    public void Play(SceneEffectParams parameters)
    {
        ArgumentNullException.ThrowIfNull(parameters);

        // Functions of scripts, which ReleaseAll calls, may fill the same record for other effects.
        var (name, position, mode) = (parameters.mEffectName, parameters.mPosition, parameters.mPlayMode);
        var (onRelease, onLoaded) = (parameters.mOnRelease, parameters.mSuccessCallBack);
        var options = new EffectOptions(
            parameters.mLoadScope, parameters.mHideLevel, parameters.mIgnoreBudget, parameters.mOnStart, parameters.mPriority);

        // Before they are called: one that releases this handle must not give it to others.
        EffectManager.Current.Remove(this);
        ReleaseAll();

        // What one of them has played on this handle goes without a call: it might begin again for ever.
        if (EffectManager.Current.Remove(this))
            effect?.Release();
        use++;
        (releaseFunction, playMode, mOnLoaded) = (onRelease, mode, onLoaded);
        (endTime, isAnnounced, isPlaying) = (0, false, false);
        effect = EffectManager.Current.Spawn(name, position, options);
        if (effect == null)
            return;
        effect.Loops = playMode == SceneEffectPlayMode.PlayLoop;
        EffectManager.Current.Add(this);
    }

    /// <summary>Ends the effect. One that plays once and goes is left to its own end, unless nothing is seen of it.</summary>
    public void Release()
    {
        if (playMode != SceneEffectPlayMode.PlayOnceDestroy || effect is null or { IsHidden: true })
            End();
    }

    /// <summary>Ends what is seen of the effect, and tells the scripts. The handle stays with its owner.</summary>
    public void ReleaseAll()
    {
        var (shown, function, name) = (effect, releaseFunction, EffectName);
        (effect, releaseFunction) = (null, null);
        shown?.Release();
        EffectObject.Call(function, name);
    }

    /// <summary>From the start.</summary>
    public void Replay()
    {
        if (effect is not { IsLoaded: true })
            return;
        if (isPlaying)
            effect.Restart();
        isPlaying = true;
        effect.Play(clear: playMode == SceneEffectPlayMode.PlayOnceHide);
        RestartTimer();
    }

    /// <summary>Lets an effect that plays once last its whole length from now on.</summary>
    public void RestartTimer()
    {
        if (effect != null && playMode is SceneEffectPlayMode.PlayOnceDestroy or SceneEffectPlayMode.PlayOnceHide)
            endTime = GameClock.Time + effect!.Duration;
    }

    /// <summary>Also true without an effect; only those that play once have an end.</summary>
    public bool IsFinished() => effect == null || effect.IsLoaded && isPlaying && GameClock.Time > endTime;

    /// <summary>It ended some seconds ago, or there is none.</summary>
    public bool IsExpired(float margin) =>
        effect == null || effect.IsLoaded && !isPlaying && GameClock.Time > endTime + margin;

    void IPoolable.ResetForPool()
    {
        use++;
        // Other effects may still wait to call the same function.
        (releaseFunction, mOnLoaded, endTime, isAnnounced, isPlaying) = (null, null, 0, false, false);
    }

    /// <summary>Once a frame.</summary>
    internal void Update()
    {
        if (effect is not { IsLoaded: true })
            return;
        if (effect.IsEmpty)
        {
            // Its object was destroyed by somebody else.
            if (playMode == SceneEffectPlayMode.PlayOnceDestroy)
                End();
            return;
        }

        if (!isAnnounced && Announce())
            return;
        if (!isPlaying)
        {
            // Scripts may have prepared it for later.
            if (effect.IsHidden)
                return;
            Replay();
        }

        if (playMode == SceneEffectPlayMode.PlayOnceDestroy && IsFinished())
            End();
        else if (playMode == SceneEffectPlayMode.PlayOnceHide && IsFinished())
            Stop();
    }

    void Stop()
    {
        effect?.Stop();
        isPlaying = false;
    }

    /// <summary>True when the effect has to wait for the next frame, or is another one by now.</summary>
    bool Announce()
    {
        var announced = use;
        isAnnounced = true;
        effect!.NotifyLoaded();
        if (use != announced || effect == null)
            return true;
        if (mOnLoaded == null)
            return false;
        try
        {
            mOnLoaded(this);
        }
        catch (LuaScriptError error)
        {
            ClientLog.Error("A function for the effect {0} failed: {1}", EffectName, error);
        }

        return true;
    }

    /// <summary>The handle goes back to its pool, if it was in use.</summary>
    void End()
    {
        var ended = use;
        var wasInUse = EffectManager.Current.Remove(this);
        ReleaseAll();
        if (wasInUse && use == ended)
            SceneEffectPool.Current.Release(this);
    }
}
