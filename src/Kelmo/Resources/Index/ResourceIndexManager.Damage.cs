using System.Collections.Immutable;

namespace Kelmo;

/// <summary>Files that are not what was recorded: a bad disk, an interrupted copy, somebody who tidied up.</summary>
public sealed partial class ResourceIndexManager
{
    /// <summary>
    /// What the package has damaged, each with the MD5 of the server's file that did not help either: any other one takes its
    /// place.
    /// </summary>
    ImmutableDictionary<string, string> damaged = ImmutableDictionary<string, string>.Empty;

    /// <summary>
    /// To be called for a downloaded file that cannot be used. When it is no longer the file that was recorded, it
    /// counts as missing, and the next start compares everything with the server: more may have suffered. False when it is whole,
    /// or was none. Any thread.
    /// </summary>
    internal bool ForgetDamaged(string path)
    {
        if (FindDownloadedEntry(path) is not { } file || IsIntact(ClientPaths.PersistentPath(path), file.Md5))
            return false;
        ClientLog.Warning("{0} is damaged or gone: it will be fetched again.", path);
        ForgetDownloaded(path);
        StoredVersions.Current.DistrustStorage();
        return true;
    }

    /// <summary>
    /// The same for a script archive or bundle of the package. It stays the current copy until the server's is there: one that
    /// could not be read for a moment is not lost. False when it is whole, or known to be damaged.
    /// </summary>
    internal bool ReplaceDamagedInPackage(string path)
    {
        path = ClientPaths.NormalizePath(path);
        if (damaged.ContainsKey(path) || FindPackageEntry(path) is not { } file
            || Digests.OfBytes(ReadPlain(path)).Equals(file.Md5, StringComparison.OrdinalIgnoreCase))
            return false;
        ClientLog.Warning("{0} is damaged in the package: the server's takes its place.", path);
        damaged = damaged.Add(path, "");
        CountChange();
        StoredVersions.Current.DistrustStorage();
        if (MustReplace(path) && NeedsDownload(path))
            DownloadManager.Current.RequestDownload(path, DownloadPriority.DownloadPRI_Common);
        return true;
    }

    /// <summary>
    /// The server cannot send a file. When the package has it damaged, nobody asks for it again before the server has another one.
    /// </summary>
    internal void PutUpWithDamaged(string path, string md5)
    {
        if (damaged.ContainsKey(path))
            damaged = damaged.SetItem(path, md5);
    }

    /// <summary>
    /// Damaged in the package, and to be fetched: also where other files are not fetched on demand, unless the server has said to
    /// skip the update.
    /// </summary>
    internal bool MustReplace(string path) => IsDamagedInPackage(path)
        && (ClientConfig.OnDemandDownload.Value || !(ServerAnswer.Current.SkipUpdate || ClientConfig.NoVersionStore.Value));

    internal bool IsDamagedInPackage(string path) => damaged.ContainsKey(ClientPaths.NormalizePath(path));

    /// <summary>
    /// The server's file is the one that the package has damaged, and no newer one: an update goes on without it when it cannot be
    /// had.
    /// </summary>
    internal bool IsRepair(string path, string md5) => IsDamagedInPackage(path)
        && md5.Equals(FindPackageEntry(path)?.Md5, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// The server's file has taken the place of one that was damaged in the package: what was made of that one is outdated, although
    /// both have the same MD5.
    /// </summary>
    internal bool IsMended(string path) =>
        IsDamagedInPackage(path) && GetLocation(path) == ResourceLocationKind.READ_PERSISTENTDATA;

    /// <summary>
    /// Players and tools tidy up, and power cuts leave empty files: what was recorded need not be there. Any thread.
    /// </summary>
    internal void ForgetRemoved(string path)
    {
        if (FindDownloadedEntry(path) != null
            && new FileInfo(ClientPaths.PersistentPath(path)) is not { Exists: true, Length: > 0 })
            ForgetDamaged(path);
    }

    /// <summary>Lists bear the MD5 of a bundle as it was before the package hid it.</summary>
    static byte[] ReadPlain(string path)
    {
        var bytes = FileHelper.ReadPackageBytes(path) ?? [];
        if (!path.EndsWith(PackageLayout.BundleExtension, StringComparison.Ordinal))
            return bytes;
        ResourceCipherConfig.Current.DecodeBundleBytes(bytes);
        return bytes[(int)Math.Min(ResourceCipherConfig.Current.BundleOffset, bytes.Length)..];
    }

    static bool IsIntact(string fullPath, string md5)
    {
        try
        {
            return Digests.OfFile(fullPath).Equals(md5, StringComparison.OrdinalIgnoreCase);
        }
        catch (IOException)
        {
            return false;
        }
    }
}
