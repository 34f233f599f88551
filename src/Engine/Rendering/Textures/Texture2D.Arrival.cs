namespace Kelmo.Engine;

/// <content>Pictures that another thread has prepared.</content>
public sealed partial class Texture2D
{
    const int PartSize = 1 << 20;

    (int Level, int Row) sent;

    /// <param name="allLevels">From <see cref="LevelsOf"/>; they are the texture's own from now on.</param>
    internal Texture2D(Picture[] allLevels) : this(allLevels[0], mipChain: true) =>
        (levels, levelsAreOwn) = (allLevels, true);

    /// <summary>The picture and its mip levels. Any thread.</summary>
    internal static Picture[] LevelsOf(Picture picture)
    {
        var levels = new List<Picture> { picture };
        while (levels[^1] is { Width: > 1 } or { Height: > 1 })
            levels.Add(levels[^1].Half());
        return [.. levels];
    }

    /// <summary>True once graphics memory holds it all.</summary>
    internal bool SendPart(GraphicsDevice device)
    {
        var (target, level, format) = (Handle(device), Level(sent.Level), Formats.Of(Format));
        if (sent.Row == 0)
            device.SetPixels(target, -1, sent.Level, level.Width, level.Height, format, []);
        var length = level.Bytes.Length / level.Height;
        var rows = Math.Min(Math.Max(PartSize / length, 1), level.Height - sent.Row);
        device.SetRows(
            target, sent.Level, sent.Row, level.Width, rows, format, level.Bytes.AsSpan(sent.Row * length, rows * length));
        sent.Row += rows;
        if (sent.Row == level.Height)
            sent = (sent.Level + 1, 0);
        if (sent.Level < MipCount)
            return false;
        target.Size = SizeInGraphicsMemory;
        isChanged = false;
        return true;
    }
}
