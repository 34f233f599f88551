using Kelmo.Engine;

namespace UILib;

/// <summary>The library's text: mesh effects, underlines and rich text look for this class.</summary>
public class Text : TextLabel;
