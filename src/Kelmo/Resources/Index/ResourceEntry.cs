namespace Kelmo;

/// <summary>The version and MD5 of one local copy.</summary>
public readonly record struct ResourceEntry(int Version, string Md5);
