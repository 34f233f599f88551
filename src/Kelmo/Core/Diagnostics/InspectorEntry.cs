namespace Kelmo;

/// <summary>A member or an element: what it holds, and the row that shows it.</summary>
public sealed record InspectorEntry(object? Value, InspectorField Row);
