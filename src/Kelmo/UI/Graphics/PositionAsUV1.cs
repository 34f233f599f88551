using Kelmo.Engine;

namespace UILib;

/// <summary>The library's form of the effect that hands positions to the shader.</summary>
public class PositionAsUV1 : PositionAsUv1;
