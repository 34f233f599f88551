namespace Kelmo;

/// <summary>The end of a download of many files; the list names files where the caller has one.</summary>
public delegate void DownloadAllComplete(DownloadResult isSuccess, IReadOnlyList<string>? file_list);
