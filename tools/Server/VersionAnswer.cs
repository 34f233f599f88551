using System.Globalization;
using System.Text;
using Kelmo.Lua;

namespace Kelmo.Server;

/// <summary>
/// What a client is told that asks for the newest version. One that has it already gets an empty list of files, one of an
/// earlier release the archives of what has changed since, if there are some, any other the whole manifest up to its
/// resource level; it compares for itself what it needs.
/// </summary>
public sealed class VersionAnswer(string folder)
{
    public const string ManifestPath = "/res/manifest_res.zip";

    readonly ReleaseFiles files = new(Path.Combine(folder, "server"));
    (byte[]? List, string? Text, byte[] Answer) last = (null, null, []);

    /// <summary>0 is a normal answer.</summary>
    public int Code { get; set; }

    /// <summary>The fields of the Lua table: integers and texts.</summary>
    public Dictionary<string, object> Settings { get; } = new()
    {
        ["AppUpdateKind"] = 0,
        ["ReviewMethod"] = 0,
        ["SkipUpdate"] = 0,
        ["LogUploadEnabled"] = 0,
        ["VersionedUrls"] = 0,
    };

    /// <summary>Of the list of all files: another one when a release is mended under its number. Empty without a list.</summary>
    internal string ManifestMd5 => files.Manifest?.Md5 ?? "";

    /// <summary>The request names the client's version as "app" and its resource level as "level".</summary>
    public byte[] Write(SeenRequest request)
    {
        lock (files)
        {
            // In the order in which the packer changes them: never an old list under a new number.
            var version = ReadRelease();
            var level = int.TryParse(request.Query["level"], out var asked) ? asked : int.MaxValue;
            var (kind, list) = ListFor(request.Query["app"], level, version);
            var archive = files.Manifest;
            var manifest = archive == null
                ? ""
                : $"""
                    ,"manifestMd5":"{archive.Value.Md5}","manifestSize":{archive.Value.Size}
                    """;
            var settings = new Dictionary<string, object?>(Settings!);
            settings.TryAdd("ServerResVersion", version);
            settings.TryAdd("ManifestMd5", archive?.Md5 ?? "");
            return Join(
                $$"""
                [version-json>>{"code":{{Code}},"listKind":{{(int)kind}},"updateList":
                """,
                list,
                $$"""
                {{manifest}}}<<version-json]
                [version-lua>>ServerAnswer = {{LuaText.Of(settings)}}<<version-lua]
                """);
        }
    }

    /// <summary>Those who play with everything on their disk need more than the archives hold.</summary>
    (FileListKind Kind, byte[] List) ListFor(string? release, int level, int version)
    {
        if (release == version.ToString(CultureInfo.InvariantCulture))
            return (FileListKind.NormalFile, ReleaseFiles.Write(FileListKind.NormalFile, []));
        if (int.TryParse(release, out var number) && level < (int)ResourceLevel.RLT_PART
            && files.ListArchives(number, version) is { } archives)
            return (FileListKind.ZipFile, archives);
        return (FileListKind.NormalFile, files.List(level));
    }

    /// <summary>All who get the same answer share its bytes: lists are long.</summary>
    byte[] Join(string before, byte[] list, string after)
    {
        if (last.List != list || last.Text != before + after)
            last = (list, before + after, [.. Encoding.UTF8.GetBytes(before), .. list, .. Encoding.UTF8.GetBytes(after)]);
        return last.Answer;
    }

    /// <summary>The number before "_" that the package was made with.</summary>
    internal int ReadRelease()
    {
        var file = Path.Combine(folder, "package/res/app_version.txt");
        return File.Exists(file) && int.TryParse(File.ReadAllText(file).Split('_')[0], out var version) ? version : 0;
    }
}
