using System.Text;
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>
/// Turns a game's folder into the installed package and into the files of its resource server. What lies in the output folder
/// is one run, whole: all is made first, and then takes the place of what was there.
/// </summary>
internal sealed class GamePacker(SourceFolder folder, string outputRoot, PackOptions options, TimeProvider? clock = null)
{
    readonly string statePath = Path.Combine(outputRoot, "state.json");

    /// <exception cref="AggregateException">All mistakes in the game's files; the output stays as it is.</exception>
    public PackReport Pack()
    {
        using var turn = OutputLock.Take(outputRoot);
        var packer = $"{ModuleId<GamePacker>()} {ModuleId<Bundle>()}";
        var state = PackState.Load(statePath, $"{packer} {options}");
        folder.Recall(state.Sources);
        var mistakes = new List<SourceException>();
        var game = ReadGame(mistakes);
        var output = new OutputFolder(outputRoot, options);
        using var made = new MadeFiles(Path.Combine(outputRoot, "made"), packer);
        var versions = new VersionNumbers(state, game, clock ?? TimeProvider.System);
        var workshop = new Workshop(folder, game, state, output, made, versions);
        var plan = new PackPlan(folder);
        workshop.Run(plan.Files);
        workshop.Run(plan.Clips(workshop.Files));

        mistakes.AddRange(workshop.Mistakes);
        mistakes.AddRange(game.Downloads.Where(bundle => !workshop.IsPlanned(PackageLayout.Bundle(bundle)))
            .Select(static bundle => new SourceException(GameFile.FileName, 0, $"there is no bundle {bundle} to download")));
        if (mistakes.Count > 0)
            throw new AggregateException(mistakes.DistinctBy(static mistake => mistake.Message)
                .OrderBy(static mistake => mistake.Message, StringComparer.Ordinal));

        var contents = ContentsOf(workshop.Files);
        if (contents != state.Contents || !output.HasAll(state.Written!))
            Release(game, workshop, versions, output, state, contents);
        else if (!folder.IsKnown(state.Sources))
            (state with { Sources = folder.Contents }).Save(statePath);
        made.Remove();
        return new PackReport(workshop.Count, workshop.Files.Count, [.. plan.Warnings.Concat(workshop.Warnings)]);
    }

    static string ModuleId<T>() => typeof(T).Module.ModuleVersionId.ToString();

    /// <summary>A mistake in it hides no others.</summary>
    GameFile ReadGame(List<SourceException> mistakes)
    {
        try
        {
            return GameFile.Read(new SourceReader(folder));
        }
        catch (SourceException exception)
        {
            mistakes.Add(exception);
            return new GameFile();
        }
    }

    /// <summary>Says something else when the output would be another one.</summary>
    string ContentsOf(IReadOnlyDictionary<string, PackedFile> files)
    {
        var text = new StringBuilder(folder.ContentOf(GameFile.FileName));
        foreach (var (path, file) in files)
            text.Append('\n').Append(path).Append(' ').Append(file.Md5);
        return Digests.OfBytes(Encoding.UTF8.GetBytes(text.ToString()));
    }

    void Release(
        GameFile game, Workshop workshop, VersionNumbers versions, OutputFolder output, PackState state, string contents)
    {
        workshop.Deliver();
        var lists = new ReleaseLists(game, workshop.Files, versions, output);
        lists.Write(options);
        var releases = new Dictionary<int, int>(state.Releases);

        // Unless it was packed before: who has installed that may lack what came later.
        releases.TryAdd(game.AppVersion, lists.Files.Values.Max(static file => file.Version));
        var archives = UpdateArchives.Write(output, game.AppVersion, releases, lists.Files.Where(file => game.IsInPackage(file.Key)), state.Archives);
        output.KeepOthers(state.Written ?? []);

        var next = new PackState(state.Key, new(lists.Files), output.Written)
        {
            Sources = folder.Contents, Contents = contents, Releases = releases, Archives = archives,
        };
        next.Unplaced(workshop.IsNew, state.Written ?? []).Save(statePath);
        output.Place();
        next.Save(statePath);
    }
}
