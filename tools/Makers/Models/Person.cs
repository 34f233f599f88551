/*
 * Supplies the parts from which people are put together: a rig, and separate meshes for body, cape
 * and armour. A caller makes the rig first and passes it to the mesh builders, which tie their
 * rings to its bones by name. Body works through torso, both sides and head, and Look picks the
 * colours and switches between skirt, hat and beard. Bone positions and mesh positions are both
 * measured from the ground in the same rest pose, so a joint moved in one must be moved in the
 * other.
 */
namespace Kelmo.Makers;

/// <summary>What tells one person from the other.</summary>
internal sealed record Look(Ink Hair, Ink Coat, Ink Trim, Ink Trousers, bool HasSkirt = false, bool HasHat = false,
    bool HasBeard = false);

/// <summary>Small people with large heads, a metre and a half tall.</summary>
internal static class Person
{
    /// <summary>
    /// Builds a new rig on every call. Positions are in the model's space: the hand at 0.575 is a
    /// height above the ground, not a distance from the elbow. AddPair links left to left and right
    /// to right where the parent is itself a pair. Cape and hem form a chain of their own behind
    /// the chest.
    /// </summary>
    public static Rig MakeRig() => new Rig()
        .Add("m_root", null, 0, 0.5f, 0, Pose.Rotation(new(0, 0, 90)))
        .Add("hips", "m_root", 0, 0.5f, 0)
        .Add("chest", "hips", 0, 0.68f, 0)
        .Add("head", "chest", 0, 0.94f, 0.01f)
        .AddPair("arm", "chest", 0.165f, 0.87f, 0)
        .AddPair("elbow", "arm", 0.235f, 0.71f, 0)
        .AddPair("hand", "elbow", 0.285f, 0.575f, 0.01f)
        .AddPair("leg", "hips", 0.085f, 0.47f, 0)
        .AddPair("knee", "leg", 0.09f, 0.26f, 0)
        .AddPair("foot", "knee", 0.09f, 0.07f, -0.01f)
        .Add("cape", "chest", 0, 0.88f, -0.12f)
        .Add("hem", "cape", 0, 0.56f, -0.18f)
        .Add("bind_head", "head", 0, 1.5f, 0)
        .Add("bind_chest", "chest", 0, 0.78f, 0.14f)
        .Add("bind_hand_l", "hand_l", -0.3f, 0.53f, 0.02f)
        .Add("bind_hand_r", "hand_r", 0.3f, 0.53f, 0.02f)
        .Add("bind_foot", "m_root", 0, 0, 0)
        .Add("trail", "bind_hand_r", 0.3f, 0.53f, 0.75f);

    public static Shape Body(string name, Rig rig, Look look)
    {
        var body = new Shape(name, rig) { Crease = 50 };
        Torso(body, look);
        // The callback runs for either side, and tag completes the bone names, as in "arm" + tag.
        body.Mirrored((side, tag) =>
        {
            Arm(side, tag, look);
            Leg(side, tag, look);
        });
        Head(body, look);
        return body;
    }

    /// <summary>
    /// The cape is a flat closed tube, with rings that grow wider and drift back on the way down.
    /// Bend rises from 0 to 1 around the hem bone at 0.56, so the upper part follows the cape bone
    /// and the lower edge the hem.
    /// </summary>
    public static Shape Cape(string name, Rig rig, Ink ink)
    {
        var cape = new Shape(name, rig) { Crease = 60 };
        cape.On("cape", "hem").Paint(ink, 0.05f, 0.7f);
        return cape.Loft(10,
            new Ring(0.9f, 0.15f, 0.035f, Z: -0.1f),
            new Ring(0.78f, 0.185f, 0.035f, Z: -0.15f, Bend: 0.1f),
            new Ring(0.6f, 0.21f, 0.035f, Z: -0.185f, Bend: 0.45f),
            new Ring(0.42f, 0.24f, 0.03f, Z: -0.21f, Bend: 0.85f),
            new Ring(0.27f, 0.26f, 0.02f, Z: -0.24f, Bend: 1));
    }

    /// <summary>
    /// The pads are tied to the upper arm and not to the chest, so they lift together with it.
    /// </summary>
    public static Shape Armour(string name, Rig rig)
    {
        var armour = new Shape(name, rig) { Crease = 45 };
        armour.Mirrored((side, tag) => side.On("arm" + tag)
            .At(0.185f, 0.88f, 0, pad => pad.Paint(Ink.Metal, 0.2f, 1).Ball(0.085f, 0.06f, 0.085f, 9, 5)
                .Paint(Ink.Gold, 0.3f, 1).Loft(9, new Ring(-0.035f, 0.09f), new Ring(-0.012f, 0.092f)), roll: -28));
        return armour;
    }

    static void Torso(Shape body, Look look)
    {
        // A skirt lowers the coat's edge from 0.37 to 0.16 and widens it. That edge follows the
        // hips alone, whatever the legs do.
        var hem = look.HasSkirt ? 0.16f : 0.37f;
        var flare = look.HasSkirt ? 0.22f : 0.182f;
        // Bend passes from the hips to the chest across the waist, with the half at 0.62, so a
        // twist of the chest is spread out instead of shearing the coat.
        body.On("hips", "chest").Paint(look.Coat, 0.1f, 0.8f).Loft(12,
            new Ring(hem, flare, flare * 0.85f),
            new Ring(0.5f, 0.135f, 0.115f),
            new Ring(0.62f, 0.138f, 0.115f, Bend: 0.5f, Square: 0.2f),
            new Ring(0.76f, 0.15f, 0.12f, Bend: 1, Square: 0.25f),
            new Ring(0.87f, 0.135f, 0.1f, Bend: 1, Square: 0.2f),
            new Ring(0.925f, 0.07f, 0.065f, Bend: 1));
        // At 0.143 the belt lies just outside the coat, which measures 0.135 to 0.138 there.
        body.On("hips").Paint(Ink.Leather, 0.2f, 0.8f).Loft(12,
            new Ring(0.515f, 0.143f, 0.123f), new Ring(0.565f, 0.143f, 0.123f));
        body.At(0, 0.54f, 0.122f, buckle => buckle.Paint(Ink.Gold, 0.4f, 1).Ball(0.03f, 0.028f, 0.014f, 6, 4, 0.6f));
        body.On("chest").Paint(look.Trim, 0.15f, 0.8f).Loft(12,
            new Ring(0.855f, 0.115f, 0.1f, Z: 0.005f), new Ring(0.885f, 0.135f, 0.118f, Z: 0.01f),
            new Ring(0.925f, 0.125f, 0.11f, Z: 0.005f), new Ring(0.95f, 0.085f, 0.08f));
        body.Paint(look.Trim, 0.4f, 0.6f).At(0, 0.7f, 0.112f, strip => strip.Ball(0.016f, 0.15f, 0.014f, 6, 6, 0.5f));
    }

    /// <summary>
    /// The arm is built hanging straight down and then rolled outwards by 22 degrees to meet its
    /// bones. A point 0.18 down the sleeve lands at about x 0.232, y 0.713, beside the elbow bone
    /// at 0.235 and 0.71. Change the roll and the bones no longer fit.
    /// </summary>
    static void Arm(Shape side, string tag, Look look) => side.At(0.165f, 0.88f, 0, arm =>
    {
        arm.On("arm" + tag, "elbow" + tag).Paint(look.Coat, 0.15f, 0.75f).Loft(8,
            new Ring(0.035f, 0.03f), new Ring(0.01f, 0.056f), new Ring(-0.08f, 0.054f),
                new Ring(-0.165f, 0.052f, Bend: 0.4f),
            new Ring(-0.23f, 0.056f, Bend: 1), new Ring(-0.28f, 0.064f, Bend: 1));
        arm.On("elbow" + tag).Paint(look.Trim, 0.3f, 0.8f).Loft(8, new Ring(-0.295f, 0.068f),
            new Ring(-0.262f, 0.066f));
        arm.On("hand" + tag).Paint(Ink.Skin, 0.3f, 0.7f).At(0, -0.335f, 0.005f,
            hand => hand.Ball(0.05f, 0.058f, 0.05f, 8, 5));
        arm.At(-0.04f, -0.325f, 0.025f, thumb => thumb.Ball(0.02f, 0.032f, 0.02f, 6, 4), roll: -20);
    }, roll: 22);

    static void Leg(Shape side, string tag, Look look)
    {
        // The X values lead the leg outwards from the hip to the knee bone's x of 0.09. Bend is
        // one half at 0.27, right by the knee at 0.26.
        side.On("leg" + tag, "knee" + tag).Paint(look.Trousers, 0.1f, 0.7f).Loft(8,
            new Ring(0.5f, 0.06f, X: 0.055f), new Ring(0.4f, 0.072f, X: 0.08f),
                new Ring(0.27f, 0.064f, X: 0.09f, Bend: 0.5f),
            new Ring(0.18f, 0.058f, X: 0.09f, Bend: 1));
        // The boot reaches up to 0.215 and is wider there than the trousers, whose open end at
        // 0.18 disappears inside it.
        side.On("knee" + tag).Paint(Ink.Leather, 0.15f, 0.75f).Loft(8,
            new Ring(0.05f, 0.058f, X: 0.09f), new Ring(0.15f, 0.062f, X: 0.09f), new Ring(0.215f, 0.076f, X: 0.09f));
        // There is no Paint here, so the foot keeps the leather of the boot.
        side.On("foot" + tag).At(0.092f, 0.045f, 0.03f, foot => foot.Loft(8,
            new Ring(-0.045f, 0.06f, 0.095f), new Ring(-0.01f, 0.066f, 0.105f),
                new Ring(0.03f, 0.052f, 0.075f, Z: -0.015f), new Ring(0.05f, 0.03f, 0.04f, Z: -0.02f)));
    }

    /// <summary>
    /// Everything below is measured from the middle of the head at 1.16, while the head bone sits
    /// at the neck at 0.94. A nod therefore swings the whole head about the neck.
    /// </summary>
    static void Head(Shape body, Look look) => body.On("head").At(0, 1.16f, 0.015f, head =>
    {
        head.Paint(Ink.Skin, 0.3f, 0.75f).Ball(0.222f, 0.2f, 0.205f, 14, 9, 0.18f);
        head.Mirrored((side, _) =>
        {
            side.Paint(Ink.Skin, 0.35f, 0.65f).At(0.222f, -0.02f, -0.01f, ear => ear.Ball(0.03f, 0.045f, 0.035f, 6, 4));
            side.Paint(Ink.Black, 0.2f, 0.5f).At(0.083f, -0.025f, 0.193f,
                eye => eye.Ball(0.026f, 0.041f, 0.014f, 8, 6), yaw: 18);
            side.Paint(Ink.White, 1, 1).At(0.079f, -0.009f, 0.208f, glint => glint.Ball(0.0085f, 0.011f, 0.006f, 5, 4),
                yaw: 18);
            side.Paint(Ink.SkinWarm, 0.5f, 0.7f).At(0.135f, -0.078f, 0.163f,
                cheek => cheek.Ball(0.03f, 0.018f, 0.012f, 7, 4), yaw: 36);
            side.Paint(look.Hair, 0.2f, 0.4f).At(0.085f, 0.042f, 0.194f,
                brow => brow.Ball(0.034f, 0.0085f, 0.01f, 6, 4), yaw: 18, roll: 6);
        });
        head.Paint(Ink.SkinWarm, 0.5f, 0.8f).At(0, -0.06f, 0.21f, nose => nose.Ball(0.016f, 0.014f, 0.016f, 6, 4));
        // The beard takes the place of the mouth, so only one of them is built.
        if (look.HasBeard)
            Beard(head, look.Hair);
        else
            head.Paint(Ink.Cap, 0.1f, 0.2f).At(0, -0.108f, 0.184f, mouth => mouth.Ball(0.026f, 0.0065f, 0.008f, 6, 4));
        Hair(head, look);
        if (look.HasHat)
            Hat(head);
    });

    static void Hair(Shape head, Look look)
    {
        // The lowest rings are set back by up to 0.085, which leaves the face free while the hair
        // covers the nape.
        head.Paint(look.Hair, 0.1f, 0.95f).At(0, 0.035f, -0.035f, hair => hair.Loft(14,
            new Ring(-0.13f, 0.13f, 0.1f, Z: -0.085f), new Ring(-0.08f, 0.215f, 0.175f, Z: -0.04f),
                new Ring(0.02f, 0.242f, 0.215f),
            new Ring(0.1f, 0.218f, 0.205f, Z: 0.012f), new Ring(0.165f, 0.15f, 0.145f, Z: 0.012f),
                new Ring(0.197f, 0.06f, 0.06f), new Ring(0.202f, 0)), pitch: -14);
        ReadOnlySpan<(float X, float Y, float Z, float Yaw, float Roll, float Length)> locks =
        [
            (-0.15f, 0.1f, 0.135f, -34, -28, 0.1f), (-0.075f, 0.118f, 0.18f, -15, -24, 0.105f),
                (0.015f, 0.125f, 0.19f, 2, -18, 0.1f),
            (0.095f, 0.115f, 0.172f, 20, 16, 0.1f), (0.165f, 0.095f, 0.125f, 40, 22, 0.095f),
        ];
        // The locks fan out around the forehead, with a yaw that grows with x from -34 to 40
        // degrees. Length places the last two rings: 0.1 puts the middle at -0.05 and the point at
        // -0.1.
        foreach (var (x, y, z, yaw, roll, length) in locks)
        {
            head.At(x, y, z, clump => clump.Loft(6,
                new Ring(0.045f, 0.02f, 0.016f, Z: -0.035f), new Ring(0.005f, 0.05f, 0.032f),
                    new Ring(-length * 0.5f, 0.032f, 0.024f, Z: 0.012f), new Ring(-length, 0, Z: 0.004f)),
                pitch: -6, yaw: yaw, roll: roll);
        }

        // HasSkirt also decides the hair. It adds a bun and leaves early, so the two tufts below
        // are for the others.
        if (look.HasSkirt)
        {
            head.At(0, 0.15f, -0.16f, bun => bun.Ball(0.085f, 0.08f, 0.08f, 9, 6));
            return;
        }

        head.At(0.02f, 0.235f, -0.02f,
            tuft => tuft.Loft(5, new Ring(-0.03f, 0.03f), new Ring(0.02f, 0.022f, Z: 0.004f),
            new Ring(0.075f, 0, Z: -0.03f)), pitch: -16, roll: -12);
        head.At(-0.03f, 0.225f, -0.05f,
            tuft => tuft.Loft(5, new Ring(-0.03f, 0.03f), new Ring(0.02f, 0.02f), new Ring(0.065f, 0, Z: -0.02f)),
            pitch: -30, roll: 18);
    }

    static void Beard(Shape head, Ink ink) => head.Paint(ink, 0.2f, 0.9f).At(0, -0.155f, 0.105f, beard => beard.Loft(9,
        new Ring(0.055f, 0.12f, 0.07f, Z: 0.005f), new Ring(0, 0.135f, 0.085f),
            new Ring(-0.09f, 0.085f, 0.06f, Z: 0.02f), new Ring(-0.16f, 0, Z: 0.03f)));

    /// <summary>
    /// The hat's tip comes to about 1.16 + 0.13 + 0.165 = 1.455, which stays below bind_head at
    /// 1.5.
    /// </summary>
    static void Hat(Shape head) => head.Paint(Ink.Straw, 0.25f, 0.95f).At(0, 0.13f, -0.01f, hat =>
    {
        hat.Loft(14, new Ring(-0.02f, 0.37f), new Ring(0.02f, 0.2f), new Ring(0.1f, 0.19f), new Ring(0.155f, 0.13f),
            new Ring(0.165f, 0));
        // The band is about 0.01 wider than the crown, so that it shows on the outside.
        hat.Paint(Ink.Red, 0.3f, 0.6f).Loft(14, new Ring(0.02f, 0.212f), new Ring(0.058f, 0.206f));
    }, pitch: -8);
}
