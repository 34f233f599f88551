namespace Kelmo.Engine;

/// <summary>
/// One entry of an open bundle and what was made of it. Templates are kept until it is closed, since their copies do not
/// hold them; everything else lives as long as somebody uses it.
/// </summary>
internal sealed class LoadedAsset(AssetEntry entry)
{
    WeakReference<object>? used;
    object? kept;
    byte[]? ahead;

    public AssetEntry Entry => entry;

    /// <summary>Then it cannot be read once more: damaged data may refer to itself.</summary>
    public bool IsBeingRead { get; set; }

    /// <summary>Null when it was never made, or nobody uses it any more, or it was destroyed.</summary>
    public object? Living
    {
        get
        {
            var target = kept;
            if (target == null)
                used?.TryGetTarget(out target);
            return target is EngineObject { IsAlive: false } ? null : target;
        }
    }

    public void Keep(object target)
    {
        if (target is SceneObject)
            kept = target;
        else
            used = new WeakReference<object>(target);
    }

    public void Forget()
    {
        kept = null;
        used = null;
        ahead = null;
    }

    /// <summary>Called on another thread.</summary>
    public void ReadAhead(byte[] bytes) => Volatile.Write(ref ahead, bytes);

    public byte[]? TakeBytes() => Interlocked.Exchange(ref ahead, null);
}
