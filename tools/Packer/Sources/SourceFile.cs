namespace Kelmo.Packer;

/// <summary>What a file held when it bore this stamp.</summary>
internal sealed record SourceFile(string Stamp, string Md5);
