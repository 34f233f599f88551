namespace Kelmo;

/// <summary>Who fetches the files of the download queue.</summary>
public enum DownloadMode
{
    /// <summary>Urgent files only, always from the main address.</summary>
    Download_ThreadPool = 0,

    /// <summary>
    /// One pool for urgent files and one for the background; a second attempt goes to the backup address.
    /// </summary>
    Download_ThreadManual = 1,
}
