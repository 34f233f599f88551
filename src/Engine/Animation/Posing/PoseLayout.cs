namespace Kelmo.Engine;

/// <summary>The places in a pose that a clip's tracks fill, and what of each bone.</summary>
internal sealed record ClipPlaces(int Version, int[] Bones, BoneParts[] Parts, int[] Values);

/// <summary>All that some clips move, each thing once. Grows when another clip comes in.</summary>
internal sealed class PoseLayout
{
    readonly Dictionary<AnimationClip, ClipPlaces> clips = [];
    readonly HashSet<string> missed = [];

    /// <summary>Paths below the animated object.</summary>
    public List<string> Bones { get; } = [];

    /// <summary>For each bone what any of the clips moves.</summary>
    public List<BoneParts> Parts { get; } = [];

    public List<ValueTrack> Values { get; } = [];

    public ClipPlaces PlacesOf(AnimationClip clip)
    {
        if (!clips.TryGetValue(clip, out var places) || places.Version != clip.Version)
            clips[clip] = places = new ClipPlaces(
                clip.Version, Array.ConvertAll(clip.Bones, PlaceOf), Array.ConvertAll(clip.Bones, static track => track.Parts),
                Array.ConvertAll(clip.Values, PlaceOf));
        return places;
    }

    /// <summary>Many objects share a layout: what one lacks, most lack.</summary>
    public void ReportMissing(SceneObject root, string part)
    {
        if (missed.Add(part))
            EngineLog.Write($"{root.Name} has no {part}, which its clips move", LogKind.Warning);
    }

    public int PlaceOf(string path)
    {
        var place = Bones.IndexOf(path);
        if (place >= 0)
            return place;
        Bones.Add(path);
        Parts.Add(BoneParts.None);
        return Bones.Count - 1;
    }

    int PlaceOf(PoseTrack track)
    {
        var place = PlaceOf(track.Path);
        Parts[place] |= track.Parts;
        return place;
    }

    int PlaceOf(ValueTrack track)
    {
        var place = Values.FindIndex(other => other.IsSame(track.Path, track.Component, track.Property));
        if (place >= 0)
            return place;
        Values.Add(track);
        return Values.Count - 1;
    }
}
