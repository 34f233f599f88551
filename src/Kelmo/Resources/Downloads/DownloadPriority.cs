namespace Kelmo;

/// <summary>The lower, the sooner. Below <see cref="DownloadPRI_VeryLow"/> counts as urgent.</summary>
public enum DownloadPriority
{
    DownloadPRI_Necessary = 0,
    DownloadPRI_Superlative = 1,
    DownloadPRI_Superlative_Sync = 2,
    DownloadPRI_Layout = 3,
    DownloadPRI_High = 4,
    DownloadPRI_Common = 5,
    DownloadPRI_Low = 6,
    DownloadPRI_VeryLow = 7,
    DownloadPRI_Bottom = 8,
    DownloadPRI_Max = 9,
}
