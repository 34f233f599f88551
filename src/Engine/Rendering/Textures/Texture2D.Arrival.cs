namespace Kelmo.Engine;

/// <content>Pictures that another thread has prepared.</content>
public sealed partial class Texture2D
{
    const int PartSize = 1 << 20;

    (int Level, int Row) sent;

    /// <summary>Graphics memory has its final size: other pixels take the place of the old ones there.</summary>
    bool hasStorage;

    /// <param name="allLevels">From <see cref="LevelsOf"/>; they are the texture's own from now on.</param>
    internal Texture2D(Picture[] allLevels) : this(allLevels[0], mipChain: true) =>
        (levels, levelsAreOwn) = (allLevels, true);

    internal long SizeInGraphicsMemory => (long)Width * Height * Picture.BytesPerPixel(Format) * (hasMips ? 4 : 3) / 3;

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
        var target = Handle(device);
        if (!hasStorage)
        {
            if (!HasRoom(device, target, SizeInGraphicsMemory))
                return true;
            target.Size = SizeInGraphicsMemory;
            device.TakeStorage(target, MipCount, Width, Height, Formats.Of(Format));
            hasStorage = true;
            return false;
        }

        var level = Level(sent.Level);
        var rows = Math.Min(Math.Max(PartSize / (level.Bytes.Length / level.Height), 1), level.Height - sent.Row);
        SendRows(device, target, sent.Level, sent.Row, rows);
        sent = sent.Row + rows < level.Height ? (sent.Level, sent.Row + rows) : (sent.Level + 1, 0);
        if (sent.Level < MipCount)
            return false;

        // They can be made again.
        Array.Clear(levels, 1, levels.Length - 1);
        (isChanged, levelsAreOwn) = (false, false);
        return true;
    }

    void SendRows(GraphicsDevice device, GpuHandle target, int mip, int first, int count)
    {
        var level = Level(mip);
        var length = level.Bytes.Length / level.Height;
        device.SetRows(
            target, mip, first, level.Width, count, Formats.Of(Format), level.Bytes.AsSpan(first * length, count * length));
    }
}
