namespace Kelmo.Engine;

/// <summary>Base of everything the engine owns: scene objects, components and assets. A destroyed object equals null.</summary>
public abstract partial class EngineObject
{
    static int lastId;

    readonly int id = Interlocked.Increment(ref lastId);
    LifeState life;

    protected EngineObject() => Runtime.Current.Objects.Add(this);

    enum LifeState : byte
    {
        Alive,
        Ending,
        Ended,
    }

    public virtual string Name { get; set; } = "";

    /// <summary>What the object holds beside itself, in main and graphics memory: pixels, vertices, samples.</summary>
    internal virtual long HeldBytes => 0;

    /// <summary>Still true while the object's last callbacks run.</summary>
    internal bool IsAlive => life != LifeState.Ended;

    internal bool IsEnding => life != LifeState.Alive;

    /// <summary>Somebody whom nobody can ask may hold it for good, as scripts do: it ends with its user and serves no other.</summary>
    internal bool IsHandedOut { get; set; }

    /// <summary>Everybody uses it, so it stays whoever destroys it.</summary>
    internal bool IsForAll { get; set; }

    /// <summary>Null for what was made, not loaded. Copies of templates have that of the template.</summary>
    internal IAssetOrigin? AssetOrigin { get; set; }

    public static bool operator ==(EngineObject? left, EngineObject? right)
    {
        if (ReferenceEquals(left, right))
            return true;
        if (left is null)
            return !right!.IsAlive;
        return right is null && !left.IsAlive;
    }

    public static bool operator !=(EngineObject? left, EngineObject? right) => !(left == right);

    public int InstanceId() => id;

    public sealed override bool Equals(object? other) => other is null ? !IsAlive : ReferenceEquals(this, other);

    public sealed override int GetHashCode() => id;

    public override string ToString() => IsAlive ? $"{Name} ({GetType().Name})" : "null";

    /// <summary>Ends the object at once. Later calls do nothing, also those from its own last callbacks.</summary>
    internal void End()
    {
        if (IsEnding)
            return;
        life = LifeState.Ending;
        OnEnd();
        life = LifeState.Ended;
        Runtime.Current.Objects.Remove(this);
    }

    /// <summary>Runs once, while the object still counts as alive.</summary>
    private protected virtual void OnEnd()
    {
    }
}
