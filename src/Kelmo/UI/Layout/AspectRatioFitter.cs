using Kelmo.Engine;

namespace UILib;

/// <summary>The library's aspect ratio fitter.</summary>
public class AspectRatioFitter : Kelmo.Engine.AspectRatioFitter;
