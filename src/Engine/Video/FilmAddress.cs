namespace Kelmo.Engine;

/// <summary>Where a film is read from.</summary>
/// <param name="Source">As ffmpeg takes it.</param>
/// <param name="Protocols">What ffmpeg may speak to get there, and nothing else.</param>
internal sealed record FilmAddress(string Source, string Protocols)
{
    const string LocalFile = "file://";
    const string Web = "http,https,tcp,tls";

    /// <summary>
    /// Null where no film may be shown from. Callers put a path behind the prefix of local files as it is, escape it first,
    /// or leave the prefix out.
    /// </summary>
    public static FilmAddress? Find(string address)
    {
        if (IsWeb(address))
            return new FilmAddress(address, Web);
        var find = Runtime.Current.Program.FindFilm;
        var path = address;
        if (address.StartsWith(LocalFile, StringComparison.OrdinalIgnoreCase))
        {
            path = address[LocalFile.Length..];
            if (!File.Exists(find(path)))
                path = Uri.UnescapeDataString(path);
        }

        return find(path) is { } file ? new FilmAddress("file:" + Path.GetFullPath(file), "file") : null;
    }

    static bool IsWeb(string address) => address.StartsWith("http://", StringComparison.OrdinalIgnoreCase)
        || address.StartsWith("https://", StringComparison.OrdinalIgnoreCase);
}
