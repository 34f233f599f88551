/*
 * Computes a number for a time from an array of keys. Evaluate folds the time into the keyed range
 * with Wrap, finds the two keys around it with FirstAfter and blends them as a cubic curve in
 * Between. That search relies on the keys being sorted, which the constructor, the Keys setter and
 * AddKey each ensure. Adding and removing build a new array, while SmoothTangents writes into the
 * current one.
 */
namespace Kelmo.Engine;

/// <summary>A number over time, given by keys that are kept sorted by time.</summary>
public sealed class AnimationCurve
{
    Keyframe[] keys;

    public AnimationCurve(params Keyframe[] keys) => this.keys = Sorted(keys);

    /// <summary>
    /// Both ways copy: changing an array that was read or passed in does not touch the curve, so
    /// its order cannot be upset from outside.
    /// </summary>
    public Keyframe[] Keys
    {
        get => (Keyframe[])keys.Clone();
        set => keys = Sorted(value);
    }

    public int Length => keys.Length;

    public AnimationWrapMode PreWrap { get; set; } = AnimationWrapMode.HoldEnd;

    public AnimationWrapMode PostWrap { get; set; } = AnimationWrapMode.HoldEnd;

    public Keyframe this[int index] => KeyAt(index);

    public static AnimationCurve Constant(float start, float end, float value) => Linear(start, value, end, value);

    /// <summary>
    /// Equal times would divide by zero, so they get slope 0. Times in reverse order give the same
    /// slope, and the constructor sorts the keys.
    /// </summary>
    public static AnimationCurve Linear(float startTime, float startValue, float endTime, float endValue)
    {
        var slope = startTime == endTime ? 0 : (endValue - startValue) / (endTime - startTime);
        return new AnimationCurve(
            new Keyframe(startTime, startValue, slope, slope),
            new Keyframe(endTime, endValue, slope, slope));
    }

    /// <summary>
    /// The short Keyframe constructor leaves the tangents at 0, so the curve is flat at both ends:
    /// from 0 to 1 it has reached 0.15625 after a quarter of the time.
    /// </summary>
    public static AnimationCurve EaseInOut(float startTime, float startValue, float endTime, float endValue) =>
        new(new Keyframe(startTime, startValue), new Keyframe(endTime, endValue));

    public float Evaluate(float time)
    {
        if (keys.Length == 0)
            return 0;
        if (keys.Length == 1)
            return keys[0].Value;

        time = Wrap(time);
        var next = FirstAfter(time);
        // A time before the first key, or NaN, finds index 0; a time at or after the last key
        // finds the array's length.
        if (next == 0)
            return keys[0].Value;
        return next == keys.Length ? keys[^1].Value : Between(keys[next - 1], keys[next], time);
    }

    public int AddKey(Keyframe key)
    {
        var index = FirstAfter(key.Time);
        keys = [.. keys[..index], key, .. keys[index..]];
        return index;
    }

    public int AddKey(float time, float value)
    {
        var index = AddKey(new Keyframe(time, value));
        // Weight 0 takes the mean of the slopes on both sides. The neighbours keep their own
        // tangents.
        SmoothTangents(index, 0);
        return index;
    }

    /// <summary>
    /// The result can differ from the old index, since the new time decides the place. A bad index
    /// throws before anything has changed.
    /// </summary>
    public int MoveKey(int index, Keyframe key)
    {
        RemoveKey(index);
        return AddKey(key);
    }

    public void RemoveKey(int index)
    {
        CheckIndex(index);
        keys = [.. keys[..index], .. keys[(index + 1)..]];
    }

    public Keyframe KeyAt(int index)
    {
        CheckIndex(index);
        return keys[index];
    }

    public Keyframe GetItem(int index) => KeyAt(index);

    /// <summary>Leans toward the slope from the key before with weight -1, to the key after with 1.</summary>
    public void SmoothTangents(int index, float weight)
    {
        CheckIndex(index);
        if (keys.Length < 2)
            return;
        // An end key has one neighbour, so that slope serves for both sides. With slopes 1 and 3,
        // weight 0 gives 2, weight -1 gives 1 and weight 1 gives 3.
        var before = index > 0 ? Slope(keys[index - 1], keys[index]) : Slope(keys[0], keys[1]);
        var after = index < keys.Length - 1 ? Slope(keys[index], keys[index + 1]) : before;
        var tangent = before + (after - before) * (0.5f + weight / 2);
        keys[index].InTangent = tangent;
        keys[index].OutTangent = tangent;
    }

    public bool Equals(AnimationCurve? other) => other is not null
        && PreWrap == other.PreWrap
        && PostWrap == other.PostWrap
        && keys.AsSpan().SequenceEqual(other.keys, KeyComparer.Instance);

    public override bool Equals(object? other) => Equals(other as AnimationCurve);

    /// <summary>
    /// Leaves out the wrap modes that Equals compares; equal curves still get equal hashes.
    /// Changing keys changes the hash, so a curve used as a dictionary key must stay as it is.
    /// </summary>
    public int HashCode()
    {
        var hash = new HashCode();
        foreach (var key in keys)
            hash.Add(KeyComparer.Instance.GetHashCode(key));
        return hash.ToHashCode();
    }

    public override int GetHashCode() => HashCode();

    static float Slope(Keyframe from, Keyframe to) =>
        from.Time == to.Time ? 0 : (to.Value - from.Value) / (to.Time - from.Time);

    /// <summary>
    /// OrderBy is stable: keys with the same time stay in the order given.
    /// </summary>
    static Keyframe[] Sorted(Keyframe[] keys) => [.. keys.OrderBy(key => key.Time)];

    static float Between(in Keyframe from, in Keyframe to, float time)
    {
        // Evaluate passes keys with from.Time <= time < to.Time, so the length is above 0.
        var length = to.Time - from.Time;
        if (!float.IsFinite(from.OutTangent) || !float.IsFinite(to.InTangent))
            return from.Value;

        var u = (time - from.Time) / length;
        var fromIsWeighted = (from.WeightedMode & WeightedMode.Out) != 0;
        var toIsWeighted = (to.WeightedMode & WeightedMode.In) != 0;
        // With handles at one and two thirds, time runs evenly along the segment and u is already
        // the curve parameter. Other weights bend time, so ParameterAt has to search for it.
        if (!fromIsWeighted && !toIsWeighted)
            return Bezier(from, to, u, 1f / 3, 1f / 3, length);

        var outWeight = fromIsWeighted ? Math.Clamp(from.OutWeight, 0, 1) : 1f / 3;
        var inWeight = toIsWeighted ? Math.Clamp(to.InWeight, 0, 1) : 1f / 3;
        return Bezier(from, to, ParameterAt(u, outWeight, 1 - inWeight), outWeight, inWeight, length);
    }

    static float Bezier(in Keyframe from, in Keyframe to, float u, float outWeight, float inWeight, float length)
    {
        var first = from.Value + from.OutTangent * outWeight * length;
        var second = to.Value - to.InTangent * inWeight * length;
        return Cubic(from.Value, first, second, to.Value, u);
    }

    static float Cubic(float a, float b, float c, float d, float u)
    {
        var rest = 1 - u;
        return rest * rest * rest * a + 3 * rest * rest * u * b + 3 * rest * u * u * c + u * u * u * d;
    }

    // With weights between 0 and 1 time never runs backwards along the segment, so halving finds the one place.
    static float ParameterAt(float time, float first, float second)
    {
        // 24 halvings leave an interval of about 6e-8, close to what a float can tell apart near
        // 1.
        float low = 0, high = 1;
        for (var step = 0; step < 24; step++)
        {
            var middle = (low + high) / 2;
            if (Cubic(0, first, second, 1, middle) < time)
                low = middle;
            else
                high = middle;
        }

        return (low + high) / 2;
    }

    float Wrap(float time)
    {
        var start = keys[0].Time;
        var length = keys[^1].Time - start;
        // A time exactly on the last key is not wrapped, so a looping curve still reaches its last
        // value there.
        var mode = time < start ? PreWrap : time > keys[^1].Time ? PostWrap : AnimationWrapMode.HoldEnd;
        if (length <= 0 || !float.IsFinite(time) || mode is not (AnimationWrapMode.Loop or AnimationWrapMode.PingPong))
            return time;

        // For keys from 1 to 3, time 3.5 gives loops 1 and rest 0.5: Loop reads at 1.5, PingPong
        // at 2.5. Time 0.5 gives loops -1 and rest 1.5; its remainder is -1, hence the test
        // against 0 and not 1.
        var loops = MathF.Floor((time - start) / length);
        var rest = time - start - loops * length;
        var isBackwards = mode == AnimationWrapMode.PingPong && loops % 2 != 0;
        return start + (isBackwards ? length - rest : rest);
    }

    /// <summary>
    /// Binary search for the first key later than the time; equal times count as before it. Times
    /// 0, 1, 1, 2 with time 1 give 3, so a new key lands behind those of the same time.
    /// </summary>
    int FirstAfter(float time)
    {
        int low = 0, high = keys.Length;
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (keys[middle].Time <= time)
                low = middle + 1;
            else
                high = middle;
        }

        return low;
    }

    void CheckIndex(int index)
    {
        if ((uint)index >= (uint)keys.Length)
            throw new ArgumentOutOfRangeException(nameof(index), index, "The curve has no such key.");
    }

    sealed class KeyComparer : IEqualityComparer<Keyframe>
    {
        public static readonly KeyComparer Instance = new();

        public bool Equals(Keyframe left, Keyframe right) => Parts(left) == Parts(right);

        public int GetHashCode(Keyframe key) => Parts(key).GetHashCode();

        static (float, float, float, float, float, float, WeightedMode) Parts(Keyframe key) =>
            (key.Time, key.Value, key.InTangent, key.OutTangent, key.InWeight, key.OutWeight, key.WeightedMode);
    }
}
