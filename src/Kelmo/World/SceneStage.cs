namespace Kelmo;

/// <summary>The names under which scripts hear how far a scene switch has come, in their order.</summary>
internal static class SceneStage
{
    public const string Begin = "ChangeScene";
    public const string ReadConfig = "ReadConfig";
    public const string ConfigRead = "ConfigRead";
    public const string ConfigReady = "ConfigReady";
    public const string Download = "DownloadSceneResources";
    public const string Downloading = "Downloading";
    public const string DownloadFailed = "DownloadFailed";
    public const string Load = "LoadScene";
    public const string Loaded = "ResetProgressStage";
    public const string Terrain = "ApplyTerrain";
    public const string End = "FinishSceneLoad";
}
