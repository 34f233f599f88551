namespace Kelmo.Engine;

/// <summary>How a rig maps to a human body. None is made here; animators keep the one that they are given.</summary>
public class Avatar : EngineObject;
