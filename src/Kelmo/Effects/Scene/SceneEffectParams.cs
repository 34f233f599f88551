using System.Numerics;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>What scripts say about an effect in the scene. One record serves any number of effects.</summary>
public class SceneEffectParams
{
    public string? mEffectName;
    public Vector3 mPosition;
    public SceneEffectPlayMode mPlayMode;
    public EffectLoadScope mLoadScope;

    /// <summary>Called once, when the effect is there. The first effect that calls it releases it.</summary>
    public LuaFunctionRef? mOnStart;

    /// <summary>Called once, when the effect is let go.</summary>
    public LuaFunctionRef? mOnRelease;

    /// <summary>The effect is shown however many there are.</summary>
    public bool mIgnoreBudget;

    /// <summary>For scripts alone.</summary>
    public int mSpareInt;

    public EffectHideLevel mHideLevel;

    /// <summary>For scripts alone.</summary>
    public bool mUiFlag;

    public DownloadPriority mPriority;

    /// <summary>Hears of the effect when it is there, a frame before it plays.</summary>
    public SceneEffect.mSuccessCallBack? mSuccessCallBack;

    /// <summary>Differs from a new record: the effect plays until it is released.</summary>
    public void Reset()
    {
        (mEffectName, mPosition, mPlayMode) = ("", Vector3.Zero, SceneEffectPlayMode.None);
        (mLoadScope, mHideLevel, mPriority) = (EffectLoadScope.DestroyOnLoad, EffectHideLevel.HideMiddleLevel,
            DownloadPriority.DownloadPRI_Common);
        (mOnStart, mOnRelease, mSuccessCallBack) = (null, null, null);
        (mIgnoreBudget, mUiFlag, mSpareInt) = (false, false, 0);
    }
}
