namespace Kelmo.Packer;

/// <summary>
/// A file whose contents differ from the last run's gets a higher version, and so does one that is no longer a download:
/// players of earlier releases lack it.
/// </summary>
internal sealed class VersionNumbers(PackState state, GameFile game, TimeProvider clock)
{
    static readonly DateTime FirstDay = new(2020, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// Seconds: clients take the higher version for the newer file, also when the last state is lost or another machine
    /// has packed before. Above all that the state knows, whatever the clock says: update archives go by it.
    /// </summary>
    readonly int next = state.Files.Values.Select(static file => file.Version).Concat(state.Releases.Values)
        .Select(static version => version + 1).Append((int)(clock.GetUtcNow().UtcDateTime - FirstDay).TotalSeconds).Max();

    public PackedFile Number(string path, PackedFile file)
    {
        var isDownload = !game.IsInPackage(path);
        var isKnown = state.Files.GetValueOrDefault(path) is { } last && last.Md5 == file.Md5 && (isDownload || !last.IsDownload);
        return file with { Version = isKnown ? state.Files[path].Version : next, IsDownload = isDownload };
    }
}
