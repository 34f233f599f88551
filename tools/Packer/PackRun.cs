/*
 * Takes one run from the saved state to the next. The constructor loads the state and connects the
 * objects that share it; Pack reads the game file, has the workshop make the planned files and
 * throws all mistakes together before Release can begin. Release runs only when contents differ,
 * the workshop has news or a file written earlier is missing; it writes lists and archives and
 * puts the output in place. Otherwise the output stays as it is, and at most the remembered
 * sources are saved.
 */
using System.Text;
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>From the state that the last run has left to the next one.</summary>
internal sealed class PackRun : IDisposable
{
    readonly SourceFolder folder;
    readonly PackOptions options;
    readonly string statePath;
    readonly PackState state;
    readonly GameFile game = new();
    readonly OutputFolder output;
    readonly MadeFiles made;
    /// <summary>
    /// One instance goes to both the workshop and ReleaseLists, so whatever it numbers anew in a
    /// run gets the same number.
    /// </summary>
    readonly VersionNumbers versions;
    readonly Workshop workshop;

    public PackRun(SourceFolder folder, string outputRoot, PackOptions options, TimeProvider clock)
    {
        (this.folder, this.options) = (folder, options);
        statePath = Path.Combine(outputRoot, "state.json");
        // The state's key is made of the ids of both modules and the options. When one of them
        // changes, Load marks every file as outdated but keeps its version. The folder of made
        // files gets the packer's part alone, without the options.
        var packer = $"{ModuleId<PackRun>()} {ModuleId<Bundle>()}";
        state = PackState.Load(statePath, $"{packer} {options}");
        folder.Recall(state.Sources);
        output = new OutputFolder(outputRoot, options);
        made = new MadeFiles(Path.Combine(outputRoot, "made"), packer);
        versions = new VersionNumbers(state, game, clock);
        workshop = new Workshop(folder, game, state, output, made, versions, clock);
    }

    public PackReport Pack()
    {
        ReadGame();
        var plan = new PackPlan(folder);
        workshop.Run(plan.Files);
        // Must follow the first run: whether a model has clips is read from the dependencies of
        // its finished bundle.
        workshop.Run(plan.Clips(workshop.Files));
        foreach (var bundle in game.Downloads)
            if (!workshop.IsPlanned(PackageLayout.Bundle(bundle)))
                workshop.Mistakes.Add(new SourceException(GameFile.FileName, 0, $"there is no bundle {bundle} to download"));
        if (workshop.Mistakes.Count > 0)
            throw new AggregateException(workshop.Mistakes.DistinctBy(static mistake => mistake.Message)
                .OrderBy(static mistake => mistake.Message, StringComparer.Ordinal));

        var contents = DigestOfContents();
        // In a new state Written is null, but its Contents is empty and differs from any digest,
        // so the condition is decided before Written is read.
        if (contents != state.Contents || workshop.HasNews || !output.HasAll(state.Written!.Where(IsUnplanned)))
            Release(contents);
        else if (!folder.IsKnown(state.Sources))
            (state with { Sources = folder.Contents }).Save(statePath);
        made.Remove();
        return new PackReport(workshop.Count, workshop.Files.Count, [.. plan.Warnings, .. workshop.Warnings]);
    }

    public void Dispose() => made.Dispose();

    /// <summary>Lists and archives. The workshop has looked whether all other files are there.</summary>
    bool IsUnplanned(string written) => !workshop.IsPlanned(written[(written.IndexOf('/') + 1)..]);

    static string ModuleId<T>() => typeof(T).Module.ModuleVersionId.ToString();

    /// <summary>A mistake in it hides none in other files.</summary>
    void ReadGame()
    {
        try
        {
            game.Read(new SourceReader(folder));
        }
        catch (SourceException mistake)
        {
            workshop.Mistakes.Add(mistake);
        }
    }

    /// <summary>Says something else when the output would be another one.</summary>
    string DigestOfContents()
    {
        // The content of the game file counts too: it is copied nowhere, yet its versions and
        // downloads shape the lists. Options need no place here, since another key has already
        // emptied Contents in the state.
        var text = new StringBuilder(folder.ContentOf(GameFile.FileName));
        foreach (var (path, file) in workshop.Files)
            text.Append('\n').Append(path).Append(' ').Append(file.Md5);
        return Digests.OfBytes(Encoding.UTF8.GetBytes(text.ToString()));
    }

    void Release(string contents)
    {
        // Comes first because the update archives read served files back from the output.
        workshop.Deliver();
        var lists = new ReleaseLists(game, workshop.Files, versions, output);
        lists.Write(options);

        // Unless it was packed before: who has installed that may lack what came later.
        var releases = new Dictionary<int, int>(state.Releases);
        // TryAdd keeps a number that is there. If release 5 began with 900 and is packed again
        // with 950 as the highest, 900 stays, and release 6 counts every file above 900 as changed
        // since then. Max always finds something, as Write has added the lists.
        releases.TryAdd(game.AppVersion, lists.Files.Values.Max(static file => file.Version));
        var archives = UpdateArchives.Write(output, game.AppVersion, releases, lists.Installed, state.Archives);
        output.KeepOthers(state.Written ?? []);

        var next = new PackState(state.Key, new(lists.Files), output.Written)
        {
            Sources = folder.Contents, Contents = contents, Releases = releases, Archives = archives,
        };
        // Saved on both sides of Place. If the run ends in between, the state already has the new
        // version numbers, but its empty Contents makes the next run release again. Only the
        // second Save says that the output is complete.
        next.Unplaced(workshop.IsNew, state.Written ?? []).Save(statePath);
        output.Place();
        next.Save(statePath);
    }
}
