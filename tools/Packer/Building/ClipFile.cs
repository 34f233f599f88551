/*
 * Turns the animations of a glTF model into clips and one controller with a state for each clip.
 * Add writes the controller first and then the clips; ids made from path and clip name tie them
 * together. For a clip, each channel becomes a Track through Keys and LinearKeys, StartOf finds
 * how much idle time to cut off the front, and WriteTrack writes the keys shifted by that much.
 * Positions and scales are converted with the same unit factors that Drawing uses for the model at
 * rest.
 */
using System.Numerics;
using Kelmo.Engine;
using SharpGLTF.Schema2;
using Animation = SharpGLTF.Schema2.Animation;
using Node = SharpGLTF.Schema2.Node;

namespace Kelmo.Packer;

/// <summary>The clips of a model file, and the controller that plays each by name.</summary>
internal static class ClipFile
{
    /// <summary>
    /// Part of the controller's asset id: whoever refers to the controller must use this same word.
    /// </summary>
    public const string Controller = "controller";

    /// <summary>A state without a clip, in which the model stands still.</summary>
    const string EmptyState = "empty";

    const int StepsPerSecond = 30;

    /// <summary>In seconds.</summary>
    const float LongestFrame = 0.1f;

    /// <summary>Each with the parameter that makes its states begin again at their end.</summary>
    static readonly (string Name, string LoopParameter)[] Layers = [("base", "loop"), ("upper", "loop_upper")];

    /// <summary>
    /// The numbers are written into the clips, so they belong to the stored format and must keep
    /// their values.
    /// </summary>
    enum TrackKind
    {
        Position = 0,
        Rotation = 1,
        Scale = 2,
    }

    public static void Add(BundleWriter bundle, string path, GltfModel model)
    {
        // The order is binding: WriteState writes a clip's index here as the number of its
        // reference.
        var clips = model.Clips.ToArray();
        bundle.Add(Path.GetFileNameWithoutExtension(path), AssetKind.Controller, AssetIds.Of(path, Controller),
            BuildController(clips),
            [.. clips.Select(clip => new AssetReference("", AssetIds.Of(path, ClipPart(clip))))]);
        foreach (var clip in clips)
            bundle.Add(clip.Name, AssetKind.Clip, AssetIds.Of(path, ClipPart(clip)), BuildClip(clip, model));
    }

    /// <summary>
    /// The prefix keeps a clip that is itself called "controller" from getting the controller's id.
    /// </summary>
    static string ClipPart(Animation clip) => "clip " + clip.Name;

    static byte[] BuildController(Animation[] clips) => RecordData.ToArray(value => value.Record(2, () =>
    {
        value.Field("Parameters");
        value.List(Layers.Length, () =>
        {
            foreach (var (_, parameter) in Layers)
                value.Record(2, () =>
                {
                    value.Field("Name");
                    value.Text(parameter);
                    value.Field("Kind");
                    value.Text("Bool");
                });
        });
        value.Field("Layers");
        value.List(Layers.Length, () =>
        {
            foreach (var (name, parameter) in Layers)
                WriteLayer(value, name, parameter, clips);
        });
    }));

    /// <summary>
    /// Both layers hold the same states in a different order. With the clips walk and run, the base
    /// has walk, run, empty and the upper layer empty, walk, run.
    /// </summary>
    static void WriteLayer(ValueWriter value, string name, string loop, Animation[] clips) => value.Record(2, () =>
    {
        value.Field("Name");
        value.Text(name);
        value.Field("States");
        value.List(clips.Length + 1, () =>
        {
            // A layer starts in its first state; the upper one must not cover the base.
            if (name != Layers[0].Name)
                WriteState(value, EmptyState, loop, -1);
            for (var i = 0; i < clips.Length; i++)
                WriteState(value, clips[i].Name, loop, i);
            if (name == Layers[0].Name)
                WriteState(value, EmptyState, loop, -1);
        });
    });

    /// <summary>
    /// A clip below 0 means none. Such a state has its name as only field, and the count given to
    /// Record has to match the fields that follow.
    /// </summary>
    static void WriteState(ValueWriter value, string name, string loop, int clip) => value.Record(clip < 0 ? 1 : 3, () =>
    {
        value.Field("Name");
        value.Text(name);
        if (clip < 0)
            return;
        value.Field("Clip");
        value.Asset(clip);
        value.Field("LoopParameter");
        value.Text(loop);
    });

    static byte[] BuildClip(Animation clip, GltfModel model) => RecordData.ToArray(value => value.Record(2, () =>
    {
        // One track for each channel, in the same order, because Zip pairs them again below.
        var tracks = clip.Channels.Select(channel => Keys(channel, model)).ToArray();
        var start = StartOf(clip, tracks);
        value.Field("Length");
        // Shortened by as much as the keys are moved: a clip that lasts 2 seconds and starts at
        // 0.5 gets a length of 1.5.
        value.Number((double)(clip.Duration - start));
        value.Field("Tracks");
        value.List(tracks.Length, () =>
        {
            foreach (var (channel, track) in clip.Channels.Zip(tracks))
                WriteTrack(value, PathOf(channel.TargetNode, model), track, start);
        });
    }));

    /// <summary>
    /// Many programs count frames from 1, or cut a clip out of a long one: the time before would hold up each repetition. A long
    /// pause before keys that somebody set by hand is meant.
    /// </summary>
    static float StartOf(Animation clip, Track[] tracks)
    {
        // The earliest key of all tracks, so that they move together; 0 when there are no keys.
        var first = tracks.SelectMany(static track => track.Times).DefaultIfEmpty().Min();
        // Sampled keys from 1 to 3 seconds are moved to begin at 0. The same span with two keys
        // set by hand stays, as its first key lies beyond LongestFrame and no track is sampled.
        var isMeant = first > LongestFrame && !Array.Exists(tracks, static track => track.IsSampled);
        // If the first key is also the end, cutting would leave a clip of length 0, so nothing is
        // cut.
        return isMeant || first == clip.Duration ? 0 : first;
    }

    /// <summary>Linear between its keys; the path leads from the animated root to the node.</summary>
    static void WriteTrack(ValueWriter value, string path, Track track, float start) => value.Record(4, () =>
    {
        value.Field("Path");
        value.Text(path);
        value.Field("Kind");
        value.Number((long)track.Kind);
        value.Field("Times");
        value.Numbers(Ascending([.. track.Times.Select(time => time - start)]));
        value.Field("Values");
        value.Numbers(track.Values);
    });

    static Track Keys(AnimationChannel channel, GltfModel model)
    {
        // A position is measured in the units of the parent. A scale also has to make up for a
        // change of units between parent and node: with 2 above and 4 for the node, 1 becomes 0.5.
        // Drawing.Place reckons alike; change both together, or animated nodes no longer fit their
        // place at rest.
        var (above, own) = (model.Units.Of(model.ParentOf(channel.TargetNode)), model.Units.Of(channel.TargetNode));
        // A channel of another sort, such as morph weights, gives an empty track, which keeps
        // tracks and channels paired.
        return channel.TargetNodePath switch
        {
            PropertyPath.translation =>
                Keys(channel.GetTranslationSampler(), TrackKind.Position, key => Flat(GltfModel.Turned(key) * above)),
            PropertyPath.scale => Keys(channel.GetScaleSampler(), TrackKind.Scale, key => Flat(key * above / own)),
            PropertyPath.rotation => Keys(channel.GetRotationSampler(), TrackKind.Rotation, static key =>
            {
                var turned = GltfModel.Turned(key);
                return [turned.X, turned.Y, turned.Z, turned.W];
            }),
            _ => new Track(TrackKind.Position, [], [], IsSampled: false),
        };
    }

    /// <summary>
    /// Curves never count as sampled: LinearKeys has cut them into small steps itself, so the
    /// distance of their keys says nothing about the file. For others the first two keys decide.
    /// </summary>
    static Track Keys<T>(IAnimationSampler<T> sampler, TrackKind kind, Func<T, float[]> flat)
    {
        var keys = LinearKeys(sampler).ToArray();
        return new Track(kind, [.. keys.Select(static key => key.Key)], [.. keys.SelectMany(key => flat(key.Value))],
            sampler.InterpolationMode != AnimationInterpolationMode.CUBICSPLINE
            && keys.Length > 1 && keys[1].Key - keys[0].Key <= LongestFrame);
    }

    /// <summary>Of two keys at one time the first comes a moment before.</summary>
    static float[] Ascending(float[] times)
    {
        // Works in the given array, which WriteTrack has just made. The times 0, 1, 1 become 0,
        // the next smaller float below 1, and 1, so the jump stays but no two neighbours are
        // equal.
        for (var i = 1; i < times.Length; i++)
            if (times[i] == times[i - 1])
                times[i - 1] = MathF.BitDecrement(times[i]);
        return times;
    }

    /// <summary>Jumps become two keys at one time, curves many small steps.</summary>
    public static IEnumerable<(float Key, T Value)> LinearKeys<T>(IAnimationSampler<T> sampler)
    {
        if (sampler.InterpolationMode == AnimationInterpolationMode.CUBICSPLINE)
        {
            var times = sampler.GetCubicKeys().Select(static key => key.Key).ToArray();
            var (curve, start, length) = (sampler.CreateCurveSampler(), times[0], times[^1] - times[0]);
            // Rounded up, so that no step is longer than 1/30 second: a curve of 0.5 seconds gives
            // 15 steps and 16 keys. At least 1, because it is a divisor even when all keys share
            // one time; then the loop yields a single key.
            var steps = Math.Max((int)MathF.Ceiling(length * StepsPerSecond), 1);
            for (var i = 0; i <= (length > 0 ? steps : 0); i++)
                yield return (start + length * i / steps, curve.GetPoint(start + length * i / steps));
            yield break;
        }

        (float Key, T Value)? before = null;
        foreach (var key in sampler.GetLinearKeys())
        {
            // Holds the old value until the jump: the keys (0, A) and (1, B) come out as (0, A),
            // (1, A), (1, B). Equal values need no extra key.
            if (sampler.InterpolationMode == AnimationInterpolationMode.STEP && before is { } last
                && !Equals(last.Value, key.Value))
                yield return (key.Key, last.Value);
            yield return key;
            before = key;
        }
    }

    static float[] Flat(Vector3 vector) => [vector.X, vector.Y, vector.Z];

    /// <summary>
    /// Climbs to the topmost node and joins the names on the way back, as in root/arm/hand.
    /// </summary>
    static string PathOf(Node node, GltfModel model) =>
        model.ParentOf(node) is { } parent ? $"{PathOf(parent, model)}/{node.Name}" : node.Name;

    /// <param name="IsSampled">The file has a key for each frame.</param>
    readonly record struct Track(TrackKind Kind, float[] Times, float[] Values, bool IsSampled);
}
