using Kelmo.Engine;

namespace Kelmo;

/// <summary>Services of the host that have no class of their own. For scripts alone: C# calls what stands behind them.</summary>
public partial class ClientUtil : ClientPaths
{
    /// <summary>Scripts may move it, and the next two, to places where they may read or write anyway.</summary>
    public static new string PersistentRoot
    {
        get => persistentRoot.Value;
        set => persistentRoot.Value = ScriptFolders.FindFolder(value, forWriting: true);
    }

    public static new string StreamingAssetsRoot
    {
        get => streamingAssetsRoot.Value;
        set => streamingAssetsRoot.Value = ScriptFolders.FindFolder(value, forWriting: false);
    }

    public static new string TempCacheRoot
    {
        get => tempCacheRoot.Value;
        set => tempCacheRoot.Value = ScriptFolders.FindFolder(value, forWriting: true);
    }

    /// <summary>The platform's own folder, whatever <see cref="PersistentRoot"/> has been set to.</summary>
    public static string GetPersistentDataPath() => Application.PersistentPath;
}
