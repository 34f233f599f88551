using Kelmo.Engine;

namespace UILib;

/// <summary>The library's selectable.</summary>
public class Selectable : Kelmo.Engine.Selectable;
