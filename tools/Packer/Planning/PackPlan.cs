/*
 * Sorts the paths of the game's folder into planned files, each with its output path, the sources
 * it is made of and a function that makes it later. Files needs only the paths, while Clips also
 * needs the results of the first run, because a model's bundle shows by its dependencies whether
 * there are clips. Bundles, script archives, pictures and switches each pick their own paths, and
 * IsCopied takes the rest. A new kind of file must therefore be excluded there as well, or it is
 * planned twice.
 */
namespace Kelmo.Packer;

/// <summary>Which files a game's folder becomes.</summary>
internal sealed class PackPlan(SourceFolder folder)
{
    const string LoadingText = "loading_text.lua", MainScript = "scripts/main.lua";
    const string AllSwitches = "all_switches.lua", GameSwitches = "switches.lua", DebugSwitches = "switches_debug.lua";

    /// <summary>The engine reads it by itself, whatever the package does to other files.</summary>
    const string ScriptResources = Engine.Resources.Folder + "/";

    public IEnumerable<string> Warnings
    {
        // Worked out anew each time it is enumerated, including the Lua files that NameCheck runs.
        // PackRun does so at the end, so a run that stops at mistakes never gets here.
        get
        {
            if (!folder.Has(MainScript))
                yield return $"{MainScript}: a game begins with this script, and it is not there";
            foreach (var path in folder.Odd)
                yield return $"{path}: this is no file, and is left out";
            foreach (var path in folder.Paths.Where(IsMadeAnyway))
                yield return $"{path}: the packer makes this file itself, and leaves out the game's";
            foreach (var warning in new NameCheck(folder).Warnings)
                yield return warning;
        }
    }

    /// <summary>All files but for the clips of models.</summary>
    public IEnumerable<PlannedFile> Files =>
    [
        .. Bundles(), .. Scripts(), .. folder.Paths.Where(IsPicture).Select(Served), .. folder.Paths.Where(IsCopied).Select(Copy),
        Switches(PackageLayout.Switches, AllSwitches, GameSwitches),
        Switches(PackageLayout.DebugSwitches, AllSwitches, GameSwitches, DebugSwitches),
    ];

    /// <summary>Clips have a bundle of their own; that of a model which has some depends on it.</summary>
    public IEnumerable<PlannedFile> Clips(IReadOnlyDictionary<string, PackedFile> files) =>
        from path in folder.Paths
        where path.StartsWith("model/", StringComparison.Ordinal) && GltfModel.IsModel(path)
        let model = BundlePlan.BundleOf(path)!
        let clips = model + BundlePlan.ModelClips
        where files.TryGetValue(PackageLayout.Bundle(model), out var file) && file.Dependencies.Contains(clips)
        select new PlannedFile(PackageLayout.Bundle(clips), [path], sources => new BundleBuilder(clips, sources).BuildClips(path));

    IEnumerable<PlannedFile> Bundles()
    {
        // A new shader may be the one that a material has been waiting for.
        string[] shaders = [.. folder.Paths.Where(static path => path.EndsWith(".shader", StringComparison.Ordinal))];
        // Each scene contributes the path of its map whether or not the folder has that file, and
        // Union drops the duplicate when it has. BundleOf puts scene/a.json into scene/a, but
        // scene/a.map.txt into scene/a_config.
        var maps = folder.Paths.Where(BundlePlan.IsScene).Select(TerrainMap.Of);
        foreach (var bundle in folder.Paths.Union(maps).GroupBy(BundlePlan.BundleOf))
        {
            // GroupBy collects all paths without a bundle under a null key; they are planned
            // elsewhere.
            if (bundle.Key is not { } name)
                continue;
            string[] paths = [.. bundle];
            // Shaders are named as sources of a bundle with a material, but Build gets only the
            // bundle's own paths. A shader that is added or removed changes the list of sources,
            // and IsCurrent then says no, though the shader itself is not packed here.
            yield return new PlannedFile(
                PackageLayout.Bundle(name), Array.Exists(paths, MaterialFile.IsMaterial) ? [.. paths, .. shaders] : paths,
                sources =>
                {
                    var builder = new BundleBuilder(name, sources);
                    // Arguments are evaluated from left to right, so Dependencies is read after
                    // Build has run. Keep this order.
                    return new(builder.Build(paths), [.. builder.Dependencies]);
                });
        }
    }

    IEnumerable<PlannedFile> Scripts()
    {
        var scripts = folder.Paths.Where(ScriptArchive.IsScript).ToLookup(ScriptArchive.ArchiveOf);
        foreach (var archive in PackageLayout.ScriptArchives)
        {
            // A lookup gives an empty sequence for a key it lacks, so an archive is planned even
            // when the game has no script for it.
            string[] paths = [.. scripts[archive]];
            yield return new PlannedFile(
                PackageLayout.ScriptArchive(archive), paths, sources => ScriptArchive.Build(archive, paths, sources));
        }

        // Planned without asking whether the folder has it. IsCopied leaves it out, or it would be
        // planned a second time.
        yield return Served(LoadingText) with { IsText = true };
    }

    static PlannedFile Served(string path) => new($"{PackageLayout.ResourceRoot}/{path}", [path], sources => CopiedFile.Read(path, sources));

    /// <summary>
    /// The layers are both the sources and the argument of Build, in the same order, so a change to
    /// one of them makes the file again.
    /// </summary>
    static PlannedFile Switches(string path, params string[] layers) =>
        new(path, layers, sources => SwitchesFile.Build(sources, layers)) { IsText = true, IsServed = false };

    /// <summary>
    /// Most files move below the resource root. The launch settings and the engine's script
    /// resources keep the path they have in the game's folder, and the latter are not marked as
    /// text even when they end in .lua.
    /// </summary>
    static PlannedFile Copy(string path)
    {
        var copy = Served(path) with { IsServed = false, IsText = path.EndsWith(".lua", StringComparison.Ordinal) };
        return path == PackageLayout.LaunchSettings ? copy with { Path = path }
            : path.StartsWith(ScriptResources, StringComparison.Ordinal) ? copy with { Path = path, IsText = false }
            : copy;
    }

    /// <summary>The client looks for it by name: the server may have a newer one.</summary>
    static bool IsPicture(string path) => path.StartsWith("image/", StringComparison.Ordinal);

    /// <summary>
    /// Makes compares paths of the output, so the resource root has to be put in front first.
    /// </summary>
    static bool IsMadeAnyway(string path) => ReleaseLists.Makes($"{PackageLayout.ResourceRoot}/{path}");

    /// <summary>
    /// What no other rule takes. The five names at the end are handled apart: the game file is read
    /// by the packer itself, and the loading text and switches have plans of their own.
    /// </summary>
    static bool IsCopied(string path) => BundlePlan.BundleOf(path) == null && !ScriptArchive.IsScript(path) && !IsPicture(path)
        && !IsMadeAnyway(path)
        && path is not (GameFile.FileName or LoadingText or AllSwitches or GameSwitches or DebugSwitches);
}
