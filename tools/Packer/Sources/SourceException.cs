namespace Kelmo.Packer;

/// <summary>A mistake in a file of the game, for the person who wrote it.</summary>
internal sealed class SourceException(string file, int line, string message)
    : Exception(line > 0 ? $"{file}({line}): {message}" : $"{file}: {message}");
