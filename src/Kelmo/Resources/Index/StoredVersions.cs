using System.Security.Cryptography;

namespace Kelmo;

/// <summary>
/// Integers that outlive the run: 0 before they are first written, -1 while the database is closed. Any thread.
/// </summary>
public sealed class StoredVersions : Singleton<StoredVersions>
{
    internal const int NoPendingVersion = -1;
    const int NoWholeRelease = -1;

    static IndexDatabase Database => ClientParts.Of<IndexDatabase>();

    public int GetStoredInt(string key)
    {
        if (Database.IsOpen)
            return Database.ReadNumber(key);
        ClientLog.Info("{0} cannot be read: the resource index is closed.", key);
        return -1;
    }

    /// <summary>False when it could not be written, as on a full disk.</summary>
    public bool SetStoredInt(string key, int value)
    {
        var isWritten = Database.WriteNumber(key, value);
        ClientLog.Info("{0} = {1}, stored: {2}", key, value, isWritten && Database.IsOpen);
        return isWritten;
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

    /// <summary>What is here is one release, whole, as far as anybody knows.</summary>
    internal bool IsStorageTrusted => GetWholeRelease() is var release && (release == 0 || release == GetAppVersion());

    /// <summary>
    /// Before an update replaces files, and when one has suffered: until an update has come to its end, the client compares
    /// everything with the server's list. False when that cannot be noted.
    /// </summary>
    internal bool DistrustStorage() => SetWholeRelease(NoWholeRelease);

    /// <summary>After <see cref="SetAppVersion"/>.</summary>
    internal void TrustStorage() => SetWholeRelease(GetAppVersion());

    int GetWholeRelease() => GetStoredInt("WholeRelease");

    bool SetWholeRelease(int release) => SetStoredInt("WholeRelease", release);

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

    public bool HasAcceptedPrivacyTerms() => GetStoredInt("PrivacyTermsAccepted") == 1;

    public void SetPrivacyTermsAccepted() => SetStoredInt("PrivacyTermsAccepted", 1);

    /// <summary>What <see cref="ReadPackageStamp"/> said of the package that was here last.</summary>
    public int GetPackageStamp() => GetStoredInt("PackageStamp");

    public void SetPackageStamp(int stamp) => SetStoredInt("PackageStamp", stamp);

    /// <summary>
    /// True when the file holds what was unpacked from the current archive: neither has changed since.
    /// </summary>
    public bool IsUnpacked(string archive, string fullPath) =>
        IsUnpacked(archive, ResourceIndexManager.Current.GetLocalMd5(archive), fullPath);

    /// <summary>The same for an archive that need not be here any more.</summary>
    internal bool IsUnpacked(string archive, string md5, string fullPath) =>
        ReadUnpacked(archive) is { Length: > 0 } known && known == StampOf(md5, fullPath);

    /// <summary>Something was, whatever has become of it.</summary>
    internal bool HasUnpacked(string archive) => ReadUnpacked(archive) is { Length: > 0 };

    public void RecordUnpacked(string archive, string fullPath) =>
        WriteUnpacked(archive, StampOf(ResourceIndexManager.Current.GetLocalMd5(archive), fullPath));

    internal void ForgetUnpacked(string archive) => WriteUnpacked(archive, "");

    /// <summary>Differs between packages with different files, whatever versions they name.</summary>
    public static int ReadPackageStamp()
    {
        using var digest = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        digest.AppendData(FileHelper.ReadPackageBytes(PackageLayout.PackageManifest) ?? []);
        digest.AppendData(FileHelper.ReadPackageBytes(PackageLayout.ServerManifest) ?? []);
        return BitConverter.ToInt32(digest.GetHashAndReset());
    }

    static string? ReadUnpacked(string archive) => Database.ReadUnpacked(ClientPaths.NormalizePath(archive));

    static void WriteUnpacked(string archive, string stamp) =>
        Database.WriteUnpacked(ClientPaths.NormalizePath(archive), stamp);

    /// <summary>Empty for a file that is gone or cannot be read.</summary>
    static string StampOf(string md5, string fullPath)
    {
        try
        {
            return md5 + Digests.OfFile(fullPath);
        }
        catch (IOException)
        {
            return "";
        }
    }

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
