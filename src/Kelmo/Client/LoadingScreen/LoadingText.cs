/*
 * Supplies the wording of the loading screen and of its error messages. A property hands its
 * default text to Find, which asks UILoadPanel.FindText for an entry of the script table and
 * returns that entry or the default. Nothing is stored here, so a text can change between two
 * reads: UILoadPanel.Build runs the package's text script first, and what is read before that
 * comes out as the default unless the table exists already. OfError and AdviceFor turn an update
 * error into what went wrong and what to do next.
 */
using System.Runtime.CompilerServices;

namespace Kelmo;

/// <summary>
/// What the loading screen says by itself. The package's table of texts may say it otherwise, under the names of these
/// properties.
/// </summary>
internal static class LoadingText
{
    /// <summary>
    /// The script that RunTexts runs has to fill a script table of exactly this name, since
    /// FindText asks for it on each read.
    /// </summary>
    public const string Table = "LoadingText";

    public static string Start => Find("Starting");
    public static string Hint => Find("");
    public static string FirstRun => Find("Getting ready for the first time");
    public static string AskingServer => Find("Looking for updates");
    public static string PreparingDownload => Find("Getting ready to download");
    public static string ConfirmingDownload => Find("Waiting for your answer");
    public static string Downloading => Find("Downloading");
    public static string Downloaded => Find("");
    public static string Total => Find("MB of");
    public static string Speed => Find("MB,");
    public static string SpeedUnit => Find("KB/s");
    public static string Unpacking => Find("Unpacking");
    public static string Finishing => Find("Nearly there");
    public static string RestartNotice => Find("The update is complete. The game has to start again.");

    public static string Confirm => Find("OK");
    public static string Cancel => Find("Cancel");
    public static string PrivacyQuestion => Find("Do you accept the privacy terms of this game?");
    /// <summary>
    /// AskForDownload sets the size between this text and DownloadSizeEnd, with a blank on either
    /// side. Neither is a sentence of its own, so a translation has to fit both halves around the
    /// number.
    /// </summary>
    public static string DownloadSize => Find("Download");
    public static string DownloadSizeEnd => Find("MB now?");
    public static string ClearCache => Find("Repair the game");
    public static string ClearCacheQuestion =>
        Find("All downloaded files are deleted and fetched again. Go on?");

    public static string AppUpdateTitle => Find("");
    public static string AppUpdateConfirm => Find("Update");
    public static string AppUpdateCancel => Find("Later");
    public static string AppUpdateOptional => Find("There is a new version of the game.");
    /// <summary>
    /// Serves two places: the forced update dialog and, through OfError, LS_SDK_ERROR. One entry in
    /// the table changes both.
    /// </summary>
    public static string AppUpdateForced => Find("This version of the game is too old.");

    public static string ErrorCode => Find("Error");

    public static string DownloadFailed => Find("A file could not be downloaded.");
    public static string WrongConfiguration => Find("The server does not know this version.");
    public static string NoAnswer => Find("The server does not answer.");
    public static string WrongParameter => Find("The server does not understand the game.");
    public static string Cancelled => Find("The game cannot start without the update.");
    public static string ServerUpdates => Find("The server is being updated. Please try again soon.");
    public static string NoStorage => Find("There is no storage to write to.");
    public static string NoNetwork => Find("There is no network.");
    public static string NoSpace => Find("There is not enough free storage for the update.");
    public static string ReleaseFailed => Find("The installed files could not be unpacked.");
    public static string PlatformFailed => Find("The platform reports an error.");
    public static string TimeOut => Find("The download takes too long.");
    public static string WrongFile => Find("A downloaded file is damaged.");
    public static string ScriptFailed => Find("The game's scripts cannot start.");
    public static string ExtractFailed => Find("The update could not be unpacked.");

    /// <summary>
    /// Ends without a full stop because AdviceFor appends the storage path; AllowWriting is built
    /// the same way.
    /// </summary>
    public static string FreeSpace => Find("Delete some files, then come back to this window. The game needs room in");
    public static string AllowWriting => Find("Come back to this window when the game may write to");
    public static string InstallAgain => Find("Please install the game again.");
    public static string StartLater => Find("Start the game again later: an update may mend it.");
    public static string TryAgain => Find("Come back to this window to try again.");

    /// <summary>
    /// A code without a case of its own shows its enum name, so a new code still gives the player
    /// something to report. AdviceFor has to be looked at as well when a code is added: there the
    /// fallback is TryAgain, which promises that coming back to the window helps.
    /// </summary>
    public static string OfError(UpdateErrorCode code) => code switch
    {
        UpdateErrorCode.LS_FILE_DOWNLOAD_ERROR => DownloadFailed,
        UpdateErrorCode.LS_CONFIG_DIFF_FILE_ERROR => WrongConfiguration,
        UpdateErrorCode.LS_SDK_ERROR => AppUpdateForced,
        UpdateErrorCode.LS_CONFIG_FILE_ERROR => NoAnswer,
        UpdateErrorCode.LS_CONFIG_PARAMETER_ERROR => WrongParameter,
        UpdateErrorCode.LS_USER_CANCEL_UPDATE => Cancelled,
        UpdateErrorCode.LS_SERVER_IS_UPDATING => ServerUpdates,
        UpdateErrorCode.LS_SD_CARD_UNMOUNT => NoStorage,
        UpdateErrorCode.LS_NO_INTERNET_ERROR => NoNetwork,
        UpdateErrorCode.LS_SPACE_NOT_ENOUGH => NoSpace,
        UpdateErrorCode.LS_FILE_RELEASE_FAILED => ReleaseFailed,
        UpdateErrorCode.LS_PLATFORM_ERROR => PlatformFailed,
        UpdateErrorCode.LS_TIMEOUT => TimeOut,
        UpdateErrorCode.LS_MD5_NOT_MATCH => WrongFile,
        UpdateErrorCode.LS_SCRIPT_ERROR => ScriptFailed,
        UpdateErrorCode.LS_EXTRACT_ERROR => ExtractFailed,
        _ => code.ToString(),
    };

    /// <summary>What the player can do about it.</summary>
    public static string AdviceFor(UpdateErrorCode code) => code switch
    {
        UpdateErrorCode.LS_SPACE_NOT_ENOUGH => $"{FreeSpace} {Storage}",
        UpdateErrorCode.LS_SD_CARD_UNMOUNT => $"{AllowWriting} {Storage}",
        UpdateErrorCode.LS_FILE_RELEASE_FAILED => InstallAgain,
        UpdateErrorCode.LS_SCRIPT_ERROR => StartLater,
        UpdateErrorCode.LS_SDK_ERROR => "",
        _ => TryAgain,
    };

    /// <summary>
    /// Read again for each advice, so that the path shown is the one in use at that moment.
    /// </summary>
    static string Storage => ClientPaths.PersistentPath("");

    /// <summary>
    /// The compiler fills in the key with the name of the calling member: Speed, for example, calls
    /// Find("MB,") and so looks up "Speed". Renaming a property therefore changes its key, and a
    /// table that still has the old name is no longer heard.
    /// </summary>
    static string Find(string text, [CallerMemberName] string key = "")
    {
        // FindText overwrites the text only when the table has an entry and otherwise leaves the
        // default in place, so the result is not null. That also covers a missing script host or
        // table. Each miss writes a line to the log.
        UILoadPanel.FindText(key, ref text!);
        return text;
    }
}
