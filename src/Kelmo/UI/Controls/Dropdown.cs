using Kelmo.Engine;

namespace UILib;

/// <summary>The library's dropdown.</summary>
public class Dropdown : Kelmo.Engine.Dropdown;
