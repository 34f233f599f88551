/*
 * Builds models of plants and stones by lofting rings of few sides into lumps, stems and blades.
 * All yields them lazily: when the caller asks for the next one, Make seeds the shared random
 * source, runs the builder on a new Shape and wraps the result as a Model. The builders take their
 * unevenness from that source through Vary, so the order of draws is part of a plant's look, and
 * one draw more shifts those after it. As the source is static, models have to be built one after
 * another.
 */
namespace Kelmo.Makers;

/// <summary>Trees, bushes, flowers and stones with visible facets.</summary>
internal static class Plants
{
    public static IEnumerable<Model> All()
    {
        // The two trees share Broad, but their seeds differ, so tree_gold gets other lumps as well
        // as another ink.
        yield return Make("tree", 1, tree => Broad(tree, Ink.Leaf), "tree");
        yield return Make("tree_gold", 2, tree => Broad(tree, Ink.LeafGold), "tree");
        yield return Make("birch", 3, tree => Slim(tree, Ink.LeafFresh), "birch");
        yield return Make("pine", 4, Pine, "pine");
        yield return Make("bush", 5,
            bush => Crown(bush, Ink.Leaf,
            [(0, 0.3f, 0, 0.48f), (0.38f, 0.22f, 0.1f, 0.34f), (-0.34f, 0.2f, 0.14f, 0.32f)]));
        yield return Make("rock", 6, rock => Crown(rock, Ink.Stone, [(0, 0.2f, 0, 0.6f), (0.5f, 0.08f, 0.2f, 0.34f)]),
            "small");
        yield return Make("cliff", 7,
            rock => Crown(rock, Ink.StoneDark, [(0, 0.8f, 0, 1.7f), (1.2f, 0.3f, 0.4f, 1.1f), (-1.1f, 0.2f, 0.3f, 1)]),
            "prop");
        yield return Make("flowers", 8, Flowers);
        yield return Make("grass", 9, tuft => tuft.Blades(Grass));
        yield return Make("reeds", 10, Reeds);
        yield return Make("lilies", 11, Lilies);
        yield return Make("toadstool", 12, Toadstools);
        // The stone begins 0.3 below the origin, which keeps its foot buried on uneven ground. The
        // rune stands at z 0.38, close to the stone's front, and leans back by 5 degrees because
        // the stone narrows upwards.
        yield return Make("menhir", 13, stone => stone.Paint(Ink.Stone, 0, 0.9f).Loft(6,
            new Ring(-0.3f, 0.75f, 0.5f), new Ring(0.6f, 0.72f, 0.46f), new Ring(1.7f, 0.6f, 0.4f, X: 0.08f),
                new Ring(2.5f, 0.42f, 0.3f, X: 0.02f), new Ring(2.72f, 0, X: 0.05f))
            .Paint(Ink.Teal, 0.6f, 1).At(0.02f, 1.35f, 0.38f,
                rune => rune.Box(0.07f, 0.5f, 0.05f).At(0, 0.3f, 0, arm => arm.Box(0.26f, 0.06f, 0.05f), roll: 30),
                pitch: -5), "prop");
    }

    static Model Make(string name, int seed, Action<Shape> add, string material = "plant")
    {
        var shape = new Shape(name) { Crease = 12 };
        // Has to come before add, so that a model turns out the same whatever was built before it.
        noise = new Random(seed);
        add(shape);
        return new Model(name, material, [shape]);
    }

    /// <summary>
    /// The 0 only fills the field until a seed comes; Make and the public Toadstool both replace it
    /// before anything is drawn.
    /// </summary>
    static Random noise = new(0);

    /// <summary>
    /// NextSingle gives 0 to 1, which is stretched to -amount to amount: a draw of 0.75 with amount
    /// 12 gives (1.5 - 1) * 12 = 6.
    /// </summary>
    static float Vary(float amount) => (noise.NextSingle() * 2 - 1) * amount;

    /// <summary>Closes the trunk where the crown begins that the tree's material may take away.</summary>
    static Shape Stump(this Shape tree, int sides, float height, float width, float x = 0) =>
        tree.Paint(Ink.Wood, 0.3f, 0.8f).Loft(sides, new Ring(height - 0.1f, width, X: x), new Ring(height, width, X: x));

    static void Broad(Shape tree, Ink leaves)
    {
        // The stump has to follow the trunk and stay just inside it. At height 0.78 the trunk's
        // radius is about 0.192 and its lean about 0.033, hence 0.185 and 0.033 here. Whoever
        // changes the trunk's rings must work these out again, or the stump shows through or
        // leaves a gap.
        tree.Stump(7, 0.78f, 0.185f, 0.033f).Paint(Ink.Bark, 0.1f, 0.7f).Loft(7, new Ring(0, 0.34f), new Ring(0.25f, 0.22f),
            new Ring(1.2f, 0.17f, X: 0.06f), new Ring(2.2f, 0.13f, X: 0.02f));
        // The branches end near (0.72, 1.9) and (-0.56, 2.0), inside the two side lumps of the
        // crown, so their cut ends stay hidden.
        tree.At(0.05f, 1.3f, 0, branch => branch.Loft(5, new Ring(0, 0.09f), new Ring(0.9f, 0.05f)),
            roll: -48).At(0.05f, 1.5f, 0, branch => branch.Loft(5, new Ring(0, 0.08f), new Ring(0.8f, 0.05f)),
            roll: 50, pitch: 12);
        Crown(tree, leaves,
            [(0, 2.75f, 0, 1.12f), (0.82f, 2.3f, 0.2f, 0.74f), (-0.8f, 2.35f, 0.1f, 0.78f),
            (0.1f, 2.3f, -0.75f, 0.76f), (0.05f, 2.2f, 0.78f, 0.72f), (0.2f, 3.45f, 0, 0.74f)]);
    }

    static void Slim(Shape tree, Ink leaves)
    {
        tree.Stump(6, 0.78f, 0.12f, 0.045f).Paint(Ink.Snow, 0.1f, 0.9f).Loft(6, new Ring(0, 0.16f),
            new Ring(1.4f, 0.1f, X: 0.08f), new Ring(2.8f, 0.07f, X: 0.02f));
        tree.Paint(Ink.Black, 0.4f, 0.6f);
        // The inner At pushes a mark out to the bark and the outer one swings it round the trunk.
        // Steps of 137 degrees keep the marks from lining up. The small shifts in x and z follow
        // the trunk's lean and taper.
        for (var i = 0; i < 5; i++)
            tree.At(0.02f + i * 0.014f, 0.4f + i * 0.32f, 0,
                turned => turned.At(0, 0, 0.115f - i * 0.006f, mark => mark.Box(0.09f, 0.025f, 0.03f)), yaw: i * 137);
        Crown(tree, leaves,
            [(0.05f, 2.4f, 0, 0.68f), (0.32f, 1.95f, 0.1f, 0.48f), (-0.28f, 2.05f, -0.1f, 0.5f),
            (0.04f, 3.05f, 0, 0.55f), (0.02f, 3.6f, 0, 0.36f)]);
    }

    static void Pine(Shape tree)
    {
        tree.Stump(6, 0.55f, 0.165f).Paint(Ink.Bark, 0.1f, 0.5f).Loft(6, new Ring(0, 0.22f), new Ring(0.9f, 0.14f));
        for (var tier = 0; tier < 4; tier++)
        {
            // A tier is 1.15 high but the next starts only 0.78 above it, so they overlap by 0.37.
            // Tier 3 has its foot at 2.99 and a width of 0.43; a sixth tier would have a negative
            // width.
            var (foot, width) = (0.65f + tier * 0.78f, 1.18f - tier * 0.25f);
            // The first ring lies higher than the second, so the underside is hollow and the rim
            // hangs down.
            tree.Paint(Ink.Pine, 0.02f + tier * 0.1f, 0.6f + tier * 0.12f).At(0, foot, 0, cone => cone.Loft(8,
                new Ring(0.16f, width * 0.4f), new Ring(0, width), new Ring(0.5f, width * 0.55f), new Ring(1.15f, 0)),
                    yaw: tier * 23, roll: Vary(3));
        }
    }

    /// <summary>Uneven lumps, each given by centre and radius.</summary>
    static void Crown(Shape shape, Ink ink, ReadOnlySpan<(float X, float Y, float Z, float Size)> lumps)
    {
        foreach (var (x, y, z, size) in lumps)
        {
            // Yaw, roll and pitch are drawn before At is entered, the rings' values only when the
            // lambda runs. The radii vary in proportion to size, but the shifts in X and Z don't,
            // so small lumps look more crooked than big ones.
            shape.Paint(ink, 0.08f, 0.95f).At(x, y, z, lump => lump.Loft(7,
                new Ring(-size * 0.82f, size * (0.4f + Vary(0.05f)), X: Vary(0.06f)),
                new Ring(-size * 0.4f, size * (0.9f + Vary(0.08f)), X: Vary(0.05f)),
                new Ring(size * 0.12f, size * (1 + Vary(0.08f)), Z: Vary(0.05f)),
                new Ring(size * 0.58f, size * (0.74f + Vary(0.08f)), X: Vary(0.06f)),
                new Ring(size * 0.88f, size * 0.3f, Z: Vary(0.05f)),
                new Ring(size * 0.94f, 0)), yaw: Vary(180), roll: Vary(12), pitch: Vary(12));
        }
    }

    static void Flowers(Shape patch)
    {
        ReadOnlySpan<Ink> inks = [Ink.Pink, Ink.White, Ink.LeafGold, Ink.Violet, Ink.Pink, Ink.White, Ink.Red];
        for (var i = 0; i < inks.Length; i++)
        {
            // 2.4 radians is about 137.5 degrees, the golden angle, which spreads the flowers in a
            // spiral without rows while reach grows from 0.1 to 0.43.
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            // The ink is copied out because a lambda can't capture a span. The height is drawn
            // once here, so that stem, bloom and heart agree on it.
            var (ink, reach, height) = (inks[i], 0.1f + 0.055f * i, 0.2f + Vary(0.06f));
            patch.At(sin * reach, 0, cos * reach, flower =>
            {
                flower.Paint(Ink.Leaf, 0, 0.5f).Blades(stem => stem.Loft(3, new Ring(0, 0.014f), new Ring(height, 0.01f)));
                flower.Paint(ink, 0.4f, 1).At(0, height, 0,
                    bloom => bloom.Loft(5, new Ring(0, 0.01f), new Ring(0.045f, 0.062f), new Ring(0.055f, 0)));
                flower.Paint(Ink.Gold, 0.6f, 1).At(0, height + 0.05f, 0,
                    heart => heart.Loft(4, new Ring(0, 0.022f), new Ring(0.02f, 0)));
            }, roll: Vary(10), pitch: Vary(10));
        }
    }

    static void Grass(Shape tuft)
    {
        for (var i = 0; i < 9; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            // Blades further out lean more, from -8 degrees for the first to -24 for the ninth, so
            // the tuft opens outwards.
            tuft.Paint(i % 3 == 0 ? Ink.Grass : Ink.Leaf, 0, 0.6f).At(sin * 0.02f * i, 0, cos * 0.02f * i,
                blade => blade.Loft(3, new Ring(0, 0.028f, 0.012f), new Ring(0.14f, 0.02f, 0.008f, X: 0.02f),
                    new Ring(0.3f + Vary(0.08f), 0, X: 0.09f)), yaw: i * 139, roll: -8 - i * 2);
        }
    }

    static void Reeds(Shape patch)
    {
        for (var i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var height = 0.9f + Vary(0.25f);
            // The reeds start 0.2 below the origin. The lambda reads i, which the passes of the
            // loop share, so it has to run before the loop moves on; those with an even i get a
            // head.
            patch.At(sin * 0.05f * i, -0.2f, cos * 0.05f * i, reed =>
            {
                reed.Paint(Ink.Leaf, 0, 0.6f).Blades(stem => stem.Loft(3, new Ring(0, 0.022f), new Ring(height, 0.01f)));
                if (i % 2 == 0)
                    reed.Paint(Ink.Leather, 0.2f, 0.8f).At(0, height, 0,
                        head => head.Loft(5, new Ring(-0.02f, 0.02f), new Ring(0.02f, 0.036f), new Ring(0.2f, 0.034f),
                        new Ring(0.24f, 0)));
            }, roll: Vary(9), pitch: Vary(9));
        }
    }

    static void Lilies(Shape patch)
    {
        ReadOnlySpan<(float X, float Z, float Size)> leaves =
            [(0, 0, 0.34f), (0.55f, 0.2f, 0.26f), (-0.3f, 0.5f, 0.24f), (0.2f, -0.55f, 0.2f)];
        foreach (var (x, z, size) in leaves)
            patch.Paint(Ink.LeafFresh, 0.3f, 0.7f).At(x, 0, z,
                leaf => leaf.Loft(9, new Ring(0, size * 0.95f), new Ring(0.025f, size)));
        // The bloom sits at 0.03, just above the first leaf's top at 0.025. Its last ring drops
        // back to 0.06, which makes it a cup.
        patch.Paint(Ink.Pink, 0.3f, 1).At(0.05f, 0.03f, 0.05f,
            bloom => bloom.Loft(7, new Ring(0, 0.05f), new Ring(0.1f, 0.13f), new Ring(0.12f, 0.04f),
            new Ring(0.06f, 0)));
    }

    /// <summary>As those grow that hide in the wood.</summary>
    public static Model Toadstool(Ink cap)
    {
        // The seed is set here because this way round doesn't pass through Make; without it the
        // lean would depend on what was built before.
        noise = new Random(12);
        var shape = new Shape("toadstool") { Crease = 12 };
        Toadstool(shape, 0, 0, 1, cap);
        return new Model("toadstool", "plant", [shape]);
    }

    /// <summary>Brown, so that nobody takes them for those that walk.</summary>
    static void Toadstools(Shape group)
    {
        Toadstool(group, 0, 0, 0.7f, Ink.Wood);
        Toadstool(group, 0.42f, 0.2f, 0.45f, Ink.Wood);
        Toadstool(group, -0.3f, 0.34f, 0.35f, Ink.WoodPale);
    }

    static void Toadstool(Shape group, float x, float z, float size, Ink cap) => group.At(x, 0, z, stool =>
    {
        stool.Paint(Ink.Stem, 0.1f, 0.8f).Loft(7, new Ring(0, 0.13f), new Ring(0.3f, 0.09f), new Ring(0.55f, 0.08f));
        // The cap starts inside at 0.5, drops to its brim at 0.46 and then rises, so it is hollow
        // below; the stem's end at 0.55 is hidden in it.
        stool.Paint(cap, 0.1f, 0.95f).Loft(9, new Ring(0.5f, 0.1f), new Ring(0.46f, 0.38f), new Ring(0.6f, 0.32f),
            new Ring(0.74f, 0.16f), new Ring(0.78f, 0));
        // Dots belong to Ink.Cap alone, so the wooden-coloured group stays plain.
        if (cap != Ink.Cap)
            return;
        for (var i = 0; i < 4; i++)
            stool.Paint(Ink.White, 0.5f, 1).At(0, 0.62f, 0,
                turned => turned.At(0, 0, 0.27f,
                dot => dot.Loft(5, new Ring(-0.01f, 0.05f), new Ring(0.03f, 0.03f)), pitch: 40), yaw: i * 90);
    }, roll: Vary(8), scale: size);
}
