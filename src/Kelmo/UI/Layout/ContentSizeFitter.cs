using Kelmo.Engine;

namespace UILib;

/// <summary>The library's content size fitter.</summary>
public class ContentSizeFitter : Kelmo.Engine.ContentSizeFitter;
