using Kelmo.Engine;

namespace UILib;

/// <summary>The library's scroll bar.</summary>
public class Scrollbar : Kelmo.Engine.Scrollbar;
