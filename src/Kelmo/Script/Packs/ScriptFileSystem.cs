using System.Collections;
using System.Diagnostics;

namespace Kelmo;

/// <summary>
/// The one source of the game's scripts: six packs, which are unpacked from their archives whenever one of the two
/// has changed. It also brings the scripts' world up, in the order of its methods here. Main thread only.
/// </summary>
public sealed class ScriptFileSystem : Singleton<ScriptFileSystem>
{
    internal const char Separator = '/';
    const string PackSuffix = ".pack";
    const string ScriptExtension = ".lua";

    readonly List<ScriptPack> packs = [];
    readonly Dictionary<string, ScriptFile> files = new(StringComparer.Ordinal);

    /// <summary>Some scripts are missing.</summary>
    public bool HasLoadFailures { get; private set; }

    public int OpenPackCount => packs.Count;

    /// <summary>Makes the host and shows it where scripts are, and scripts what the client offers.</summary>
    public void InstallLuaHooks()
    {
        ClientLog.Info("The scripts' world is made");
        var host = ScriptHost.Current ?? new ScriptHost();
        host.SetPathResolver(Find);
        host.SetBufferReader(ReadFile);
        host.State.Translator.DumpFolder = ClientPaths.PersistentPath("");
        LuaBindingRegistrar.RegisterAll(host.State);
    }

    /// <summary>
    /// Opens all packs anew. The last frame before them is still drawn, and scripts that run in it find the old ones.
    /// </summary>
    public IEnumerator Reload()
    {
        yield return null;
        Close();
        LoadPacks();
        ClientLog.Info("{0} scripts in {1} packs", files.Count, packs.Count);
    }

    /// <summary>Once the packs are open; again after every soft restart.</summary>
    public void StartLua()
    {
        var clock = Stopwatch.StartNew();
        var host = ScriptHost.Current!;
        host.State.BeginModule(null);
        Int64BitOpsBinding.Register(host.State);
        host.State.EndModule();
        host.Start();
        ClientLog.Info("Lua started in {0} s", (float)clock.Elapsed.TotalSeconds);
    }

    /// <summary>The place of a script in the open packs, with its extension; empty when none has it.</summary>
    internal static string Find(string path)
    {
        var file = Separator + path;
        if (!path.EndsWith(ScriptExtension, StringComparison.Ordinal))
            file += ScriptExtension;
        return Current.Exists(file) ? file : "";
    }

    public void InitLuaDelegates() => LuaDelegateFactory.Init();

    /// <summary>Letter case counts; one separator in front does not.</summary>
    public bool Exists(string path) => files.ContainsKey(KeyOf(path));

    /// <summary>None when no pack has the file.</summary>
    public byte[]? ReadFile(string path) => files.TryGetValue(KeyOf(path), out var script) ? script.Pack.Read(script) : null;

    /// <summary>The first pack that fails ends it; the ones before stay open.</summary>
    internal bool LoadPacks()
    {
        HasLoadFailures = !PackageLayout.ScriptArchives.All(name => Load(PackageLayout.ScriptArchive(name)));
        return !HasLoadFailures;
    }

    /// <summary>Takes in all files of a pack, or none when it is damaged or repeats a path.</summary>
    internal bool OpenPack(string path)
    {
        ScriptPack? pack = null;
        try
        {
            pack = new ScriptPack(ClientPaths.PersistentPath(path));
            Add(pack);
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            pack?.Dispose();
            ClientLog.Info("{0} is no usable script pack: {1}", path, exception.Message);
            return false;
        }
    }

    void Close()
    {
        packs.ForEach(static pack => pack.Dispose());
        packs.Clear();
        files.Clear();
    }

    bool Load(string archive)
    {
        var pack = archive + PackSuffix;
        var index = ResourceIndexManager.Current;
        var fullPath = ClientPaths.PersistentPath(pack);
        if (StoredVersions.Current.IsUnpacked(archive, fullPath) && OpenPack(pack))
            return true;

        // Recorded last: whatever goes wrong before, the next start unpacks the archive again.
        if (!Unpack(archive, pack) || !OpenPack(pack))
        {
            // Others may have suffered, too, and a start repairs itself only once.
            foreach (var suspect in PackageLayout.ScriptArchives.Select(PackageLayout.ScriptArchive))
            {
                index.ForgetDamaged(suspect);
                index.ReplaceDamagedInPackage(suspect);
            }

            ClientLog.Error("The scripts in {0} cannot be used.", archive);
            return false;
        }

        // Of a damaged archive come the last resort's scripts: the next start looks for better ones.
        if (!index.IsDamagedInPackage(archive))
            StoredVersions.Current.RecordUnpacked(archive, fullPath);
        return true;
    }

    static bool Unpack(string archive, string pack)
    {
        var index = ResourceIndexManager.Current;
        if (index.GetLocation(archive) == ResourceLocationKind.READ_STREAMINGASSETS)
        {
            // A damaged one might be unpacked all the same, to scripts that cannot run. It is the last resort.
            if (index.ReplaceDamagedInPackage(archive))
                return false;

            // The package's archive takes the place of an older one.
            index.ForgetDownloaded(archive);
            if (!FileHelper.CopyToPersistent(archive))
                return false;
        }
        else if (ResourceIndexManager.VerifyMd5 && index.ForgetDamaged(archive))
        {
            return false;
        }

        return UnzipWorker.ExtractFile(ClientPaths.PersistentPath(archive), pack) == UnzipResult.Success;
    }

    void Add(ScriptPack pack)
    {
        var known = new HashSet<string>(files.Keys, StringComparer.Ordinal);
        foreach (var script in pack.Files)
        {
            if (!known.Add(script.Path))
                throw new InvalidDataException($"There are two scripts {script.Path}.");
        }

        packs.Add(pack);
        foreach (var script in pack.Files)
            files.Add(script.Path, script);
    }

    /// <summary>One separator in front does not count.</summary>
    internal static string KeyOf(string path) => path.StartsWith(Separator) ? path[1..] : path;
}
