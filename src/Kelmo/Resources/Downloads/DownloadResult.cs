namespace Kelmo;

/// <summary>How the download of one file ended.</summary>
public enum DownloadResult
{
    UNHANDLE = 0,
    SUCCESS = 1,
    FAILED = 2,
    TIME_OUT = 3,
    MD5_NOT_MATCH = 4,
}
