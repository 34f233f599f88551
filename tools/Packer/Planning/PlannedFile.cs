namespace Kelmo.Packer;

/// <summary>A file to make.</summary>
/// <param name="Path">In the package and on the resource server.</param>
/// <param name="Sources">The files that belong to it: it is old when one comes or goes.</param>
internal sealed record PlannedFile(string Path, string[] Sources, Func<SourceReader, PlannedFile.Result> Make)
{
    /// <summary>Masked as a text.</summary>
    public bool IsText { get; init; }

    /// <summary>False for what clients read from the package only.</summary>
    public bool IsServed { get; init; } = true;

    /// <param name="Dependencies">The bundles that must be open before this one.</param>
    public readonly record struct Result(byte[] Bytes, string[] Dependencies)
    {
        public static implicit operator Result(byte[] bytes) => new(bytes, []);
    }
}
