namespace Kelmo;

/// <summary>
/// Cuts the version server's answer into its sections. A missing one raises an <see cref="InvalidDataException"/>.
/// </summary>
public static class StringSliceUtil
{
    public static string ExtractFirstSection(string answer) => Extract(answer, "[version-json>>", "<<version-json]");

    public static string ExtractSecondSection(string answer) => Extract(answer, "[version-lua>>", "<<version-lua]");

    static string Extract(string answer, string startMarker, string endMarker)
    {
        var start = answer.IndexOf(startMarker, StringComparison.Ordinal) + startMarker.Length;
        var end = start < startMarker.Length ? -1 : answer.IndexOf(endMarker, start, StringComparison.Ordinal);
        return end >= 0
            ? answer[start..end]
            : throw new InvalidDataException($"The answer has no section {startMarker}");
    }
}
