namespace Kelmo;

/// <summary>Tells the host activity how far the start has come. The names are those that the host knows.</summary>
internal static class UpdateEvents
{
    public const string Step = "update_step";
    public const string DownloadStarts = "update_download";
    public const string Review = "update_review";
    public const string PanelBuilt = "loading_panel";
    public const string AppUpdate = "app_update";
    public const string Start = "client_start";

    public static void Tell(string kind, string text = "") =>
        PlatformSdkBridge.Current.CallJava(kind, text, "");
}
