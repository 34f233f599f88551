using Kelmo.Engine;

namespace Kelmo;

/// <summary>Assets that models share, with the number of those who hold them.</summary>
public sealed class ModelCacheEntry
{
    internal ModelCacheEntry(EngineObject[] assets, float keepTime)
    {
        Assets = assets;
        KeepTime = keepTime;
        ReleaseTime = GameClock.RealTime;
    }

    public EngineObject[] Assets { get; }

    /// <summary>Null for an asset that was destroyed, and for none.</summary>
    public EngineObject? Asset => Assets.FirstOrDefault().OrNull();

    /// <summary>False when an asset was destroyed, or its file has given way to another one.</summary>
    internal bool IsCurrent => Assets is not [var first, ..] || first.IfCurrent() != null;

    public int RefCount { get; internal set; }

    /// <summary>When the last holder let go, in seconds since the start.</summary>
    public float ReleaseTime { get; internal set; }

    /// <summary>Seconds that the entry outlives others at a change of scene.</summary>
    public float KeepTime { get; }
}
