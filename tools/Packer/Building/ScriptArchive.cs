using System.Text;

namespace Kelmo.Packer;

/// <summary>
/// A zip archive with one script pack: header (magic, version, file count, directory length), directory (name, offset,
/// length), data. A script lies in the archive that its first folder names, else in the first archive.
/// </summary>
internal static class ScriptArchive
{
    const uint Magic = 0x53464441;
    const int Version = 1;
    const string Folder = "scripts/";

    public static bool IsScript(string path) => path.StartsWith(Folder, StringComparison.Ordinal);

    public static string ArchiveOf(string path)
    {
        var first = path[Folder.Length..].Split('/')[0];
        return PackageLayout.ScriptArchives.Contains(first)
            && path.Count('/') > 1 ? first : PackageLayout.ScriptArchives[0];
    }

    public static byte[] Build(string name, IReadOnlyList<string> paths, SourceReader sources)
    {
        using var data = new MemoryStream();
        using var output = new MemoryStream();
        using var directory = new BinaryWriter(output, Encoding.ASCII);
        using var check = new ScriptCheck(sources);
        foreach (var path in paths)
        {
            var inPack = path[Folder.Length..];
            if (!Ascii.IsValid(inPack))
                throw new SourceException(path, 0, "names of scripts may only hold ASCII letters");
            var bytes = check.Read(path);
            directory.Write(inPack.Length);
            directory.Write(Encoding.ASCII.GetBytes(inPack));
            directory.Write((int)data.Length);
            directory.Write(bytes.Length);
            data.Write(bytes);
        }

        directory.Flush();
        using var pack = new MemoryStream();
        using var writer = new BinaryWriter(pack);
        writer.Write(Magic);
        writer.Write(Version);
        writer.Write(paths.Count);
        writer.Write((int)output.Length);
        writer.Write(output.ToArray());
        writer.Write(data.ToArray());
        writer.Flush();
        return Archive.Of(name + ".pack", pack.ToArray());
    }
}
