using System.Diagnostics.CodeAnalysis;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>What scripts say about an effect that an entity is to carry. One record serves any number of effects.</summary>
public class EffectSpawnParams
{
    public string? mEffectName;

    /// <summary>Never null: a new one takes its place.</summary>
    [AllowNull]
    public EffectAttachInfo mAttachInfo { get; set => field = value ?? new(); } = new();

    public EffectKind mKind;

    /// <summary>Seconds.</summary>
    public float mDelay;

    /// <summary>For scripts alone.</summary>
    public float mPlayArg;

    /// <summary>Seconds after which an effect that follows for a while stays behind.</summary>
    public float mPartFollowTime;

    public EffectLoadScope mLoadScope;

    /// <summary>Called once, when the effect is there. The first effect that calls it releases it.</summary>
    public LuaFunctionRef? mOnStart;

    /// <summary>The effect is shown however many there are.</summary>
    public bool mIgnoreBudget;

    /// <summary>For scripts alone.</summary>
    public bool mSpareFlag1;

    public EffectHideLevel mHideLevel;

    /// <summary>For scripts alone.</summary>
    public int mSpareInt;

    /// <summary>For scripts alone.</summary>
    public bool mSpareFlag2;

    /// <summary>Only <see cref="GameDefines.LayerEntityEffectFixed"/> counts; all others mean the usual layer.</summary>
    public int mLayer;

    public DownloadPriority mPriority;

    /// <summary>Differs from a new record: the effect stays until it is removed, and needs an attach mode.</summary>
    public void Reset()
    {
        mAttachInfo.Reset();
        (mEffectName, mKind, mLoadScope, mHideLevel) = ("", EffectKind.None, EffectLoadScope.DestroyOnLoad,
            EffectHideLevel.HideMiddleLevel);
        (mDelay, mPlayArg, mPartFollowTime, mOnStart) = (0, 0, 0, null);
        (mIgnoreBudget, mSpareFlag1, mSpareFlag2, mSpareInt) = (false, false, false, 0);
        (mLayer, mPriority) = (GameDefines.Current.LayerUI9, DownloadPriority.DownloadPRI_Common);
    }
}
