using System.Globalization;
using System.IO.Compression;
using System.Text.Json.Nodes;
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

    /// <summary>The request names the client's version as "app" and its resource level as "level".</summary>
    public string Write(SeenRequest request)
    {
        var version = ReadVersion();
        var archive = new FileInfo(Path.Combine(folder, "server") + ManifestPath);
        var isCurrent = request.Query["app"] == version.ToString(CultureInfo.InvariantCulture);
        var level = int.TryParse(request.Query["level"], out var asked) ? asked : int.MaxValue;
        var updates = isCurrent ? [] : ReadUpdates(request.Query["app"], level, version);
        var kind = updates.Count > 0 ? FileListKind.ZipFile : FileListKind.NormalFile;
        if (!isCurrent && updates.Count == 0 && archive.Exists)
            updates = ReadManifest(archive);
        var answer = new JsonObject
        {
            ["code"] = Code,
            ["listKind"] = (int)kind,
            ["updateList"] = ListFiles(updates, level, kind),
        };
        if (archive.Exists)
        {
            answer["manifestMd5"] = Digests.OfFile(archive.FullName);
            answer["manifestSize"] = archive.Length;
        }

        var settings = new Dictionary<string, object?>(Settings!);
        settings.TryAdd("ServerResVersion", version);
        return $"""
            [version-json>>{answer.ToJsonString()}<<version-json]
            [version-lua>>ServerAnswer = {LuaText.Of(settings)}<<version-lua]
            """;
    }

    static JsonObject ReadManifest(FileInfo archive)
    {
        using var zip = ZipFile.OpenRead(archive.FullName);
        using var manifest = zip.Entries[0].Open();
        return JsonNode.Parse(manifest)!.AsObject();
    }

    /// <summary>Those who play with everything on their disk need more than the archives hold.</summary>
    JsonObject ReadUpdates(string? release, int level, int version)
    {
        var updates = new JsonObject();
        if (!int.TryParse(release, out var number) || level >= (int)ResourceLevel.RLT_PART)
            return updates;
        var files = new DirectoryInfo(Path.Combine(folder, "server", PackageLayout.UpdateFolder(number)));
        foreach (var file in files.Exists ? files.GetFiles() : [])
            updates.Add($"/{PackageLayout.UpdateFolder(number)}/{file.Name}", new JsonObject
            {
                ["priority"] = (int)ResourceLevel.RLT_BASE,
                ["md5"] = Digests.OfFile(file.FullName),
                ["version"] = version,
                ["size"] = file.Length,
            });
        return updates;
    }

    static JsonObject ListFiles(JsonObject manifest, int level, FileListKind kind)
    {
        var files = new JsonObject();
        var size = 0L;
        foreach (var (path, file) in manifest)
        {
            if ((int)file!["priority"]! > level)
                continue;
            files.Add(path, file.DeepClone());
            size += (long)file["size"]!;
        }

        return new JsonObject { ["list"] = files, ["size"] = size, ["file_type"] = (int)kind };
    }

    // The release is the number before "_" that the package was made with.
    int ReadVersion()
    {
        var file = Path.Combine(folder, "package/res/app_version.txt");
        return File.Exists(file) && int.TryParse(File.ReadAllText(file).Split('_')[0], out var version) ? version : 0;
    }
}
