using Kelmo.Engine;

namespace UILib;

/// <summary>The library's rectangle mask.</summary>
public class RectMask2D : Kelmo.Engine.RectMask2D;
