namespace Kelmo.Engine;

/// <summary>Drawing that was prepared for a moment of a camera's work. Cameras keep it and draw without it.</summary>
public sealed class CommandBuffer
{
    public string Name { get; set; } = "";

    public override string ToString() => Name;
}
