using Kelmo.Engine;

namespace UILib;

/// <summary>The library's toggle group.</summary>
public class ToggleGroup : Kelmo.Engine.ToggleGroup;
