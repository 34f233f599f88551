using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Copies bundles out of a package that hides them under other names, once an installation: all, or those in the
/// folders that the switches name.
/// </summary>
internal sealed class FileReleaseState(UpdateFlow flow) : UpdateState
{
    const int FilesPerFrame = 50;
    const int Released = 1;

    static readonly string[] Releasable = ["res/model/", "res/effect/", "res/scene/", "res/ui/"];
    static readonly string[] Roots = ["res/"];
    static readonly char[] FolderSeparators = ['\r', '\n', ',', ';', '|'];

    static readonly Setting<string> chosenFolders = new("FileReleaseState.ReleaseFolders", "");

    /// <summary>Empty for all folders.</summary>
    static readonly ClientValue<List<string>> releaseFolders = new(LoadReleaseFolders);

    Routine? release;
    bool isDone;

    static StoredVersions Versions => StoredVersions.Current;

    public static bool IsReleasablePath(string path) => StartsWithAny(NormalizePath(path), Releasable);

    /// <summary>Without any separator in front.</summary>
    internal static string NormalizePath(string? path) => (path ?? "").Replace('\\', '/').Trim().TrimStart('/');

    internal static bool ShouldRelease(string path)
    {
        if (!IsReleasablePath(path))
            return false;
        var folders = releaseFolders.Value;
        var rest = StripRoot(NormalizePath(path));
        return folders.Count == 0 || (rest.Length > 0 && StartsWithAny(rest, folders));
    }

    public override void OnUpdate(MachineState state, float time)
    {
        // Without a database nothing is stored: then this run remembers.
        if (isDone || Versions.GetReleaseVersion() == Released)
            flow.GotoVersionCheck();
    }

    protected override void Enter()
    {
        UILoadPanel.Current.SetStatusText("");
        UILoadPanel.Current.SetProgress(0);
        if (!isDone && !ReviewModeSettings.IsInReview && ResourceCipherConfig.Current.IsRemapped
            && Versions.GetReleaseVersion() != Released)
            release = ClientRoutines.Start(Release());
        else
            flow.GotoVersionCheck();
    }

    protected override void Exit()
    {
        if (release != null)
            ClientRoutines.Stop(release);
    }

    IEnumerator Release()
    {
        var panel = UILoadPanel.Current;
        var isMarked = ClientConfig.IsMarkedServerUrl();
        if (isMarked)
            panel.SetStatusTextVisible(true);
        var paths = ResourceCipherConfig.Current.RemappedPaths.Where(ShouldRelease).ToArray();
        ClientLog.Info("{0} files to copy out of the package", paths.Length);
        for (var done = 0; done < paths.Length;)
        {
            Release(paths[done]);
            done++;
            panel.SetProgressTarget((float)done / paths.Length);
            if (done % FilesPerFrame == 0)
                yield return null;
        }

        if (paths.Length > 0)
        {
            panel.SetProgressTarget(1);
            if (isMarked)
                panel.SetStatusTextVisible(false);
        }

        Versions.SetReleaseVersion();
        isDone = true;
    }

    /// <summary>A file that cannot be copied stays in the package and is copied when it is first used.</summary>
    static void Release(string path)
    {
        var index = ResourceIndexManager.Current;
        var copy = index.FindDownloadedEntry(path)?.Version ?? 0;
        var isCurrent = copy != 0 && copy >= (index.FindPackageEntry(path)?.Version ?? 0);
        if (!isCurrent)
            index.Release(path);
    }

    static string StripRoot(string path) =>
        Array.Find(Roots, root => path.StartsWith(root, StringComparison.OrdinalIgnoreCase)) is { } root
            ? path[root.Length..]
            : path;

    static bool StartsWithAny(string path, IEnumerable<string> prefixes) =>
        prefixes.Any(prefix => path.StartsWith(prefix, StringComparison.OrdinalIgnoreCase));

    static List<string> LoadReleaseFolders()
    {
        List<string> folders =
        [
            .. chosenFolders.Value.Split(FolderSeparators, StringSplitOptions.RemoveEmptyEntries)
                .Select(NormalizePath).Where(static folder => folder.Length > 0).Distinct(),
        ];
        ClientLog.Info("{0} folders to copy out of the package: {1}", folders.Count, string.Join(", ", folders));
        return folders;
    }
}
