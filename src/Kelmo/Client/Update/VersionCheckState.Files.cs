using System.Collections;
using System.Diagnostics;
using System.Text.Json;

namespace Kelmo;

internal sealed partial class VersionCheckState
{
    const int ComparisonMilliseconds = 30;

    /// <summary>Below this level a client always looks for files.</summary>
    const int LeastFullLevel = 31;

    void ProcessUpdateList(ServerVersionInfo info)
    {
        flow.SetArchives(
            info is { ListKind: FileListKind.ZipFile, UpdateList: { } archives } ? [.. archives.list.Keys] : []);
        comparison = ClientRoutines.Start(CompareFiles(info, ReadPendingList()));
    }

    /// <summary>What an interrupted update to the same version has left; null when there is none.</summary>
    static FileList? ReadPendingList()
    {
        var path = ClientPaths.PersistentPath(PendingDownloadFile.Name);
        if (!File.Exists(path) || Versions.GetPendingVersion() != ServerAnswer.Current.ServerResVersion)
            return null;
        try
        {
            var files = FileList.Parse(File.ReadAllBytes(path));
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

    /// <summary>
    /// Keeps those files of the list that differ from the client's, and what an interrupted update has left. A long list
    /// takes several frames.
    /// </summary>
    IEnumerator CompareFiles(ServerVersionInfo info, FileList? left)
    {
        var index = ResourceIndexManager.Current;
        var pending = Versions.GetPendingVersion();
        ClientLog.Info("Server {0}, pending {1}", ServerAnswer.Current.ServerResVersion, pending);
        if (pending != ServerAnswer.Current.ServerResVersion)
            info.UpdateList ??= new FileList();
        if (left == null && pending == ServerAnswer.Current.ServerResVersion && info.UpdateList is not { list.Count: > 0 }
            && Versions.GetResourceVersion() >= LeastFullLevel)
        {
            Finish();
            yield break;
        }

        yield return null;
        var clock = Stopwatch.StartNew();
        var different = left ?? new FileList();
        ClientLog.Info("{0} files to compare", info.UpdateList?.list.Count ?? 0);
        foreach (var (path, file) in info.UpdateList?.list ?? [])
        {
            // The server may have mended files under the same version: those of before are no longer to be had.
            index.ForgetRemoved(path);
            if (different.Remove(path) || index.CompareMd5(path, file.md5, file.version))
                different.Add(path, file);
            if (clock.ElapsedMilliseconds < ComparisonMilliseconds)
                continue;
            yield return null;
            clock.Restart();
        }

        ClientLog.Info("{0} files differ", different.list.Count);
        info.UpdateList = different;
        DecideDownload(info);
        Panel.HideTip();
    }

    void DecideDownload(ServerVersionInfo info)
    {
        if (Versions.GetPendingVersion() == ServerAnswer.Current.ServerResVersion && info.UpdateList is not { list.Count: > 0 })
        {
            if (flow.HasArchives())
            {
                ServerFileList.Current.LoadServerManifest();
                flow.GotoUnzip();
                return;
            }

            Finish();
            return;
        }

        Panel.SetStatusText(LoadingText.PreparingDownload);
        var files = info.UpdateList ??= new FileList();
        var manifest = ClientPaths.NormalizePath(PackageLayout.ServerManifestArchive);
        files.Remove(manifest);
        files.Add(manifest, new FileListEntry
        {
            md5 = info.ManifestMd5,
            version = ServerAnswer.Current.ServerResVersion,
            size = info.ManifestSize,
        });
        var free = AndroidBridge.GetFreeStorageBytes();
        ClientLog.Info("{0} files, {1} bytes; {2} bytes are free", files.list.Count, files.size, free);
        if (free < files.size)
        {
            flow.Fail(UpdateErrorCode.LS_SPACE_NOT_ENOUGH);
            return;
        }

        var isCarrier = AndroidBridge.Is2GNetwork() || AndroidBridge.Is3GNetwork() || AndroidBridge.Is4GNetwork();
        ClientLog.Info("Mobile data: {0}, local network: {1}", isCarrier, AndroidBridge.IsWifiNetwork());
        if ((!isCarrier || AndroidBridge.IsWifiNetwork()) && UpdateCheckMode != 2)
        {
            flow.GotoDownload(files, info.ListKind);
            return;
        }

        isDialogShown = true;
        Panel.SetStatusText(LoadingText.ConfirmingDownload);
        var asked = visit;
        Panel.AskForDownload(true, files.size, isConfirmed =>
        {
            ClientLog.Info("The player answers the question for the download with {0}", isConfirmed);
            if (asked != visit)
                return;
            if (isConfirmed)
                flow.GotoDownload(files, info.ListKind);
            else
                flow.Fail(UpdateErrorCode.LS_USER_CANCEL_UPDATE);
        });
    }
}
