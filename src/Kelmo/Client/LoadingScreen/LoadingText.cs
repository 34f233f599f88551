namespace Kelmo;

/// <summary>
/// What the loading screen says by itself. The package's table of texts may say it otherwise, under these names.
/// </summary>
internal static class LoadingText
{
    public const string Table = "LoadingText";

    public static string Start => Find("Start", "Starting");
    public static string Hint => Find("Hint", "");
    public static string FirstRun => Find("FirstRun", "Getting ready for the first time");
    public static string AskingServer => Find("AskingServer", "Looking for updates");
    public static string PreparingDownload => Find("PreparingDownload", "Getting ready to download");
    public static string ConfirmingDownload => Find("ConfirmingDownload", "Waiting for your answer");
    public static string Downloading => Find("Downloading", "Downloading");
    public static string Downloaded => Find("Downloaded", "");
    public static string Total => Find("Total", "MB of");
    public static string Speed => Find("Speed", "MB,");
    public static string SpeedUnit => Find("SpeedUnit", "KB/s");
    public static string Unpacking => Find("Unpacking", "Unpacking");
    public static string Finishing => Find("Finishing", "Nearly there");
    public static string RestartNotice => Find("RestartNotice", "The update is complete. The game has to start again.");

    public static string Confirm => Find("Confirm", "OK");
    public static string Cancel => Find("Cancel", "Cancel");
    public static string PrivacyQuestion => Find("PrivacyQuestion", "Do you accept the privacy terms of this game?");
    public static string DownloadSize => Find("DownloadSize", "Download");
    public static string DownloadSizeEnd => Find("DownloadSizeEnd", "MB now?");
    public static string ClearCache => Find("ClearCache", "Repair the game");
    public static string ClearCacheQuestion =>
        Find("ClearCacheQuestion", "All downloaded files are deleted and fetched again. Go on?");

    public static string AppUpdateTitle => Find("AppUpdateTitle", "");
    public static string AppUpdateConfirm => Find("AppUpdateConfirm", "Update");
    public static string AppUpdateCancel => Find("AppUpdateCancel", "Later");
    public static string AppUpdateOptional => Find("AppUpdateOptional", "There is a new version of the game.");
    public static string AppUpdateForced => Find("AppUpdateForced", "This version of the game is too old.");

    public static string ErrorCode => Find("ErrorCode", "Error");

    public static string OfError(UpdateErrorCode code) => code switch
    {
        UpdateErrorCode.LS_FILE_DOWNLOAD_ERROR => Find("DownloadFailed", "A file could not be downloaded."),
        UpdateErrorCode.LS_CONFIG_DIFF_FILE_ERROR =>
            Find("WrongConfiguration", "The server does not know this version."),
        UpdateErrorCode.LS_SDK_ERROR => AppUpdateForced,
        UpdateErrorCode.LS_CONFIG_FILE_ERROR => Find("NoAnswer", "The server does not answer."),
        UpdateErrorCode.LS_CONFIG_PARAMETER_ERROR => Find("WrongParameter", "The server does not understand the game."),
        UpdateErrorCode.LS_USER_CANCEL_UPDATE => Find("Cancelled", "The game cannot start without the update."),
        UpdateErrorCode.LS_SERVER_IS_UPDATING =>
            Find("ServerUpdates", "The server is being updated. Please try again soon."),
        UpdateErrorCode.LS_SD_CARD_UNMOUNT => Find("NoStorage", "There is no storage to write to."),
        UpdateErrorCode.LS_NO_INTERNET_ERROR => Find("NoNetwork", "There is no network."),
        UpdateErrorCode.LS_SPACE_NOT_ENOUGH => Find("NoSpace", "There is not enough free storage for the update."),
        UpdateErrorCode.LS_FILE_RELEASE_FAILED => Find("ReleaseFailed", "The installed files could not be unpacked."),
        UpdateErrorCode.LS_PLATFORM_ERROR => Find("PlatformFailed", "The platform reports an error."),
        UpdateErrorCode.LS_TIMEOUT => Find("TimeOut", "The download takes too long."),
        UpdateErrorCode.LS_MD5_NOT_MATCH => Find("WrongFile", "A downloaded file is damaged."),
        UpdateErrorCode.LS_SCRIPT_ERROR => Find("ScriptFailed", "The game's scripts cannot start."),
        UpdateErrorCode.LS_EXTRACT_ERROR => Find("ExtractFailed", "The update could not be unpacked."),
        _ => code.ToString(),
    };

    /// <summary>What the player can do about it.</summary>
    public static string AdviceFor(UpdateErrorCode code) => code switch
    {
        UpdateErrorCode.LS_SPACE_NOT_ENOUGH =>
            $"{Find("FreeSpace", "Delete some files, then come back to this window. The game needs room in")} {Storage}",
        UpdateErrorCode.LS_SD_CARD_UNMOUNT =>
            $"{Find("AllowWriting", "Come back to this window when the game may write to")} {Storage}",
        UpdateErrorCode.LS_FILE_RELEASE_FAILED => Find("InstallAgain", "Please install the game again."),
        UpdateErrorCode.LS_SCRIPT_ERROR => Find("StartLater", "Start the game again later: an update may mend it."),
        UpdateErrorCode.LS_SDK_ERROR => "",
        _ => Find("TryAgain", "Come back to this window to try again."),
    };

    static string Storage => ClientPaths.PersistentPath("");

    static string Find(string key, string text)
    {
        UILoadPanel.FindText(key, ref text!);
        return text;
    }
}
