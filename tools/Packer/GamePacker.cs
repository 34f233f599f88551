namespace Kelmo.Packer;

/// <summary>
/// Turns a game's folder into the installed package and into the files of its resource server. What lies in the output folder
/// is one run, whole: all is made first, and then takes the place of what was there.
/// </summary>
internal sealed class GamePacker(SourceFolder folder, string outputRoot, PackOptions options, TimeProvider? clock = null)
{
    /// <exception cref="AggregateException">All mistakes in the game's files; the output stays as it is.</exception>
    public PackReport Pack()
    {
        using var turn = OutputLock.Take(outputRoot);
        using var run = new PackRun(folder, outputRoot, options, clock ?? TimeProvider.System);
        return run.Pack();
    }
}
