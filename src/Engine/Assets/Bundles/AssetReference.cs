namespace Kelmo.Engine;

/// <summary>Names an asset in any bundle. An empty bundle name means the one that holds the reference.</summary>
public readonly record struct AssetReference(string Bundle, ulong Id);
