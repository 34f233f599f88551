/*
 * Makes the rigged mushroom monster in a given pair of colours, together with its six moves. Make
 * lays out the bones, has Body build a mesh tied to them by name, and joins both with Moves. The
 * moves write rotations in degrees into the pose and offsets into pose.Moves, under those same
 * bone names, so a renamed bone has to change in all three places. Their t is a share of the clip,
 * not a time in seconds.
 */
namespace Kelmo.Makers;

/// <summary>A cross mushroom with short legs: the first monster one meets.</summary>
internal static class Mushroom
{
    /// <summary>
    /// One array serves every model that Make returns, so a change to it would reach all of them.
    /// Walk and run share a method and differ in length and vigour.
    /// </summary>
    public static Clip[] Moves { get; } =
    [
        new("idle", 2, Idle),
        new("walk", 0.8f, (pose, t) => Walk(pose, t, 1)),
        new("run", 0.5f, (pose, t) => Walk(pose, t, 1.7f)),
        new("attack", 0.8f, Attack),
        new("hit", 0.4f, Hit),
        new("die", 1.2f, Die),
    ];

    /// <summary>
    /// Height and width of the cap's rings, from the rim to the tip. Body uses them twice, for the
    /// surface and for placing the spots on it.
    /// </summary>
    static readonly Ring[] CapRings =
    [
        new(0.515f, 0.415f), new(0.545f, 0.445f), new(0.62f, 0.435f), new(0.74f, 0.36f), new(0.85f, 0.235f),
            new(0.915f, 0.1f), new(0.93f, 0),
    ];

    public static Model Make(string name, Ink cap, Ink spots)
    {
        // Positions are given in the model's space, not relative to the parent, and a parent is
        // added before its children. AddPair makes a bone for _l and one for _r, with _r at
        // positive x. The feet hang from m_root, so they stay put when the body moves.
        var rig = new Rig()
            .Add("m_root", null, 0, 0, 0, Pose.Rotation(new(0, 0, 90)))
            .Add("body", "m_root", 0, 0.16f, 0)
            .Add("cap", "body", 0, 0.55f, 0)
            .AddPair("arm", "body", 0.21f, 0.4f, 0.02f)
            .AddPair("foot", "m_root", 0.11f, 0.14f, 0)
            .Add("bind_head", "cap", 0, 1.05f, 0)
            .Add("bind_chest", "body", 0, 0.4f, 0.24f)
            .Add("bind_hand_l", "arm_l", -0.33f, 0.3f, 0.06f)
            .Add("bind_hand_r", "arm_r", 0.33f, 0.3f, 0.06f)
            .Add("bind_foot", "m_root", 0, 0, 0)
            .Add("trail", "bind_hand_r", 0.4f, 0.3f, 0.3f);
        return new Model(name, "monster", [Body(name, rig, cap, spots)], rig, Moves);
    }

    static Shape Body(string name, Rig rig, Ink cap, Ink spots)
    {
        var body = new Shape(name, rig) { Crease = 50 };
        // Bend shifts a ring from the first bone to the second. The stem's top follows the cap
        // entirely, which keeps the neck closed when the cap nods.
        body.On("body", "cap").Paint(Ink.Stem, 0.1f, 0.8f).Loft(14,
            new Ring(0.1f, 0.13f), new Ring(0.13f, 0.2f), new Ring(0.24f, 0.235f), new Ring(0.38f, 0.215f),
                new Ring(0.5f, 0.18f, Bend: 0.4f), new Ring(0.62f, 0.17f, Bend: 1));
        // The last ring of this underside equals the first of CapRings, 0.515 and 0.415, so that
        // the two surfaces meet at the rim.
        body.On("cap").Paint(Ink.FurPale, 0.1f, 0.5f).Loft(16,
            new Ring(0.545f, 0.17f), new Ring(0.51f, 0.3f), new Ring(0.515f, 0.415f));
        body.Paint(cap, 0.1f, 0.95f).Loft(16, CapRings);
        ReadOnlySpan<(float Yaw, int Ring, float Size)> dots =
            [(15, 3, 0.08f), (75, 2, 0.06f), (130, 4, 0.08f), (190, 2, 0.07f), (235, 4, 0.06f), (290, 2, 0.08f),
                (335, 2, 0.05f), (60, 5, 0.07f)];
        // A spot sits halfway between its ring and the next, so the index may be at most 5 with
        // seven rings.
        foreach (var (yaw, ring, size) in dots)
        {
            var (low, high) = (CapRings[ring], CapRings[ring + 1]);
            // The tilt that lays a flat spot on the cap. For ring 3 the width shrinks by 0.125
            // over a height of 0.11, giving about 49 degrees at height 0.795.
            var slope = MathF.Atan2(low.Width - high.Width, high.Y - low.Y) * 180 / MathF.PI;
            body.At(0, 0, 0,
                turned => turned.Paint(spots, 0.5f, 1).At(0, (low.Y + high.Y) / 2,
                (low.Width + high.Width) / 2 - 0.004f,
                dot => dot.Ball(size, size, 0.016f, 8, 5), pitch: -slope), yaw: yaw);
        }

        body.Mirrored((side, tag) =>
        {
            side.On("body").Paint(Ink.Black, 0.1f, 0.4f).At(0.08f, 0.37f, 0.2f,
                eye => eye.Ball(0.032f, 0.05f, 0.02f, 9, 6), yaw: 20);
            side.Paint(Ink.White, 1, 1).At(0.074f, 0.39f, 0.221f, glint => glint.Ball(0.011f, 0.013f, 0.007f, 5, 4),
                yaw: 20);
            side.Paint(Ink.Leather, 0.1f, 0.3f).At(0.078f, 0.44f, 0.2f, brow => brow.Ball(0.05f, 0.012f, 0.016f, 6, 4),
                yaw: 20, roll: 24);
            side.On("arm" + tag).Paint(Ink.Stem, 0.2f, 0.7f).At(0.2f, 0.4f, 0.02f, arm => arm.Loft(7,
                new Ring(0.02f, 0.03f), new Ring(-0.05f, 0.04f), new Ring(-0.13f, 0.055f), new Ring(-0.175f, 0.035f),
                    new Ring(-0.185f, 0)), roll: 42, pitch: -14);
            side.On("foot" + tag).Paint(Ink.Leather, 0.2f, 0.8f).At(0.11f, 0.055f, 0.035f,
                foot => foot.Ball(0.085f, 0.055f, 0.12f, 9, 5, 0.3f));
            // No bone is named here: the leg stays on the foot's bone, and so moves with the foot
            // rather than with the body.
            side.Paint(Ink.Stem, 0.1f, 0.3f).At(0.11f, 0.06f, 0,
                leg => leg.Loft(7, new Ring(0, 0.05f), new Ring(0.09f, 0.06f)));
        });
        // The shape was last set to the cap's bone, so the body has to be named again, or the
        // mouth would nod with the cap.
        body.On("body").Paint(Ink.Red, 0, 0.1f).At(0, 0.275f, 0.227f, mouth => mouth.Ball(0.05f, 0.022f, 0.014f, 8, 4));
        body.Paint(Ink.White, 0.9f,
            1).Mirrored((side, _) =>
            side.At(0.024f, 0.289f, 0.238f, fang => fang.Loft(4, new Ring(0.006f, 0.012f), new Ring(-0.026f, 0))));
        return body;
    }

    /// <summary>
    /// The offsets in Wave let cap and arms run out of step with the body, so that they don't all
    /// turn at the same moment.
    /// </summary>
    static void Idle(Pose pose, float t)
    {
        pose.Moves["body"] = new(0, 0.008f * Ease.Wave(t), 0);
        pose["body"] = new(0, 4 * Ease.Wave(t, 0.1f), 2 * Ease.Wave(t));
        pose["cap"] = new(3 * Ease.Wave(t, -0.15f), 0, -3 * Ease.Wave(t, -0.1f));
        pose["arm_r"] = new(6 * Ease.Wave(t), 0, 5 * Ease.Wave(t, 0.2f));
        pose["arm_l"] = new(6 * Ease.Wave(t), 0, -5 * Ease.Wave(t, 0.2f));
    }

    /// <summary>
    /// The absolute value gives two bounces in a cycle, one for each step. Vigour scales the
    /// bounce, the lean and the swing of arms and feet, but not the sideways sway.
    /// </summary>
    static void Walk(Pose pose, float t, float vigour)
    {
        var sway = Ease.Wave(t);
        pose.Moves["body"] = new(0.02f * sway, 0.04f * vigour * MathF.Abs(Ease.Wave(t, 0.25f)), 0);
        pose["body"] = new(5 * vigour, 8 * sway, -9 * sway);
        pose["cap"] = new(-4 * vigour + 5 * Ease.Wave(t * 2, -0.1f), 0, 6 * Ease.Wave(t, -0.12f));
        pose["arm_r"] = new(34 * vigour * sway, 0, 12);
        pose["arm_l"] = new(-34 * vigour * sway, 0, -12);
        Foot("foot_r", t);
        Foot("foot_l", t + 0.5f);

        // Max cuts off the negative half of the wave, so the foot lifts for one half of the cycle
        // and stays down for the other. The left foot is called half a cycle later.
        void Foot(string bone, float phase)
        {
            pose.Moves[bone] =
                new(0, 0.07f * vigour * MathF.Max(0, Ease.Wave(phase, -0.25f)), -0.09f * vigour * Ease.Wave(phase));
            pose[bone] = new(26 * vigour * Ease.Wave(phase, -0.1f), 0, 0);
        }
    }

    /// <summary>
    /// The butt begins at 0.32, before the coil is gone at 0.46, so one flows into the other. At
    /// 0.5 the body leans 42 degrees and is 0.26 forward; the feet need moves of their own, as they
    /// don't hang from the body.
    /// </summary>
    static void Attack(Pose pose, float t)
    {
        var coil = Ease.Bump(0, 0.3f, 0.46f, t);
        var butt = Ease.Bump(0.32f, 0.5f, 0.95f, t);
        pose.Moves["body"] = new(0, -0.05f * coil + 0.07f * butt, -0.08f * coil + 0.26f * butt);
        pose["body"] = new(-20 * coil + 42 * butt, 0, 0);
        pose["cap"] = new(-10 * coil + 22 * butt, 0, 0);
        pose["arm_r"] = new(40 * coil + 60 * butt, 0, 30 * coil);
        pose["arm_l"] = new(40 * coil + 60 * butt, 0, -30 * coil);
        pose.Moves["foot_r"] = new(0, 0.03f * butt, 0.16f * butt);
        pose.Moves["foot_l"] = new(0, 0, 0.04f * butt);
    }

    /// <summary>
    /// A single push drives everything: it peaks at 0.22 and is back to zero at 1, where the pose
    /// is at rest again.
    /// </summary>
    static void Hit(Pose pose, float t)
    {
        var push = Ease.Bump(0, 0.22f, 1, t);
        pose.Moves["body"] = new(0, -0.02f * push, -0.09f * push);
        pose["body"] = new(-22 * push, 12 * push, 0);
        pose["cap"] = new(-14 * push, 0, 10 * push);
        pose["arm_r"] = new(-50 * push, 0, 40 * push);
        pose["arm_l"] = new(-50 * push, 0, -40 * push);
    }

    /// <summary>
    /// Step keeps its end value, so the monster stays down. The spin ends on a full 360 degrees,
    /// which faces the same way as at the start, and the hop is over by 0.45. The feet are laid
    /// down separately.
    /// </summary>
    static void Die(Pose pose, float t)
    {
        var spin = Ease.Step(0, 0.45f, t);
        var fall = Ease.Step(0.35f, 0.8f, t);
        pose.Moves["body"] = new(0, 0.1f * Ease.Bump(0, 0.2f, 0.45f, t) + 0.09f * fall, -0.05f * fall);
        pose["body"] = new(-84 * fall, 360 * spin, 0);
        pose["cap"] = new(-8 * fall, 0, 0);
        pose["arm_r"] = new(0, 0, 60 * fall);
        pose["arm_l"] = new(0, 0, -60 * fall);
        pose.Moves["foot_r"] = new(0.02f * fall, 0.06f * fall, 0.1f * fall);
        pose.Moves["foot_l"] = new(-0.02f * fall, 0.04f * fall, 0.12f * fall);
        pose["foot_r"] = pose["foot_l"] = new(-70 * fall, 0, 0);
    }
}
