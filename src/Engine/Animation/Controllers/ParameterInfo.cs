namespace Kelmo.Engine;

public enum ParameterKind
{
    Float,
    Int,
    Bool,

    /// <summary>On until a transition takes it.</summary>
    Trigger,
}

/// <summary>A value by which scripts steer a controller's states.</summary>
public sealed class ParameterInfo(string name, ParameterKind kind, float start = 0)
{
    public string Name => name;

    public int Hash { get; } = Animator.HashOf(name);

    public ParameterKind Kind => kind;

    /// <summary>1 stands for true.</summary>
    public float Start => start;
}
