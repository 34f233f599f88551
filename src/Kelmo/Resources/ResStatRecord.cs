namespace Kelmo;

/// <summary>A file whose local copy differs from the server's.</summary>
internal sealed record ResStatRecord(string Path, int Size, int Version, string NewMd5, string OldMd5)
{
    public string Kind => OldMd5.Length == 0 ? "new" : "changed";

    public override string ToString() => $"{Path} {Size} bytes, version {Version}, {Kind}, MD5 {NewMd5}, was {OldMd5}";
}
