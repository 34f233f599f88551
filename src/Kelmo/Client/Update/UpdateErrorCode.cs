namespace Kelmo;

/// <summary>Why an update ended. The loading screen shows the number.</summary>
public enum UpdateErrorCode
{
    LS_FILE_DOWNLOAD_ERROR = 100,

    /// <summary>The server refuses this client's configuration.</summary>
    LS_CONFIG_DIFF_FILE_ERROR = 101,

    /// <summary>The client itself must be replaced.</summary>
    LS_SDK_ERROR = 102,

    /// <summary>The version server does not answer.</summary>
    LS_CONFIG_FILE_ERROR = 103,

    LS_CONFIG_PARAMETER_ERROR = 104,
    LS_USER_CANCEL_UPDATE = 200,
    LS_SERVER_IS_UPDATING = 201,
    LS_SD_CARD_UNMOUNT = 300,
    LS_NO_INTERNET_ERROR = 301,
    LS_SPACE_NOT_ENOUGH = 302,
    LS_FILE_RELEASE_FAILED = 500,
    LS_PLATFORM_ERROR = 600,
    LS_TIMEOUT = 700,
    LS_MD5_NOT_MATCH = 701,

    /// <summary>The main script ends in an error before it has a game.</summary>
    LS_SCRIPT_ERROR = 800,
    LS_EXTRACT_ERROR = 900,
}
