/*
 * Adds to the files that were made the ones that describe them: effect lists, a manifest bundle
 * with the dependencies of bundles, a manifest each for package and server, and two version files.
 * What goes through Add gets a version number and joins Files, so it must come before the JSON
 * manifests, which are built by going through Files. The manifests and version files bypass Add
 * and so are listed nowhere. Write can run only once on an instance, because a second Add of the
 * same path throws.
 */
using System.Text;
using System.Text.Json;
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>The files that say what a release consists of, and by which ones its bundles must be accompanied.</summary>
internal sealed class ReleaseLists(
    GameFile game, IReadOnlyDictionary<string, PackedFile> made, VersionNumbers versions, OutputFolder output)
{
    /// <summary>All files of the release.</summary>
    public SortedDictionary<string, PackedFile> Files { get; } = new(new Dictionary<string, PackedFile>(made), StringComparer.Ordinal);

    /// <summary>Those that every player has from the start on, and that the server has too.</summary>
    public IEnumerable<KeyValuePair<string, PackedFile>> Installed =>
        Files.Where(file => file.Value.IsServed && game.IsInPackage(file.Key));

    /// <summary>Whether each release has a file of its own there.</summary>
    public static bool Makes(string path) => path is PackageLayout.EffectDependencies or PackageLayout.EffectExtras
        or PackageLayout.PackageManifest or PackageLayout.ServerManifest or PackageLayout.AppVersion or PackageLayout.ResVersion;

    public void Write(PackOptions options)
    {
        // Taken from made and not from Files, so the manifest bundle never lists itself. NameOf
        // cuts the resource root and the bundle extension off the path and gives null for what is
        // no bundle.
        var bundles = made.Where(static file => BundlePlan.NameOf(file.Key) != null)
            .ToDictionary(static file => BundlePlan.NameOf(file.Key)!, static file => file.Value.Dependencies);
        Add(PackageLayout.EffectDependencies, EffectLists.Dependencies(bundles), isText: true);
        Add(PackageLayout.EffectExtras, EffectLists.Extras(bundles), isText: true);
        Add(PackageLayout.Bundle("manifest"), Manifest(bundles));

        output.ToPackage(PackageLayout.PackageManifest, isText: true, bytes: Json(Installed.ToDictionary(
            static file => "/" + file.Key, static file => new { version = file.Value.Version, md5 = file.Value.Md5 })));

        // Also has the downloads, which the package manifest leaves out; priority tells the two
        // apart. Files that are not served are in neither. The bytes are made once, so package and
        // server archive hold the same list.
        var manifest = Json(Files.Where(static file => file.Value.IsServed).ToDictionary(static file => "/" + file.Key, file => new
        {
            priority = (int)(game.IsInPackage(file.Key) ? ResourceLevel.RLT_BASE : ResourceLevel.RLT_PART),
            md5 = file.Value.Md5,
            version = file.Value.Version,
            size = file.Value.Size,
        }));
        output.ToPackage(PackageLayout.ServerManifest, manifest, isText: true);
        output.ToServer(PackageLayout.ServerManifestArchive, Archive.Of(Path.GetFileName(PackageLayout.ServerManifest), manifest));

        // An AppVersion of 12 is written as 12_0.
        output.ToPackage(PackageLayout.AppVersion, Encoding.UTF8.GetBytes($"{game.AppVersion}_0"));
        output.ToPackage(PackageLayout.ResVersion, Encoding.UTF8.GetBytes($"{game.ResVersion}_0"));
        if (!options.IsPlain)
            output.ToPackage(PackageLayout.DecodingConfig, DecodingConfig(options));
    }

    static byte[] Manifest(IReadOnlyDictionary<string, string[]> bundles)
    {
        var writer = new BundleWriter("manifest");
        writer.Add("manifest", AssetKind.Manifest, AssetIds.Of("manifest"), ManifestReader.Write(bundles));
        return writer.ToArray();
    }

    static byte[] Json<T>(T value) => JsonSerializer.SerializeToUtf8Bytes(value);

    void Add(string path, byte[] bytes, bool isText = false)
    {
        // Inputs and sources stay empty because a list is written in every release and not checked
        // for being current. Its version still goes up only when its MD5 differs from the last
        // state's, or when it is no longer a download.
        Files.Add(path, versions.Number(path, new PackedFile([], [], Digests.OfBytes(bytes), bytes.Length, [])));
        output.ToServer(path, bytes);
        output.ToPackage(path, bytes, isText);
    }

    byte[] DecodingConfig(PackOptions options)
    {
        var members = new Dictionary<string, string>
        {
            [PackageLayout.DecodingOffset] = options.Offset.ToString(),
            [PackageLayout.DecodingTextKey] = options.TextKey.ToString(),
            [PackageLayout.DecodingBundleKey] = options.BundleKey.ToString(),
        };
        // Only files that are stored under another name get an entry. The leading slash matches
        // the keys of the manifests.
        foreach (var path in Files.Keys)
            if (OutputFolder.StoredName(path, options) is var stored && stored != path)
                members["/" + path] = "/" + stored;
        var bytes = Json(members);
        // Masked with a fixed key, as the keys from the options are inside this very file and a
        // reader has to open it to learn them.
        BlockScrambler.MaskInPlace(bytes, FixedKeys.PackageText);
        return bytes;
    }
}
