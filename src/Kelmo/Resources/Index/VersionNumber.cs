namespace Kelmo;

/// <summary>Three hashes of a path, which stand for it. Letter case counts.</summary>
public readonly record struct VersionNumber(uint First, uint Second, uint Third)
{
    public VersionNumber(string path)
        : this(BlockScrambler.HashString(0, path), BlockScrambler.HashString(1, path), BlockScrambler.HashString(2, path))
    {
    }
}
