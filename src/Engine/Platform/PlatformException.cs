namespace Kelmo.Engine;

/// <summary>The machine lacks something that the program cannot do without; the message tells the user what to do.</summary>
public sealed class PlatformException(string advice, string? cause) : Exception($"{advice} ({cause})");
