namespace Kelmo;

/// <summary>An asset of the model cache: what it is and the bundle that it came from.</summary>
public readonly record struct ResKey(ModelResourceType resType, string resName);
