using System.Collections;
using System.Diagnostics;
using System.Text.Json;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Finds out which files the client lacks, and has them fetched when there is room and the player agrees: first those that
/// the server's answer names; then, with its list in force, whatever still differs. Archives hold only what has changed
/// since a release, and an interrupted update may have left files of another one.
/// </summary>
internal sealed class ComparisonState(UpdateFlow flow) : UpdateState
{
    /// <summary>2 asks the player before every download.</summary>
    internal static readonly Setting<int> UpdateCheckMode = new("ClientConfig.UpdateCheckMode", 1);

    const int MillisecondsPerFrame = 30;

    static readonly string Manifest = ClientPaths.NormalizePath(PackageLayout.ServerManifestArchive);

    ServerVersionInfo? answer;
    Routine? comparison;

    /// <summary>Counts the times the state was left: the answer to an earlier question does not matter any more.</summary>
    int visit;

    static UILoadPanel Panel => UILoadPanel.Current;

    static StoredVersions Versions => StoredVersions.Current;

    /// <summary>Without an answer everything is compared.</summary>
    public void SetAnswer(ServerVersionInfo? info) => answer = info;

    protected override void Enter() =>
        comparison = ClientRoutines.Start(answer != null ? CompareNamed(answer) : CompareAll());

    protected override void Exit()
    {
        visit++;
        if (comparison != null)
            ClientRoutines.Stop(comparison);
    }

    IEnumerator CompareNamed(ServerVersionInfo info)
    {
        var named = info.UpdateList ?? ReadPendingList() ?? new FileList();
        named.Remove(Manifest);
        flow.SetArchives(info.ListKind == FileListKind.ZipFile ? [.. named.list.Keys] : []);
        var files = new FileList();
        yield return FindDifferent(named.list, files);
        if (flow.HasArchives() && IsUnpacked(files) && ServerFileList.Current.IsFrom(info.ManifestMd5))
        {
            yield return CompareAll();
            yield break;
        }

        var isNew = files.list.Count > 0 || Versions.GetAppVersion() != ServerAnswer.Current.ServerResVersion;
        if (!isNew && Versions.IsStorageTrusted)
        {
            flow.GotoFinish();
            yield break;
        }

        // A server that has nothing new need not name its list.
        if ((isNew || info.ManifestMd5.Length > 0) && !ServerFileList.Current.IsFrom(info.ManifestMd5))
            files.Add(Manifest, new FileListEntry
            {
                md5 = info.ManifestMd5,
                version = ServerAnswer.Current.ServerResVersion,
                size = info.ManifestSize,
            });
        Panel.HideTip();
        Fetch(files, flow.HasArchives() ? flow.GotoUnzip : flow.GotoComparison);
    }

    /// <summary>
    /// Archives go when all is out of them. A client that was killed after that has their release's list in force, and need
    /// not fetch them again.
    /// </summary>
    static bool IsUnpacked(FileList archives) => archives.list.Count > 0 && !Versions.IsStorageTrusted
        && !archives.list.Keys.Any(static path => File.Exists(ClientPaths.PersistentPath(path)));

    IEnumerator CompareAll()
    {
        var all = new Dictionary<string, FileListEntry>(StringComparer.Ordinal);
        ServerFileList.Current.CollectFilesInLevelRange(int.MinValue, Versions.GetResourceLevel(), all);
        var files = new FileList();
        yield return FindDifferent(all, files);
        if (files.list.Count > 0)
            Fetch(files, flow.GotoFinish);
        else
            flow.GotoFinish();
    }

    /// <summary>
    /// What an interrupted update to the same version has left: it counts when the server's answer has no list. Null when
    /// there is none.
    /// </summary>
    static FileList? ReadPendingList()
    {
        var path = ClientPaths.PersistentPath(PendingDownloadFile.Name);
        if (!File.Exists(path) || Versions.GetPendingVersion() != ServerAnswer.Current.ServerResVersion)
            return null;
        try
        {
            var files = FileList.Parse(StoredFile.Read(path));
            ClientLog.Info("An interrupted update goes on: {0} files left", files.list.Count);
            return files;
        }
        catch (Exception exception) when (exception is IOException or JsonException or UnauthorizedAccessException)
        {
            ClientLog.Info("The interrupted update begins anew: {0}", exception.Message);
            Versions.SetPendingVersion(StoredVersions.NoPendingVersion);
            return null;
        }
    }

    /// <summary>A long list takes several frames.</summary>
    static IEnumerator FindDifferent(Dictionary<string, FileListEntry> files, FileList different)
    {
        var index = ResourceIndexManager.Current;
        var clock = Stopwatch.StartNew();
        foreach (var (path, file) in files)
        {
            index.ForgetRemoved(path);
            if (index.CompareMd5(path, file.md5, file.version))
                different.Add(path, file);
            if (clock.ElapsedMilliseconds < MillisecondsPerFrame)
                continue;
            yield return null;
            clock.Restart();
        }

        ClientLog.Info("{0} files compared, {1} differ", files.Count, different.list.Count);
    }

    void Fetch(FileList files, Action next)
    {
        Panel.SetStatusText(LoadingText.PreparingDownload);
        var free = AndroidBridge.GetFreeStorageBytes();
        if (free < files.size)
        {
            // A killed run may have reserved it for these very files.
            FileHelper.DeleteLeftOvers(ClientPaths.PersistentPath(PackageLayout.ResourceRoot));
            free = AndroidBridge.GetFreeStorageBytes();
        }

        ClientLog.Info("{0} files, {1} bytes; {2} bytes are free", files.list.Count, files.size, free);
        if (free < files.size)
        {
            flow.Fail(UpdateErrorCode.LS_SPACE_NOT_ENOUGH);
            return;
        }

        var isCarrier = AndroidBridge.Is2GNetwork() || AndroidBridge.Is3GNetwork() || AndroidBridge.Is4GNetwork();
        ClientLog.Info("Mobile data: {0}, local network: {1}", isCarrier, AndroidBridge.IsWifiNetwork());
        if (files.list.Count == 0 || ((!isCarrier || AndroidBridge.IsWifiNetwork()) && UpdateCheckMode != 2))
        {
            flow.GotoDownload(files, next);
            return;
        }

        Panel.SetStatusText(LoadingText.ConfirmingDownload);
        var asked = visit;
        Panel.AskForDownload(true, files.size, isConfirmed =>
        {
            ClientLog.Info("The player answers the question for the download with {0}", isConfirmed);
            if (asked != visit)
                return;
            if (isConfirmed)
                flow.GotoDownload(files, next);
            else
                flow.Fail(UpdateErrorCode.LS_USER_CANCEL_UPDATE);
        });
    }
}
