/*
 * Builds a stag to ride on: a rig of named bones, one body shape bound to them, and clips that
 * move them. Make sets up the rig first, because Body and its helpers attach their parts to bones
 * by name through On, and then hands shape, rig and Moves to the Model. A clip's function gets a
 * Pose and a time t and writes turns in degrees under bone names, and shifts into pose.Moves. Bone
 * names are therefore the link between rig, body and clips: rename one and it must change in all
 * three.
 */
namespace Kelmo.Makers;

/// <summary>A sturdy stag with a saddle: the mount.</summary>
internal static class Stag
{
    /// <summary>
    /// The functions treat t as a share of the clip, not as seconds: Die has finished falling at
    /// 0.85, and half a cycle is 0.5. Changing a length here alters the pace without touching the
    /// curves.
    /// </summary>
    public static Clip[] Moves { get; } =
    [
        new("idle", 3, Idle),
        new("walk", 1.1f, (pose, t) => Trot(pose, t, 22, 0.012f)),
        new("run", 0.55f, Gallop),
        new("attack", 0.9f, Attack),
        new("hit", 0.4f, Hit),
        new("die", 1.4f, Die),
    ];

    public static Model Make()
    {
        // Positions are measured from the model's origin, not from the parent: the neck is at 0.98
        // though its chest is at 0.84. AddPair makes a bone for either side with the endings _l
        // and _r, left on negative x. The seat hangs on the ground and not on the body, so it
        // doesn't tip with the back, and the clips have to lift it themselves.
        var rig = new Rig()
            .Add("m_root", null, 0, 0, 0, Pose.Rotation(new(0, 0, 90)))
            .Add("ground", "m_root", 0, 0, 0)
            .Add("body", "ground", 0, 0.82f, -0.3f)
            .Add("chest", "body", 0, 0.84f, 0.25f)
            .Add("neck", "chest", 0, 0.98f, 0.42f)
            .Add("head", "neck", 0, 1.38f, 0.6f)
            .Add("tail", "body", 0, 0.95f, -0.56f)
            .AddPair("fore", "chest", 0.13f, 0.72f, 0.32f)
            .AddPair("cannon", "fore", 0.135f, 0.4f, 0.33f)
            .AddPair("hind", "body", 0.14f, 0.74f, -0.4f)
            .AddPair("hock", "hind", 0.145f, 0.42f, -0.47f)
            // A seat's z points up and its x back.
            .Add("seat", "ground", 0, 1.1f, -0.05f, Pose.Rotation(new(-90, 0, 90)))
            .Add("bind_head", "head", 0, 2, 0.6f)
            .Add("bind_chest", "chest", 0, 0.85f, 0.5f)
            .Add("bind_hand_l", "fore_l", -0.13f, 0.1f, 0.32f)
            .Add("bind_hand_r", "fore_r", 0.13f, 0.1f, 0.32f)
            .Add("bind_foot", "m_root", 0, 0, 0)
            .Add("trail", "tail", 0, 0.9f, -0.7f);
        return new Model("m_stag", "character", [Body(rig)], rig, Moves);
    }

    static Shape Body(Rig rig)
    {
        var stag = new Shape("m_stag", rig) { Crease = 50 };
        // Lofted along the back; a ring's z points down here.
        stag.On("body", "chest").Paint(Ink.Fur, 0.35f, 0.75f).At(0, 0.85f, 0, trunk => trunk.Loft(12,
            new Ring(-0.6f, 0), new Ring(-0.57f, 0.11f, 0.12f, Z: -0.03f), new Ring(-0.45f, 0.2f, 0.2f),
                new Ring(-0.25f, 0.215f, 0.21f, Bend: 0.2f),
            new Ring(0, 0.21f, 0.205f, Z: 0.02f, Bend: 0.55f), new Ring(0.25f, 0.215f, 0.225f, Bend: 1),
                new Ring(0.42f, 0.17f, 0.2f, Z: -0.03f, Bend: 1), new Ring(0.5f, 0.08f, 0.1f, Z: -0.06f, Bend: 1),
                new Ring(0.52f, 0, Bend: 1)), pitch: 90);
        // Lies on the same two bones as the trunk, so that it goes along when the back bends.
        stag.On("body", "chest").Paint(Ink.FurPale, 0.3f, 0.6f).At(0, 0.7f, 0.02f,
            belly => belly.Ball(0.15f, 0.09f, 0.38f, 10, 6));
        // Starts inside the trunk and leans forward by 26 degrees, which brings its end to about
        // (1.36, 0.6) in y and z, right at the head bone. Bend goes from 0, the chest, to 1, the
        // neck, so the skin stretches softly between them.
        stag.On("chest", "neck").Paint(Ink.Fur, 0.2f, 0.8f).At(0, 0.86f, 0.36f, neck => neck.Loft(10,
            new Ring(-0.05f, 0.15f, 0.17f), new Ring(0.12f, 0.125f, 0.14f, Bend: 0.5f),
                new Ring(0.34f, 0.09f, 0.1f, Bend: 1), new Ring(0.56f, 0.08f, 0.09f, Bend: 1)), pitch: 26);
        stag.On("chest").Paint(Ink.FurPale, 0.3f, 0.9f).At(0, 0.92f, 0.45f, ruff => ruff.Loft(9,
            new Ring(-0.16f, 0), new Ring(-0.06f, 0.1f, 0.08f), new Ring(0.08f, 0.115f, 0.09f, Z: 0.01f),
                new Ring(0.2f, 0.08f, 0.06f, Z: 0.01f)), pitch: 24);
        Head(stag);
        // Legs is written for positive x only; Mirrored runs it for either side and passes the
        // ending of that side's bones.
        stag.Mirrored(Legs);
        stag.On("tail").Paint(Ink.FurPale, 0.4f, 1).At(0, 0.93f, -0.58f, tail => tail.Ball(0.05f, 0.09f, 0.05f, 7, 5),
            pitch: -30);
        Saddle(stag);
        return stag;
    }

    static void Head(Shape stag) => stag.On("head").At(0, 1.42f, 0.63f, head =>
    {
        // A pitch of 90 would point the skull straight ahead; the 16 degrees more let it drop to
        // the muzzle, which sits at its narrow end.
        head.Paint(Ink.Fur, 0.35f, 0.8f).At(0, 0.02f, 0.02f, skull => skull.Loft(10,
            new Ring(-0.14f, 0), new Ring(-0.11f, 0.07f, 0.07f), new Ring(-0.02f, 0.105f, 0.105f),
                new Ring(0.1f, 0.092f, 0.09f, Z: 0.01f), new Ring(0.22f, 0.062f, 0.058f, Z: 0.03f)), pitch: 106);
        head.Paint(Ink.FurPale, 0.3f, 0.8f).At(0, -0.06f, 0.25f, muzzle => muzzle.Ball(0.068f, 0.058f, 0.075f, 9, 6));
        head.Paint(Ink.Black, 0.2f, 0.5f).At(0, -0.03f, 0.317f, nose => nose.Ball(0.032f, 0.024f, 0.02f, 7, 4));
        head.Mirrored((side, _) =>
        {
            side.Paint(Ink.Black, 0.2f, 0.5f).At(0.094f, 0.035f, 0.09f, eye => eye.Ball(0.014f, 0.03f, 0.024f, 7, 5),
                yaw: -14);
            // Both ends of the paint's range are 1, so the glint has a single shade.
            side.Paint(Ink.White, 1, 1).At(0.107f, 0.046f, 0.096f, glint => glint.Ball(0.005f, 0.009f, 0.008f, 5, 4));
            side.Paint(Ink.Fur, 0.3f, 0.7f).At(0.1f, 0.09f, -0.05f,
                ear => ear.Loft(6, new Ring(0, 0.02f), new Ring(0.07f, 0.042f, 0.02f), new Ring(0.16f, 0)), roll: -68,
                pitch: -14);
            side.Paint(Ink.Antler, 0.1f, 0.9f).At(0.05f, 0.11f, -0.01f, antler =>
            {
                antler.Loft(6, new Ring(-0.02f, 0.026f), new Ring(0.14f, 0.02f, X: 0.06f),
                    new Ring(0.28f, 0.018f, X: 0.15f, Z: -0.03f), new Ring(0.42f, 0.013f, X: 0.17f, Z: 0),
                    new Ring(0.52f, 0, X: 0.14f, Z: 0.05f));
                // The tines start on the antler's curve: its ring at 0.14 is shifted by 0.06, and
                // this one begins at (0.055, 0.13). The other two follow the rings at 0.28 and
                // 0.42 likewise, so reshaping the antler means moving them.
                antler.At(0.055f, 0.13f, 0,
                    tine => tine.Loft(5, new Ring(0, 0.016f), new Ring(0.09f, 0.01f), new Ring(0.15f, 0)), pitch: 58);
                antler.At(0.15f, 0.28f, -0.02f,
                    tine => tine.Loft(5, new Ring(0, 0.016f), new Ring(0.1f, 0.01f), new Ring(0.17f, 0)), roll: -58);
                antler.At(0.165f, 0.38f, 0,
                    tine => tine.Loft(5, new Ring(0, 0.013f), new Ring(0.08f, 0.008f), new Ring(0.13f, 0)), pitch: -50,
                    roll: -16);
            });
        });
    });

    static void Legs(Shape side, string tag)
    {
        // With the tag "_l" this binds to fore_l and cannon_l. Bend reaches 0.5 at height 0.4,
        // where the cannon bone has its joint, so the knee folds there; the hind leg does the same
        // at 0.42.
        side.On("fore" + tag, "cannon" + tag).Paint(Ink.Fur, 0.1f, 0.7f).At(0.135f, 0, 0.32f, leg => leg.Loft(8,
            new Ring(0.86f, 0.07f, 0.11f, X: -0.02f), new Ring(0.7f, 0.072f, 0.095f), new Ring(0.52f, 0.046f, 0.055f),
                new Ring(0.4f, 0.042f, 0.046f, Bend: 0.5f), new Ring(0.28f, 0.033f, 0.036f, Bend: 1),
                new Ring(0.12f, 0.036f, 0.04f, Bend: 1)));
        // Covers the leg's lower end at 0.12 and the hoof's top at 0.085.
        side.On("cannon" + tag).Paint(Ink.FurPale, 0.4f, 0.8f).At(0.135f, 0, 0.32f,
            sock => sock.Loft(8, new Ring(0.08f, 0.044f), new Ring(0.17f, 0.042f)));
        // No On of its own: the hoof relies on the cannon bone set for the sock, so the two must
        // stay in this order. The hind hoof relies on the hock in the same way.
        side.Paint(Ink.Black, 0.2f, 0.8f).At(0.135f, 0, 0.33f,
            hoof => hoof.Loft(8, new Ring(0, 0.055f, 0.062f), new Ring(0.085f, 0.043f, 0.045f, Z: -0.01f)));
        side.On("hind" + tag, "hock" + tag).Paint(Ink.Fur, 0.1f, 0.7f).At(0.145f, 0, -0.42f, leg => leg.Loft(8,
            new Ring(0.92f, 0.075f, 0.14f, X: -0.03f, Z: 0.02f), new Ring(0.74f, 0.085f, 0.13f),
                new Ring(0.56f, 0.058f, 0.08f, Z: 0.01f), new Ring(0.42f, 0.04f, 0.05f, Z: -0.05f, Bend: 0.5f),
                new Ring(0.28f, 0.034f, 0.038f, Z: -0.04f, Bend: 1),
                new Ring(0.12f, 0.036f, 0.04f, Z: -0.02f, Bend: 1)));
        side.On("hock" + tag).Paint(Ink.FurPale, 0.4f, 0.8f).At(0.145f, 0, -0.44f,
            sock => sock.Loft(8, new Ring(0.08f, 0.044f), new Ring(0.17f, 0.042f)));
        side.Paint(Ink.Black, 0.2f, 0.8f).At(0.145f, 0, -0.43f,
            hoof => hoof.Loft(8, new Ring(0, 0.055f, 0.062f), new Ring(0.085f, 0.043f, 0.045f, Z: -0.01f)));
    }

    static void Saddle(Shape stag)
    {
        // Wraps the trunk at the same height with slightly larger radii, 0.23 where the trunk has
        // about 0.21. Its Bend values are close to the trunk's at the same places, 0.4 against
        // 0.44 in the middle; if they drift apart, the back pokes through the cloth when it bends.
        stag.On("body", "chest").Paint(Ink.Red, 0.2f, 0.8f).At(0, 0.85f, -0.08f, cloth => cloth.Loft(12,
            new Ring(-0.2f, 0.222f, 0.217f, Z: -0.008f, Bend: 0.2f),
                new Ring(0, 0.23f, 0.226f, Z: -0.004f, Bend: 0.4f),
                new Ring(0.2f, 0.222f, 0.222f, Z: -0.006f, Bend: 0.7f)), pitch: 90);
        // Two narrow bands over the front and back edges of the cloth, with the Bend of the edge
        // they cover.
        stag.On("body", "chest").Paint(Ink.Gold, 0.4f, 0.9f).At(0, 0.85f, -0.08f, hem => hem.Loft(12,
            new Ring(-0.225f, 0.224f, 0.22f, Z: -0.008f, Bend: 0.2f),
                new Ring(-0.19f, 0.23f, 0.224f, Z: -0.008f, Bend: 0.2f))
            .Loft(12, new Ring(0.19f, 0.23f, 0.229f, Z: -0.008f, Bend: 0.7f),
                new Ring(0.225f, 0.226f, 0.225f, Z: -0.008f, Bend: 0.7f)), pitch: 90);
        stag.On("body", "chest").Paint(Ink.Leather, 0.2f, 0.9f).At(0, 1.08f, -0.08f, saddle =>
        {
            saddle.Ball(0.14f, 0.035f, 0.19f, 10, 5);
            saddle.At(0, 0.035f, 0.16f, horn => horn.Ball(0.05f, 0.05f, 0.03f, 7, 5));
            saddle.At(0, 0.04f, -0.16f, back => back.Ball(0.11f, 0.055f, 0.03f, 8, 5), pitch: -20);
        });
    }

    static void Idle(Pose pose, float t)
    {
        // The product rises between 0.35 and 0.5, holds, and is back at 0 by 0.95, so the head is
        // up again before the clip starts over.
        var graze = Ease.Step(0.35f, 0.5f, t) * (1 - Ease.Step(0.8f, 0.95f, t));
        Carry(pose, 0.006f * Ease.Wave(t * 2), 0);
        pose["neck"] = new(2 * Ease.Wave(t) + 10 * graze, 16 * graze, 0);
        pose["head"] = new(2 * Ease.Wave(t, 0.2f), 12 * graze, 6 * graze);
        // The flick is limited to 0.1 to 0.35 and is over when the head goes down.
        pose["tail"] = new(-8, 0, 22 * Ease.Wave(t * 4) * Ease.Bump(0.1f, 0.2f, 0.35f, t));
    }

    static void Trot(Pose pose, float t, float stride, float bounce)
    {
        // The body bobs twice in a cycle, once for either diagonal pair of legs.
        Carry(pose, bounce * Ease.Wave(t * 2), 1.5f * Ease.Wave(t * 2, 0.1f));
        pose["neck"] = new(4 * Ease.Wave(t * 2, 0.15f), 0, 0);
        // Turns against the neck by the same 4 degrees, so the head stays nearly level.
        pose["head"] = new(-4 * Ease.Wave(t * 2, 0.1f), 0, 0);
        pose["tail"] = new(-10, 0, 8 * Ease.Wave(t));
        // Legs move in diagonal pairs half a cycle apart, right fore with left hind and the
        // reverse. The 0.04 lets the hind leg of a pair run slightly ahead, which keeps the steps
        // from looking mechanical.
        Leg(pose, "fore_r", "cannon_r", t, stride, true);
        Leg(pose, "hind_l", "hock_l", t + 0.04f, stride, false);
        Leg(pose, "fore_l", "cannon_l", t + 0.5f, stride, true);
        Leg(pose, "hind_r", "hock_r", t + 0.54f, stride, false);
    }

    static void Gallop(Pose pose, float t)
    {
        Carry(pose, 0.075f * Ease.Wave(t), 7 * Ease.Wave(t, 0.22f));
        // Same wave as the body's pitch but against it, so of 7 degrees only 2 reach the front.
        pose["chest"] = new(-5 * Ease.Wave(t, 0.22f), 0, 0);
        pose["neck"] = new(14 + 7 * Ease.Wave(t, 0.6f), 0, 0);
        pose["head"] = new(-12, 0, 0);
        pose["tail"] = new(-44, 0, 0);
        // Unlike the trot, the forelegs move almost together and the hind legs follow about half a
        // cycle apart from them, with small offsets within a pair.
        Leg(pose, "fore_r", "cannon_r", t, 46, true);
        Leg(pose, "fore_l", "cannon_l", t + 0.12f, 46, true);
        Leg(pose, "hind_r", "hock_r", t + 0.52f, 44, false);
        Leg(pose, "hind_l", "hock_l", t + 0.62f, 44, false);
    }

    static void Leg(Pose pose, string upper, string lower, float phase, float stride, bool isFront)
    {
        pose[upper] = new(stride * Ease.Wave(phase), 0, 0);
        // Cut off at 0, so the lower leg folds only for part of the cycle and is straight for the
        // rest; the offset shifts that part against the swing of the upper leg.
        var lift = MathF.Max(0, Ease.Wave(phase, -0.22f));
        // Knee and hock fold in opposite directions, hence the two signs. With a stride of 22 and
        // full lift that is 46.2 degrees in front and -26.4 behind.
        pose[lower] = new((isFront ? 2.1f : -1.2f) * stride * lift, 0, 0);
    }

    /// <summary>The rider rises and falls with the back.</summary>
    static void Carry(Pose pose, float up, float pitch)
    {
        // The seat isn't a child of the body, so it needs the same shift, or the rider would sink
        // into the back or float over it.
        pose.Moves["body"] = pose.Moves["seat"] = new(0, up, 0);
        pose["body"] = new(pitch, 0, 0);
    }

    static void Attack(Pose pose, float t)
    {
        // First a rearing back, then the thrust. The two overlap from 0.35 to 0.5, so one flows
        // into the other, and both are 0 at the end, which returns the stag to its stance.
        var back = Ease.Bump(0, 0.3f, 0.5f, t);
        var toss = Ease.Bump(0.35f, 0.52f, 0.95f, t);
        Carry(pose, 0.02f * back, -6 * back + 5 * toss);
        // At 0.52 back is gone and toss is full: neck 62, head 26 and body 5 degrees add up and
        // bring the antlers down to the front.
        pose["neck"] = new(-16 * back + 62 * toss, 0, 0);
        pose["head"] = new(-10 * back + 26 * toss, 0, 0);
        pose["fore_r"] = new(-34 * back + 8 * toss, 0, 0);
        pose["cannon_r"] = new(62 * back, 0, 0);
        pose["fore_l"] = new(-8 * back - 14 * toss, 0, 0);
        pose["hind_r"] = pose["hind_l"] = new(8 * toss, 0, 0);
    }

    static void Hit(Pose pose, float t)
    {
        // Quick to its peak at 0.25 and slow to fade, as a blow is.
        var push = Ease.Bump(0, 0.25f, 1, t);
        Carry(pose, -0.03f * push, -5 * push);
        pose["neck"] = new(-20 * push, 14 * push, 0);
        pose["head"] = new(16 * push, 0, 12 * push);
        pose["fore_r"] = pose["fore_l"] = new(-10 * push, 0, 0);
    }

    static void Die(Pose pose, float t)
    {
        // The knees give way first, and the fall begins at 0.35, just before they are down. Both
        // stay at 1 afterwards, so unlike Attack and Hit this clip ends lying down.
        var kneel = Ease.Step(0, 0.4f, t);
        var fall = Ease.Step(0.35f, 0.85f, t);
        // In the end the body has sunk by 0.62, from 0.82 to 0.2, which is about half the trunk's
        // width, so after the roll of -86 it rests with its flank on the ground.
        pose.Moves["body"] = new(0.1f * fall, -0.22f * kneel - 0.4f * fall, 0);
        // Sinks as far as the body but takes neither its sideways shift nor its roll, so the seat
        // stays upright.
        pose.Moves["seat"] = new(0, -0.22f * kneel - 0.4f * fall, 0);
        // The forward tilt of the kneeling fades as the fall sets in and is 0 once the stag lies.
        pose["body"] = new(10 * kneel * (1 - fall), 0, -86 * fall);
        pose["neck"] = new(10 * kneel + 26 * fall, 0, 0);
        pose["head"] = new(8 * fall, 0, 0);
        // The folded forelegs loosen while it falls: the upper ones end at -50 + 18 = -32 degrees,
        // the lower at 90 - 40 = 50.
        pose["fore_r"] = pose["fore_l"] = new(-50 * kneel + 18 * fall, 0, 0);
        pose["cannon_r"] = pose["cannon_l"] = new(90 * kneel - 40 * fall, 0, 0);
        pose["hind_r"] = pose["hind_l"] = new(-26 * kneel, 0, 0);
        pose["hock_r"] = pose["hock_l"] = new(30 * kneel, 0, 0);
    }
}
