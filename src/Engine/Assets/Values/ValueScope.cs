namespace Kelmo.Engine;

/// <summary>What indices inside stored values stand for.</summary>
internal sealed class ValueScope
{
    public string[] Names { get; init; } = [];

    public SceneObject[] Objects { get; init; } = [];

    public Component[] Components { get; init; } = [];

    /// <summary>Gets what a record names and nobody takes: the name, and those that there are.</summary>
    public Action<string, string>? Unknown { get; init; }

    /// <summary>The asset behind a reference; null when its bundle is not open or does not hold it.</summary>
    public Func<int, Type, object?> Asset { get; init; } = static (_, _) => null;
}
