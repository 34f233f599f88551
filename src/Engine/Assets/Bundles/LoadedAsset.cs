namespace Kelmo.Engine;

/// <summary>One entry of an open bundle and what was made of it, which lives as long as somebody uses it.</summary>
internal sealed class LoadedAsset(AssetEntry entry)
{
    WeakReference<object>? used;
    byte[]? ahead;

    public AssetEntry Entry => entry;

    /// <summary>Then it cannot be read once more: damaged data may refer to itself.</summary>
    public bool IsBeingRead { get; set; }

    /// <summary>Null when it was never made, or nobody uses it any more, or it was destroyed.</summary>
    public object? Living =>
        used != null && used.TryGetTarget(out var target) && target is not EngineObject { IsAlive: false } ? target : null;

    public void Keep(object target) => used = new WeakReference<object>(target);

    public void Forget()
    {
        used = null;
        ahead = null;
    }

    /// <summary>Called on another thread.</summary>
    public void ReadAhead(byte[] bytes) => Volatile.Write(ref ahead, bytes);

    public byte[]? TakeBytes() => Interlocked.Exchange(ref ahead, null);
}
