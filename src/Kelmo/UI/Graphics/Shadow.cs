using Kelmo.Engine;

namespace UILib;

/// <summary>The library's shadow.</summary>
public class Shadow : Kelmo.Engine.Shadow;
