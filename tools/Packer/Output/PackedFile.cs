namespace Kelmo.Packer;

/// <summary>One finished file, as the last run left it.</summary>
internal sealed record PackedFile(
    Dictionary<string, string> Inputs, string[] Sources, string Md5, long Size, int Version, string[] Dependencies)
{
    /// <summary>Only the server had it.</summary>
    public bool IsDownload { get; init; }
}
