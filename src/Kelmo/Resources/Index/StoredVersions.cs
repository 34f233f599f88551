using System.Security.Cryptography;

namespace Kelmo;

/// <summary>
/// Integers that outlive the run: 0 before they are first written, -1 while the database is closed. Any thread.
/// </summary>
public sealed class StoredVersions : Singleton<StoredVersions>
{
    internal const int NoPendingVersion = -1;

    static IndexDatabase Database => ClientParts.Of<IndexDatabase>();

    public int GetStoredInt(string key)
    {
        if (Database.IsOpen)
            return Database.ReadNumber(key);
        ClientLog.Info("{0} cannot be read: the resource index is closed.", key);
        return -1;
    }

    public void SetStoredInt(string key, int value)
    {
        Database.WriteNumber(key, value);
        ClientLog.Info("{0} = {1}, stored: {2}", key, value, Database.IsOpen);
    }

    /// <summary>The server's version that the list of pending downloads belongs to.</summary>
    public int GetPendingVersion() => GetStoredInt("PendingVersion");

    public void SetPendingVersion(int version) => SetStoredInt("PendingVersion", version);

    /// <summary>1 when the files that the package hides have been copied out.</summary>
    public int GetReleaseVersion() => GetStoredInt("ReleaseVersion");

    public void SetReleaseVersion() => SetStoredInt("ReleaseVersion", 1);

    /// <summary>True until the stored versions have been set up.</summary>
    public bool GetFirstRunFlag() => GetStoredInt("IsInitialised") == 0;

    public void SetFirstRunFlag(bool isFirstRun) => SetStoredInt("IsInitialised", isFirstRun ? 0 : 1);

    /// <summary>The <see cref="ResourceLevel"/> that the client is after.</summary>
    public int GetResourceLevel() => GetStoredInt("ResourceLevel");

    public void SetResourceLevel(int level) => SetStoredInt("ResourceLevel", level);

    public void SetInstalledAppVersion(int version) => SetStoredInt("InstalledAppVersion", version);

    public int GetPackageAppVersion() => GetStoredInt("PackageAppVersion");

    public void SetPackageAppVersion(int version) => SetStoredInt("PackageAppVersion", version);

    /// <summary>The next start takes the package for a new one, and so asks the server for all files.</summary>
    internal void DistrustStorage() => SetPackageAppVersion(0);

    public int GetPackageResVersion() => GetStoredInt("PackageResVersion");

    public void SetPackageResVersion(int version) => SetStoredInt("PackageResVersion", version);

    /// <summary>The package's own version before anything was stored.</summary>
    public int GetAppVersion() =>
        GetStoredInt("AppVersion") is var version and not 0 ? version : ReadPackageVersion(PackageLayout.AppVersion);

    public void SetAppVersion(int version) => SetStoredInt("AppVersion", version);

    /// <summary>The <see cref="ResourceLevel"/> that the client has reached.</summary>
    public int GetResourceVersion() => GetStoredInt("ResourceVersion");

    public void SetResourceVersion(int level) => SetStoredInt("ResourceVersion", level);

    public bool IsWebLogSent() => GetStoredInt("IsWebLogSent") == 1;

    public void SetWebLogSent(int value) => SetStoredInt("IsWebLogSent", value);

    /// <summary>What <see cref="ReadPackageStamp"/> said of the package that was here last.</summary>
    public int GetPackageStamp() => GetStoredInt("PackageStamp");

    public void SetPackageStamp(int stamp) => SetStoredInt("PackageStamp", stamp);

    /// <summary>
    /// True when the file holds what was unpacked from the current archive: neither has changed since.
    /// </summary>
    public bool IsUnpacked(string archive, string fullPath) =>
        Database.ReadUnpacked(ClientPaths.NormalizePath(archive)) is { } known && known == StampOf(archive, fullPath);

    public void RecordUnpacked(string archive, string fullPath) =>
        Database.WriteUnpacked(ClientPaths.NormalizePath(archive), StampOf(archive, fullPath));

    /// <summary>Differs between packages with different files, whatever versions they name.</summary>
    public static int ReadPackageStamp()
    {
        using var digest = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        digest.AppendData(FileHelper.ReadPackageBytes(PackageLayout.PackageManifest) ?? []);
        digest.AppendData(FileHelper.ReadPackageBytes(PackageLayout.ServerManifest) ?? []);
        return BitConverter.ToInt32(digest.GetHashAndReset());
    }

    string StampOf(string archive, string fullPath) =>
        File.Exists(fullPath) ? ResourceIndexManager.Current.GetLocalMd5(archive) + Digests.OfFile(fullPath) : "";

    /// <summary>
    /// The number before "_" in a version file of the package; 0, after a line in the log, when there is none.
    /// </summary>
    public static int ReadPackageVersion(string path)
    {
        var text = FileHelper.ReadPackageText(path);
        if (int.TryParse(text.Split('_')[0], out var version))
            return version;
        ClientLog.Error("The package's {0} holds no version: {1}", path, text);
        return 0;
    }
}
