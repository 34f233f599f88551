namespace Kelmo.Packer;

/// <summary>One finished file.</summary>
/// <param name="Inputs">What was seen of the sources.</param>
internal sealed record PackedFile(
    Dictionary<string, string> Inputs, string[] Sources, string Md5, long Size, string[] Dependencies)
{
    /// <summary>Of two files with one path the newer one has the higher.</summary>
    public int Version { get; init; }

    /// <summary>Only the server has it.</summary>
    public bool IsDownload { get; init; }

    public string[] Warnings { get; init; } = [];

    /// <summary>False for what clients read from the package only.</summary>
    public bool IsServed { get; init; } = true;

    /// <summary>Whether it would be made of the same things now.</summary>
    public bool IsCurrent(SourceFolder folder, string[] sources) =>
        Sources.SequenceEqual(sources) && Inputs.All(input => SourceReader.IsStill(folder, input.Key, input.Value));

    /// <summary>Its version goes on counting, but it must be made again.</summary>
    public PackedFile Outdated() => this with { Inputs = new() { [""] = "old" } };
}
