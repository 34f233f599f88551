using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Turns a game's folder into the installed package and into the files of its resource server.</summary>
internal sealed class GamePacker
{
    static readonly DateTime FirstDay = new(2020, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// Seconds: clients take the higher version for the newer file, also when the last state is lost or another machine
    /// has packed before. Above all that the state knows, whatever the clock says: update archives go by it.
    /// </summary>
    readonly int newVersion;

    readonly SourceFolder folder;
    readonly GameFile game;
    readonly PackOptions options;
    readonly OutputFolder output;
    readonly string statePath;
    readonly PackState state;
    readonly SortedDictionary<string, PackedFile> files = new(StringComparer.Ordinal);
    int made;

    public GamePacker(SourceFolder folder, string outputRoot, PackOptions options, TimeProvider? clock = null)
    {
        this.folder = folder;
        this.options = options;
        game = GameFile.Read(new SourceReader(folder));
        output = new OutputFolder(outputRoot, options);
        Directory.CreateDirectory(outputRoot);
        statePath = Path.Combine(outputRoot, "state.json");
        state = PackState.Load(statePath,
            string.Join(' ', [ModuleId<GamePacker>(), ModuleId<Bundle>(), options.ToString(), .. game.Downloads]));
        var seconds = (int)((clock ?? TimeProvider.System).GetUtcNow().UtcDateTime - FirstDay).TotalSeconds;
        newVersion = state.Files.Values.Select(static file => file.Version).Concat(state.Releases.Values)
            .Select(static version => version + 1).Append(seconds).Max();
    }

    /// <summary>How many files were made anew, and how many there are.</summary>
    public (int Made, int All) Pack()
    {
        ScriptCheck.Run(folder);
        var jobs = Plan();
        var faults = new List<Exception>();
        Parallel.ForEach(jobs, job =>
        {
            try
            {
                Run(job);
            }
            catch (Exception exception) when (exception is not OutOfMemoryException)
            {
                // Libraries report odd files by whatever their code runs into.
                lock (faults)
                    faults.Add(exception as SourceException ?? new SourceException(string.Join(", ", job.Sources), 0,
                        $"{job.Path} cannot be made: {exception.Message}"));
            }
        });
        if (faults.Count > 0)
            throw new AggregateException(faults.OrderBy(static fault => fault.Message, StringComparer.Ordinal));

        var bundles =
            files.Where(static file => file.Key.EndsWith(PackageLayout.BundleExtension, StringComparison.Ordinal))
            .ToDictionary(static file => BundleName(file.Key), static file => file.Value.Dependencies);
        if (Array.Find(game.Downloads, name => !bundles.ContainsKey(name)) is { } missing)
            throw new SourceException(GameFile.FileName, 0, $"there is no bundle {missing} to download");
        AddMade(PackageLayout.EffectDependencies, EffectLists.Dependencies(bundles), isText: true);
        AddMade(PackageLayout.EffectExtras, EffectLists.Extras(bundles), isText: true);
        AddMade(PackageLayout.Bundle("manifest"), Manifest(bundles));
        WriteManifests();
        WriteRest();
        var releases = Releases();
        UpdateArchives.Write(output, game.AppVersion, releases, files.Where(file => IsInPackage(file.Key)));
        output.RemoveRest(state.Written ?? []);
        new PackState(state.Key, new(files), output.Written) { Warnings = Warnings.Files, Releases = releases }
            .Save(statePath);
        return (made, files.Count);
    }

    /// <summary>With the present one, unless it was packed before: who has installed that may lack what came later.</summary>
    Dictionary<int, int> Releases()
    {
        var releases = new Dictionary<int, int>(state.Releases);
        releases.TryAdd(game.AppVersion, files.Values.Max(static file => file.Version));
        return releases;
    }

    static string ModuleId<T>() => typeof(T).Module.ModuleVersionId.ToString();

    static string BundleName(string path) =>
        path[(PackageLayout.ResourceRoot.Length + 1)..^PackageLayout.BundleExtension.Length];

    /// <summary>Every file to make, with the sources that belong to it.</summary>
    List<Job> Plan()
    {
        var jobs = new List<Job>();
        var maps = folder.Paths.Where(BundlePlan.IsScene).Select(TerrainMap.Of);
        foreach (var bundle in folder.Paths.Union(maps).GroupBy(BundlePlan.BundleOf))
            if (bundle.Key != null)
                PlanBundle(jobs, bundle.Key, [.. bundle]);

        var scripts = folder.Paths.Where(ScriptArchive.IsScript).ToLookup(ScriptArchive.ArchiveOf);
        foreach (var archive in PackageLayout.ScriptArchives)
        {
            string[] paths = [.. scripts[archive]];
            jobs.Add(new Job(PackageLayout.ScriptArchive(archive), paths,
                sources => (ScriptArchive.Build(archive, paths, sources), [])));
        }

        jobs.Add(new Job(PackageLayout.LoadingText, ["loading_text.lua"],
            static sources => (sources.Bytes("loading_text.lua"), []), IsText: true));
        foreach (var path in folder.Paths.Where(IsPicture))
            jobs.Add(new Job($"{PackageLayout.ResourceRoot}/{path}", [path], sources => (sources.Bytes(path), [])));
        return jobs;
    }

    void PlanBundle(List<Job> jobs, string name, string[] paths)
    {
        // A new shader may be the one that a material has been waiting for.
        string[] known = Array.Exists(paths, MaterialFile.IsMaterial)
            ? [.. paths, .. folder.Paths.Where(static path => path.EndsWith(".shader", StringComparison.Ordinal))]
            : paths;
        jobs.Add(new Job(PackageLayout.Bundle(name), known, sources =>
        {
            var builder = new BundleBuilder(name, sources);
            return (builder.Build(paths), [.. builder.Dependencies]);
        }));
        var clips = name + BundlePlan.ModelClips;
        foreach (var model in paths.Where(path => ModelFile.HasClips(new SourceReader(folder), path)))
            jobs.Add(new Job(PackageLayout.Bundle(clips), [model],
                sources => (new BundleBuilder(clips, sources).BuildClips(model), [])));
    }

    void Run(Job job)
    {
        var isInPackage = IsInPackage(job.Path);
        var last = state.Files.GetValueOrDefault(job.Path);
        if (last != null && last.Sources.SequenceEqual(job.Sources)
            && output.Exists(job.Path, isInPackage, isOnServer: true)
            && last.Inputs.All(input => SourceReader.Stamp(folder.Find(input.Key)) == input.Value))
        {
            output.Keep(job.Path, isInPackage, isOnServer: true);
            Warnings.Repeat(state.Warnings, last.Inputs);
            Add(job.Path, last);
            return;
        }

        var sources = new SourceReader(folder);
        var (bytes, dependencies) = job.Build(sources);
        Interlocked.Increment(ref made);
        Add(job.Path, Describe(job.Path, bytes, new(sources.Read), job.Sources, dependencies));
        output.ToServer(job.Path, bytes);
        if (isInPackage)
            output.ToPackage(job.Path, bytes, job.IsText);
    }

    void Add(string path, PackedFile file)
    {
        lock (files)
            files.Add(path, file);
    }

    void AddMade(string path, byte[] bytes, bool isText = false)
    {
        Add(path, Describe(path, bytes, [], [], []));
        output.ToServer(path, bytes);
        output.ToPackage(path, bytes, isText);
    }

    /// <summary>
    /// A file whose contents differ from the last run's gets a higher version, and so does one that is no longer a download:
    /// players of earlier releases lack it.
    /// </summary>
    PackedFile Describe(string path, byte[] bytes, Dictionary<string, string> inputs, string[] sources,
        string[] dependencies)
    {
        var md5 = Convert.ToHexStringLower(MD5.HashData(bytes));
        var isDownload = !IsInPackage(path);
        var version = state.Files.GetValueOrDefault(path) is { } last && last.Md5 == md5 && (isDownload || !last.IsDownload)
            ? last.Version
            : newVersion;
        return new PackedFile(inputs, sources, md5, bytes.Length, version, dependencies) { IsDownload = isDownload };
    }

    static byte[] Manifest(IReadOnlyDictionary<string, string[]> bundles)
    {
        var writer = new BundleWriter("manifest");
        writer.Add("manifest", AssetKind.Manifest, AssetIds.Of("manifest"), ManifestReader.Write(bundles));
        return writer.ToArray();
    }

    bool IsInPackage(string path) =>
        !path.EndsWith(PackageLayout.BundleExtension, StringComparison.Ordinal) || !game.IsDownload(BundleName(path));

    void WriteManifests()
    {
        var installed = files.Where(file => IsInPackage(file.Key)).ToDictionary(
            static file => "/" + file.Key, static file => new { version = file.Value.Version, md5 = file.Value.Md5 });
        output.ToPackage(PackageLayout.PackageManifest, Json(installed), isText: true);

        var manifest = Json(files.ToDictionary(static file => "/" + file.Key, file => new
        {
            priority = (int)(IsInPackage(file.Key) ? ResourceLevel.RLT_BASE : ResourceLevel.RLT_PART),
            md5 = file.Value.Md5,
            version = file.Value.Version,
            size = file.Value.Size,
        }));
        output.ToPackage(PackageLayout.ServerManifest, manifest, isText: true);
        output.ToServer(PackageLayout.ServerManifestArchive, Archive.Of(Path.GetFileName(PackageLayout.ServerManifest), manifest));
    }

    /// <summary>What the client reads from the package only.</summary>
    void WriteRest()
    {
        output.ToPackage(PackageLayout.AppVersion, Encoding.UTF8.GetBytes($"{game.AppVersion}_0"));
        output.ToPackage(PackageLayout.ResVersion, Encoding.UTF8.GetBytes($"{game.ResVersion}_0"));
        foreach (var path in folder.Paths.Where(IsCopied))
            Copy(path, path == PackageLayout.LaunchSettings ? path : $"{PackageLayout.ResourceRoot}/{path}");
        if (!folder.Has("switches_debug.lua"))
            Copy("switches.lua", PackageLayout.DebugSwitches);

        if (!options.IsPlain)
            output.ToPackage(PackageLayout.DecodingConfig, DecodingConfig());
    }

    void Copy(string path, string target) => output.ToPackage(target, File.ReadAllBytes(folder.Find(path)!.FullName),
        isText: path.EndsWith(".lua", StringComparison.Ordinal));

    /// <summary>A picture that the client looks for by name: the server may have a newer one.</summary>
    static bool IsPicture(string path) => path.StartsWith("image/", StringComparison.Ordinal);

    static bool IsCopied(string path) => BundlePlan.BundleOf(path) == null && !ScriptArchive.IsScript(path) && !IsPicture(path)
        && path is not ("game.json" or "loading_text.lua") && !path.EndsWith(".md", StringComparison.Ordinal);

    byte[] DecodingConfig()
    {
        var members = new Dictionary<string, string>
        {
            [PackageLayout.DecodingOffset] = options.Offset.ToString(),
            [PackageLayout.DecodingTextKey] = options.TextKey.ToString(),
            [PackageLayout.DecodingBundleKey] = options.BundleKey.ToString(),
        };
        foreach (var path in files.Keys)
            if (OutputFolder.StoredName(path, options) is var stored && stored != path)
                members["/" + path] = "/" + stored;
        var bytes = Json(members);
        BlockScrambler.MaskInPlace(bytes, FixedKeys.PackageText);
        return bytes;
    }

    static byte[] Json<T>(T value) => JsonSerializer.SerializeToUtf8Bytes(value);

    sealed record Job(string Path, string[] Sources, Func<SourceReader, (byte[] Bytes, string[] Dependencies)> Build,
        bool IsText = false);
}
