/*
 * Lets damage numbers fly up from random heads at a steady rate. OnFrame works out how many
 * strikes are due, and Strike takes a number from a ring, puts it at the head, turns it to the
 * camera and hands it to HUDText with the curves of its flight. A strike comes every 1.6 / 200 =
 * 0.008 seconds, so a number's turn comes again just as its 1.6 seconds are over. Heads must be
 * filled before the first frame.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Strikes somebody all the time. Numbers say how hard, 200 at once, and are used again.</summary>
public sealed class Blows : ScriptComponent
{
    const int Count = 200;
    const float Seconds = 1.6f;
    const float Size = 0.007f;

    static readonly AnimationCurve rise = AnimationCurve.EaseInOut(0, 0, Seconds, 130);
    /// <summary>
    /// Pairs of time and value: it jumps to 1.5 within 0.15 seconds, settles at 1 and shrinks
    /// slowly to 0.8.
    /// </summary>
    static readonly AnimationCurve grow = new(new(0, 0.3f), new(0.15f, 1.5f), new(0.35f, 1), new(Seconds, 0.8f));
    static readonly AnimationCurve fade = new(new(0, 1), new(Seconds * 0.6f, 1), new(Seconds, 0));

    /// <summary>
    /// The fixed seed gives the same sequence of blows in each run.
    /// </summary>
    readonly Random random = new(7);
    readonly List<UIMeshText> numbers = [];
    float next;
    int turn;

    public Transform[] Heads { get; set; } = [];

    protected override void OnFrame()
    {
        // Catches up after a slow frame: one of 0.04 seconds brings about five strikes.
        for (; next <= GameClock.Time; next += Seconds / Count)
            Strike(Heads[random.Next(Heads.Length)]);
    }

    void Strike(Transform head)
    {
        // Until the ring is full the number just made is the one that turn points to; after that
        // the oldest is taken.
        if (numbers.Count < Count)
            numbers.Add(Make());
        var number = numbers[turn++ % Count];
        // Its parent stands at the head, so zeros here drop whatever offset and angle are left
        // from earlier use.
        var mover = number.Transform.Parent!;
        (mover.LocalPosition, mover.LocalEulerAngles) = (Vector3.Zero, Vector3.Zero);
        mover.Parent!.SetPositionAndRotation(head.Position, Camera.Main!.Transform.Rotation);
        var text = $"{random.Next(10, 2000)}";
        number.TextLen = new string('1', text.Length);
        number.Text = text;
        // The width depends on the new text, so centring has to wait until that is set.
        number.Transform.LocalPosition = new Vector3(-number.Width() / 2, 0, 0);
        HUDText.Attach(
            number.SceneObject, Seconds, AnimationCurve.Linear(0, 0, Seconds, random.Next(-60, 60)), rise, null, grow,
            null, null, AnimationCurve.EaseInOut(0, 0, Seconds, random.Next(-30, 30)), fade, null);
    }

    static UIMeshText Make()
    {
        var place = new SceneObject("Blow").Transform;
        place.LocalScale = new Vector3(Size);
        var mover = new SceneObject("Mover").Transform;
        mover.SetParent(place, false);
        var number = UIMeshText.Create(mover.SceneObject);
        number.AtlasName = Digits.Atlas;
        return number;
    }
}
