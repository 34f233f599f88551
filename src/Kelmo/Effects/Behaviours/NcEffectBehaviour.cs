using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Base of what gives the parts of an effect life. It begins anew whenever it is switched on, and changes no stored field
/// for good: an effect that differs from its template after its end is not used again.
/// </summary>
public abstract class NcEffectBehaviour : ScriptComponent
{
    const float ShortestPause = 0.01f;

    static readonly ClientValue<HashSet<string>> complaints = new(static () => new(StringComparer.Ordinal));

    /// <summary>For authors alone.</summary>
    public float m_fUserTag;

    EffectTimerTool clock = new() { Speed = 1 };
    float? timeOfOthers;

    /// <summary>
    /// The effect that it is part of: there nothing is destroyed, so that the effect can play again. Null elsewhere, on
    /// panels for example.
    /// </summary>
    internal EffectInstance? Effect { get; set; }

    private protected bool PlaysAgain => Effect is { IsFree: false };

    /// <summary>The times of its fields are divided by it.</summary>
    internal virtual float Speed
    {
        get => clock.Speed;
        set => clock.Speed = value;
    }

    internal virtual bool IsPaused
    {
        get => clock.IsPaused;
        set => clock.IsPaused = value;
    }

    /// <summary>Seconds from its beginning to its end at normal speed; 0 when it does not count.</summary>
    /// <param name="level">How many templates lie around it: they may hold each other.</param>
    internal virtual float PlayTime(int level) => 0;

    /// <summary>It plays this clip itself, or something in its place.</summary>
    internal virtual bool AnswersFor(string clip) => false;

    /// <summary>It starts these particles or this animation itself, later.</summary>
    internal virtual bool HoldsBack(Component part) => false;

    /// <summary>Some of it has left the effect and is still to be seen.</summary>
    internal virtual bool IsAway => false;

    /// <summary>The effect has just been copied from its template, and nothing has changed yet.</summary>
    internal virtual void OnMade(EffectInstance effect)
    {
    }

    /// <summary>Its effect has been placed under another object, in which it is about to appear.</summary>
    internal virtual void OnPlaced(SceneObject owner)
    {
    }

    /// <summary>Its effect is about to be seen. Nothing in it has begun yet.</summary>
    internal virtual void OnAppearing()
    {
    }

    /// <summary>Its effect is not to be seen any more, whether the object itself has ended before or not.</summary>
    internal virtual void OnHidden()
    {
    }

    /// <summary>From now on nothing new comes out of it, while what is there stays.</summary>
    internal virtual void StopEmitting()
    {
    }

    /// <summary>Its object, or one above it, has reached its end. Whatever was off by then has ended before, or never begun.</summary>
    internal virtual void OnEnding()
    {
    }

    /// <summary>The object that has reached its end is off.</summary>
    internal virtual void OnSwitchedOff()
    {
    }

    /// <summary>The effect is put away: everything that came out of it returns to its place.</summary>
    internal virtual void OnPutAway()
    {
    }

    /// <summary>As if it had been switched off.</summary>
    internal void Interrupt()
    {
        if (IsActiveAndEnabled)
            OnDisabled();
    }

    /// <summary>As if it had just been switched on again.</summary>
    internal void BeginAnew()
    {
        if (IsActiveAndEnabled)
            OnEnabled();
    }

    /// <summary>Everything that lasts for some time counts from here.</summary>
    protected virtual void Begin()
    {
    }

    protected override void OnEnabled()
    {
        clock.Restart();
        Begin();
    }

    /// <summary>Seconds since it began; to be asked in every frame.</summary>
    protected float ReadClock() => clock.Read();

    /// <summary>Seconds since the last frame; to be asked in every frame.</summary>
    protected float ReadStep()
    {
        clock.Read();
        return clock.Step;
    }

    /// <summary>The object has played its part. In an effect it waits for the next time, elsewhere it is destroyed.</summary>
    protected void EndObject()
    {
        SwitchObjectOff();
        if (!PlaysAgain)
            Destroy(SceneObject);
    }

    /// <summary>Seconds in which everything else on the object, and below it, plays.</summary>
    private protected float TimeOfOthers(int level, bool isOnce = false)
    {
        if (timeOfOthers is { } known)
            return known;
        timeOfOthers = 0; // others may ask back
        timeOfOthers = EffectInstance.Measure(SceneObject, level, isOnce);
        return timeOfOthers.Value;
    }

    protected void SwitchObjectOff()
    {
        EffectTree.Each<NcEffectBehaviour>(SceneObject, static behaviour =>
        {
            if (behaviour.IsActiveAndEnabled)
                behaviour.OnEnding();
        });
        SceneObject.SetActive(false);
        Effect?.NoteEnd(SceneObject);
        EffectTree.Each<NcEffectBehaviour>(SceneObject, static behaviour => behaviour.OnSwitchedOff());
    }

    /// <summary>What repeats without end needs a pause.</summary>
    private protected EffectRepeats Repeat(float delay, float interval, int count)
    {
        interval = Amount(interval, "its repeat time");
        if (count <= 0 && interval is > 0 and < ShortestPause)
        {
            Complain("it repeats without end and without a pause");
            interval = 0;
        }

        return new EffectRepeats(Amount(delay, "its delay"), interval, count);
    }

    /// <summary>A time that makes no sense counts as none, like any other amount.</summary>
    protected float Amount(float value, string field)
    {
        if (value >= 0 && float.IsFinite(value))
            return value;
        Complain($"{field} cannot be {value}");
        return 0;
    }

    /// <summary>Whether something on these layers is so near.</summary>
    private protected bool Touches(Vector3 place, float radius, int layers) =>
        Amount(radius, "its collision radius") > 0 && Physics.CheckSphere(place, radius, layers);

    /// <summary>Once for all effects of a kind.</summary>
    protected void Complain(string fault)
    {
        var place = Effect is { } effect && effect.Node != SceneObject ? $"{effect.Node.Name}, {Name}" : Name;
        var text = $"{place}: {GetType().Name}: {fault}.";
        if (complaints.Value.Add(text))
            ClientLog.Warning("{0}", text);
    }
}
