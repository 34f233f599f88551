namespace Kelmo.Packer;

/// <summary>A mistake in a file of the game, for the person who wrote it.</summary>
internal sealed class SourceException(string file, int line, string message)
    : Exception(line > 0 ? $"{file}({line}): {message}" : $"{file}: {message}")
{
    /// <summary>Goes on behind a file with a mistake, so that all are told at once.</summary>
    /// <exception cref="AggregateException">All mistakes.</exception>
    public static void ForAll(IEnumerable<string> files, Action<string> read)
    {
        var mistakes = new List<SourceException>();
        foreach (var file in files)
        {
            try
            {
                read(file);
            }
            catch (Exception exception) when (exception is not OutOfMemoryException)
            {
                mistakes.AddRange(In(file, exception));
            }
        }

        if (mistakes.Count > 0)
            throw new AggregateException(mistakes);
    }

    /// <summary>Libraries report odd files by whatever their code runs into.</summary>
    public static IEnumerable<SourceException> In(string file, Exception exception) => exception switch
    {
        SourceException mistake => [mistake],
        AggregateException several => several.InnerExceptions.SelectMany(inner => In(file, inner)),
        _ => [new SourceException(file, 0, $"it cannot be packed: {exception.Message}")],
    };
}
