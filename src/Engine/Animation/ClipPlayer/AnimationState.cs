namespace Kelmo.Engine;

/// <summary>One clip of a clip player, and how it plays. Everything can be set at any time.</summary>
public sealed class AnimationState
{
    readonly Animation owner;
    double time;
    double told;
    float goal = 1;
    float fadeSpeed;

    internal AnimationState(Animation owner, string name, AnimationClip clip)
    {
        this.owner = owner;
        (Name, Clip) = (name, clip);
    }

    public string Name { get; }

    public AnimationClip Clip { get; }

    public bool Enabled { get; set; }

    /// <summary>Its part among the clips of its layer.</summary>
    public float Weight { get; set; } = 1;

    public float Speed { get; set; } = 1;

    /// <summary>A higher layer covers those below it.</summary>
    public int Layer { get; set; }

    /// <summary>The default is that of the clip player.</summary>
    public AnimationWrapMode WrapMode { get; set; }

    /// <summary>Seconds; grows past the length when the clip repeats.</summary>
    public float Time
    {
        get => (float)time;
        set
        {
            time = float.IsFinite(value) ? value
                : throw new ArgumentOutOfRangeException(nameof(value), value, "a clip has no such time");
            told = time;
        }
    }

    /// <summary>1 is the end of the first round.</summary>
    public float NormalisedTime
    {
        get => Time / Length;
        set => Time = value * Length;
    }

    /// <summary>Seconds. A single moment counts as one second.</summary>
    public float Length => Clip.Length > 0 ? Clip.Length : 1;

    /// <summary>Made for one turn in the queue.</summary>
    internal bool IsTemporary { get; init; }

    /// <summary>Seconds until the clip ends by itself.</summary>
    internal double Remaining =>
        IsRepeating || Speed <= 0 ? double.PositiveInfinity : Math.Max(0, Length - time) / Speed;

    internal ClipPlaces? Places { get; set; }

    bool IsRepeating => Mode is AnimationWrapMode.Loop or AnimationWrapMode.PingPong;

    AnimationWrapMode Mode => WrapMode != AnimationWrapMode.Default ? WrapMode
        : Clip.WrapMode != AnimationWrapMode.Default ? Clip.WrapMode
        : owner.WrapMode;

    float ClipTime
    {
        get
        {
            if (!IsRepeating)
                return (float)Math.Clamp(time, 0, Length);
            var round = Math.Floor(time / Length);
            var rest = (float)(time - round * Length);
            return Mode == AnimationWrapMode.PingPong && round % 2 != 0 ? Length - rest : rest;
        }
    }

    /// <param name="seconds">0 is there at once.</param>
    internal void FadeTo(float weight, float seconds)
    {
        goal = weight;
        fadeSpeed = seconds > 0 ? Math.Abs(weight - Weight) / seconds : 0;
        if (fadeSpeed == 0)
            Weight = weight;
    }

    internal void Stop()
    {
        Enabled = false;
        Time = 0;
        fadeSpeed = 0;
    }

    /// <summary>Ends the state when it has played once, or has faded away.</summary>
    internal void Advance(double seconds)
    {
        time += seconds * Speed;
        if (fadeSpeed > 0)
        {
            var step = fadeSpeed * (float)seconds;
            Weight = Math.Abs(goal - Weight) <= step ? goal : Weight + Math.Sign(goal - Weight) * step;
            if (Weight == goal)
                fadeSpeed = 0;
        }
    }

    /// <summary>After the state has been seen at its end.</summary>
    internal void Finish()
    {
        var isOver = Mode is AnimationWrapMode.Default or AnimationWrapMode.Once
            && (Speed >= 0 ? time >= Length : time <= 0);
        if (isOver || (Weight == 0 && goal == 0 && fadeSpeed == 0))
            Stop();
    }

    internal void Sample(Pose pose) => Clip.Sample(ClipTime, Places!, pose);

    internal void TellEvents(SceneObject target)
    {
        var from = told;
        told = time;
        Clip.TellEvents(from / Length, time / Length, IsRepeating ? double.PositiveInfinity : 1, target);
    }
}
