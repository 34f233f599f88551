namespace Kelmo;

/// <summary>How long a download may wait for the first answer, for the next piece of it, and for the end.</summary>
internal readonly record struct DownloadLimits(TimeSpan Answer, TimeSpan Piece, TimeSpan Whole);
