namespace Kelmo.Engine;

/// <summary>Moves bones and other numbers of an object over time.</summary>
public class AnimationClip : Motion
{
    AnimationEvent[] events = [];
    float frameRate = 60;

    public AnimationClip()
    {
    }

    internal AnimationClip(float length, PoseTrack[] bones, ValueTrack[] values)
    {
        (Bones, Values) = (bones, values);
        Length = length;
    }

    /// <summary>In the order of their times. Reading gives a new array.</summary>
    public AnimationEvent[] Events
    {
        get => [.. events];
        set => events = [.. value.OrderBy(static one => one.Time)];
    }

    /// <summary>Seconds.</summary>
    public float Length { get; private set; }

    /// <summary>Frames a second, for callers that count time in frames.</summary>
    public float FrameRate
    {
        get => frameRate;
        set => frameRate = float.IsFinite(value) && value > 0
            ? value
            : throw new ArgumentOutOfRangeException(nameof(value), value, "a clip has more than 0 frames a second");
    }

    public AnimationWrapMode WrapMode { get; set; }

    public Bounds LocalBounds { get; set; }

    public new bool IsLegacy
    {
        get => base.IsLegacy;
        set => base.IsLegacy = value;
    }

    public bool HasHumanMotion => false;

    public bool IsEmpty => Bones.Length == 0 && Values.Length == 0;

    public bool HasGenericRoot => false;

    public bool HasMotionFloatCurves => false;

    public bool HasMotionCurves => false;

    public bool HasRootCurves => false;

    internal override long HeldBytes =>
        Bones.Sum(static track => track.HeldBytes) + Values.Sum(static track => track.HeldBytes);

    internal PoseTrack[] Bones { get; private set; } = [];

    internal ValueTrack[] Values { get; private set; } = [];

    /// <summary>Grows whenever tracks come or go.</summary>
    internal int Version { get; private set; }

    private protected override float Seconds => Length;

    private protected override bool Repeats => WrapMode is AnimationWrapMode.Loop or AnimationWrapMode.PingPong;

    public void AddEvent(AnimationEvent added) => Events = [.. events, added];

    /// <summary>Poses an object as it is at a time of the clip, at once.</summary>
    public void SampleOn(SceneObject target, float time)
    {
        var layout = new PoseLayout();
        var places = layout.PlacesOf(this);
        var rig = new PoseRig(target, layout, []);
        rig.Complete();
        Sample(time, places, rig.Rest);
        rig.Write(rig.Rest);
    }

    /// <summary>Without a curve, the property is left alone again.</summary>
    /// <param name="path">Names from the animated object down to the part that has the component.</param>
    /// <param name="property">A number, such as "Intensity", or a part of a value, such as "LocalPosition.X".</param>
    public void SetCurve(string path, Type component, string property, AnimationCurve? curve)
    {
        if (!typeof(Component).IsAssignableFrom(component))
            throw new ArgumentException($"{component.Name} is no component");
        curve = CopyMap.Curve(curve);
        if (typeof(Transform).IsAssignableFrom(component) && CurveTrack.IndexOf(property) is >= 0 and var part)
            SetPlace(path, part, curve);
        else
            SetValue(path, component, property, curve);
        Refresh();
    }

    public void EnsureRotationContinuity()
    {
        foreach (var track in Bones)
            (track as CurveTrack)?.AlignRotation();
    }

    public void ClearCurves()
    {
        (Bones, Values) = ([], []);
        Refresh();
    }

    internal void Sample(float time, ClipPlaces places, Pose pose)
    {
        for (var i = 0; i < Bones.Length; i++)
            Bones[i].Sample(time, ref pose.Bones[places.Bones[i]]);
        for (var i = 0; i < Values.Length; i++)
            pose.Values[places.Values[i]] = Values[i].Sample(time);
    }

    /// <summary>Calls what happens from one time up to, not at, another. All count in lengths of the clip.</summary>
    /// <param name="end">Where the clip stands still; what happens at its end happens then.</param>
    internal void TellEvents(double from, double to, double end, SceneObject target)
    {
        if (to <= from || from >= end || events.Length == 0)
            return;
        var length = Length > 0 ? Length : 1;
        List<(double Time, double Place, AnimationEvent Event)>? due = null;
        foreach (var one in events)
        {
            var place = one.Time / length;
            var time = place - Math.Floor(place) + Math.Floor(from);
            if (time < from)
                time++;
            time = Math.Max(time, place);
            if (time < Math.Min(to, end) || (to >= end && time == end && place > 0))
                (due ??= []).Add((time, place, one));
        }

        if (due == null)
            return;

        // A step may end one round and begin the next: what belongs to the old one comes first.
        foreach (var (_, _, one) in due.OrderBy(static one => one.Time).ThenByDescending(static one => one.Place))
        {
            if (target != null)
                target.SendMessage(one.Method, one.Argument);
        }
    }

    /// <summary>
    /// A clip of its own for some of the frames, perhaps with one more frame that leads back to the first.
    /// </summary>
    internal AnimationClip Cut(int first, int last, bool leadsBack)
    {
        if (first < 0 || last <= first)
            throw new ArgumentOutOfRangeException(nameof(last), last, $"there are no frames from {first} to there");
        var part = new ClipPart(first / frameRate, (last - first) / frameRate, leadsBack ? 1 / frameRate : 0);
        return new AnimationClip(
            part.Length + part.WayBack,
            Array.ConvertAll(Bones, PoseTrack (track) => new PoseTrackPart(track, part)),
            Array.ConvertAll(Values, ValueTrack (track) => new ValueTrackPart(track, part)))
        {
            Name = Name,
            FrameRate = frameRate,
            WrapMode = WrapMode,
            LocalBounds = LocalBounds,
            IsLegacy = IsLegacy,
            Events = [.. events.Where(one => one.Time >= part.Start && one.Time <= part.Start + part.Length)
                .Select(one => new AnimationEvent(one.Time - part.Start, one.Method, one.Argument))],
        };
    }

    private protected override EngineObject Duplicate() =>
        new AnimationClip(Length, Array.ConvertAll(Bones, static track => (track as CurveTrack)?.Copy() ?? track), Values)
        {
            Name = Name,
            FrameRate = frameRate,
            WrapMode = WrapMode,
            LocalBounds = LocalBounds,
            IsLegacy = IsLegacy,
            Events = events,
        };

    void SetPlace(string path, int part, AnimationCurve? curve)
    {
        var track = Array.Find(Bones, track => track is CurveTrack && track.Path == path) as CurveTrack;
        if (track == null)
        {
            if (curve == null)
                return;
            Bones = [.. Bones, track = new CurveTrack(path)];
        }

        track.Set(part, curve);
        if (track.IsEmpty)
            Bones = [.. Bones.Where(other => other != track)];
    }

    void SetValue(string path, Type component, string property, AnimationCurve? curve)
    {
        AnimatedProperty.Of(component, property);
        Values = [.. Values.Where(track => !track.IsSame(path, component, property))];
        if (curve != null)
            Values = [.. Values, new ValueTrack(path, component, property, curve)];
    }

    void Refresh()
    {
        Version++;
        var length = 0f;
        foreach (var track in Bones)
            length = Math.Max(length, track.Length);
        foreach (var track in Values)
            length = Math.Max(length, track.Length);
        Length = float.IsFinite(length) ? length : 0;
    }
}
