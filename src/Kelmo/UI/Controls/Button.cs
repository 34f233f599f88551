using Kelmo.Engine;

namespace UILib;

/// <summary>The library's button.</summary>
public class Button : Kelmo.Engine.Button;
