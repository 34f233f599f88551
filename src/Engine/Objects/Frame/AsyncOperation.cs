namespace Kelmo.Engine;

/// <summary>Work that ends in a later frame. Routines wait for one by yielding it.</summary>
public class AsyncOperation
{
    public bool IsDone { get; private set; }

    /// <summary>0 to 1.</summary>
    public virtual float Progress => IsDone ? 1 : 0;

    protected internal void Finish() => IsDone = true;
}
