namespace Kelmo;

/// <summary>Three hashes of a path, which stand for it. Letter case counts.</summary>
public readonly record struct VersionNumber(uint First, uint Second, uint Third)
{
    public VersionNumber(string path) : this(Hash(0, path), Hash(1, path), Hash(2, path))
    {
    }

    static uint Hash(uint type, string path) => BlockScrambler.HashString(type, path);
}
