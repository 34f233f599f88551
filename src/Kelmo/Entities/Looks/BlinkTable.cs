using System.Globalization;

namespace Kelmo;

/// <summary>How bright an entity is at certain frames of a blink. In between it changes evenly, at first from 1.</summary>
sealed class BlinkTable
{
    public static readonly BlinkTable Empty = new([], []);

    static readonly Setting<string> chosenFrames = new("BlinkFrames", "");
    static readonly Setting<string> chosenValues = new("BlinkValues", "");

    readonly float[] frames;
    readonly float[] values;

    BlinkTable(float[] frames, float[] values) => (this.frames, this.values) = (frames, values);

    /// <summary>In frames.</summary>
    public int Length => frames is [.., var last] ? (int)last : 0;

    /// <summary>Empty, after a warning, unless there are as many frames as values, in order and none below 0.</summary>
    public static BlinkTable OfPackage()
    {
        var (frames, values) = (Numbers(chosenFrames), Numbers(chosenValues));
        var isOrdered = frames.Zip(frames.Skip(1)).All(static pair => pair.First <= pair.Second);
        if (frames.Length > 0 && frames.Length == values.Length && isOrdered && frames.Concat(values).All(float.IsPositive))
            return new BlinkTable(frames, values);
        ClientLog.Warning(
            "Nobody blinks: BlinkFrames is \"{0}\", BlinkValues is \"{1}\".", chosenFrames.Value, chosenValues.Value);
        return Empty;
    }

    public float BrightnessAt(int frame)
    {
        var next = Array.FindIndex(frames, key => key > frame);
        if (next < 0)
            return values[^1];
        var (start, before) = next > 0 ? (frames[next - 1], values[next - 1]) : (0, 1);
        return float.Lerp(before, values[next], (frame - start) / (frames[next] - start));
    }

    static float[] Numbers(string text)
    {
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return Array.ConvertAll(parts, static part =>
            float.TryParse(part, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : -1);
    }
}
