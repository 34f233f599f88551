namespace Kelmo.Engine;

/// <summary>One line of a bundle's directory. Data that is stored shorter than it is has been deflated.</summary>
internal sealed record AssetEntry(
    string Name, AssetKind Kind, ulong Id, long Offset, int StoredSize, int FullSize, AssetReference[] References);
