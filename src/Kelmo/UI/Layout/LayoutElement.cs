using Kelmo.Engine;

namespace UILib;

/// <summary>The library's layout element.</summary>
public class LayoutElement : Kelmo.Engine.LayoutElement;
