/*
 * Turns a stored record into an AnimationClip with its tracks, curves and events. Read goes
 * through the fields and hands nested records to ReadTrack, ReadCurve and ReadEvent, which move
 * the same reader on by reference, so each must use up exactly its own record. Fields may come in
 * any order, and missing ones keep defaults; checks that need several fields therefore wait until
 * a record has been read. Data that breaks a rule ends the reading with an AssetFormatException.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Makes clips out of stored data.</summary>
internal static class ClipReader
{
    public static AnimationClip Read(AssetSource source)
    {
        var value = RecordData.Read(source);
        var (length, tracks, mode) = (0f, new List<PoseTrack>(), AnimationWrapMode.Default);
        var curves = new List<(string Path, Type Component, string Property, AnimationCurve? Curve)>();
        var events = new List<AnimationEvent>();
        for (var fields = value.Record(); fields > 0; fields--)
        {
            switch (value.Field())
            {
                case "Length":
                    length = value.Float();
                    break;
                case "Tracks":
                    for (var count = value.List(); count > 0; count--)
                        if (ReadTrack(ref value) is { } track)
                            tracks.Add(track);
                    break;
                case "Curves":
                    for (var count = value.List(); count > 0; count--)
                        curves.Add(ReadCurve(ref value));
                    break;
                case "WrapMode":
                    mode = value.Enum<AnimationWrapMode>();
                    break;
                case "Events":
                    for (var count = value.List(); count > 0; count--)
                        events.Add(ReadEvent(ref value));
                    break;
                default:
                    // The value of an unknown field must still be passed over, or the next field
                    // would be read from the middle of it.
                    value.Skip();
                    break;
            }
        }

        // Put as a denial so that a length that is not a number fails too; 0 is allowed.
        if (!(length >= 0 && float.IsFinite(length)))
            throw new AssetFormatException($"a clip cannot last {length} seconds");
        // The Events setter sorts by time, so the stored order does not matter.
        var clip = new AnimationClip(length, [.. tracks], []) { WrapMode = mode, Events = [.. events] };
        foreach (var (path, component, property, curve) in curves)
            clip.SetCurve(path, component, property, curve);
        return clip;
    }

    static (string Path, Type Component, string Property, AnimationCurve? Curve) ReadCurve(ref ValueReader value)
    {
        // A record that names no component means the Transform; one without a curve gives null,
        // for which SetCurve adds nothing.
        var (path, component, property, curve) = ("", typeof(Transform), "", default(AnimationCurve));
        for (var fields = value.Record(); fields > 0; fields--)
        {
            switch (value.Field())
            {
                case "Path":
                    path = value.Text() ?? "";
                    break;
                case "Component":
                    var name = value.Text() ?? "";
                    component = ComponentType.Find(name)?.Type
                        ?? throw new AssetFormatException($"there is no component {name}");
                    break;
                case "Property":
                    property = value.Text() ?? "";
                    break;
                case "Curve":
                    curve = value.Curve();
                    break;
                default:
                    value.Skip();
                    break;
            }
        }

        return (path, component, property, curve);
    }

    static AnimationEvent ReadEvent(ref ValueReader value)
    {
        // The argument is text or null here, though an event can carry any object.
        var (time, method, argument) = (0f, "", default(string));
        for (var fields = value.Record(); fields > 0; fields--)
        {
            switch (value.Field())
            {
                case "Time":
                    time = value.Float();
                    break;
                case "Method":
                    method = value.Text() ?? "";
                    break;
                case "Argument":
                    argument = value.Text();
                    break;
                default:
                    value.Skip();
                    break;
            }
        }

        return new AnimationEvent(time, method, argument);
    }

    static PoseTrack? ReadTrack(ref ValueReader value)
    {
        var (path, kind, times, numbers) = ("", KeyTrackKind.Position, Array.Empty<float>(), Array.Empty<float>());
        for (var fields = value.Record(); fields > 0; fields--)
        {
            switch (value.Field())
            {
                case "Path":
                    path = value.Text() ?? "";
                    break;
                case "Kind":
                    kind = value.Enum<KeyTrackKind>();
                    break;
                case "Times":
                    times = ReadNumbers(ref value);
                    break;
                case "Values":
                    numbers = ReadNumbers(ref value);
                    break;
                default:
                    value.Skip();
                    break;
            }
        }

        // Rotations have four numbers a key, other kinds three. Two rotation keys thus need 8
        // numbers, and two positions 6.
        var size = kind == KeyTrackKind.Rotation ? 4 : 3;
        if (numbers.Length != times.Length * size)
            throw new AssetFormatException($"{path} has {times.Length} keys, but {numbers.Length} numbers");
        // Times must rise strictly: 0, 0.5, 0.5 is refused.
        for (var i = 1; i < times.Length; i++)
            if (times[i] <= times[i - 1])
                throw new AssetFormatException($"the keys of {path} are out of order");
        // Comes after the count check, so numbers without times are an error and not an empty
        // track.
        if (times.Length == 0)
            return null;
        var values = new Vector4[times.Length];
        for (var i = 0; i < values.Length; i++)
        {
            // The numbers lie key after key: with three a key, key 2 takes those at 6, 7 and 8.
            // The unused fourth part is 0.
            var parts = numbers.AsSpan(i * size, size);
            values[i] = new Vector4(parts[0], parts[1], parts[2], size == 4 ? parts[3] : 0);
        }

        return new KeyTrack(path, kind, times, values);
    }

    static float[] ReadNumbers(ref ValueReader value)
    {
        var numbers = new float[value.List()];
        for (var i = 0; i < numbers.Length; i++)
        {
            numbers[i] = value.Float();
            // Refused here because comparisons with NaN are false, so the check for rising times
            // would let it through.
            if (!float.IsFinite(numbers[i]))
                throw new AssetFormatException($"{numbers[i]} is no number for a clip");
        }

        return numbers;
    }
}
