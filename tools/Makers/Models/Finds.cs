/*
 * Builds small props out of balls, boxes and lofted rings, each a single mesh without a rig. All
 * hands them out one by one as the caller enumerates, and builds them anew on each enumeration.
 * Every entry passes Pale a callback that adds the pieces; Pale prepares the shape, runs the
 * callback and wraps the result in a model. Hoop serves the two entries that need a circle, and
 * Bread goes without Pale because it brings its own colours.
 */
namespace Kelmo.Makers;

/// <summary>Small things that one collects. They are pale: the game gives each of them many colours.</summary>
internal static class Finds
{
    public static IEnumerable<Model> All()
    {
        yield return Pale("berry", berry => berry.Mirrored((side, _) => side.At(0.13f, 0.12f, 0, ball => ball.Ball(0.14f)))
            .At(0, 0.32f, 0.03f, ball => ball.Ball(0.14f)).Paint(Ink.Leaf, 0.3f, 0.9f)
            .At(0, 0.46f, 0, leaf => leaf.Ball(0.14f, 0.03f, 0.07f), roll: 20));
        yield return Pale("bottle", bottle => bottle.Loft(10, new Ring(0, 0.13f), new Ring(0.04f, 0.17f),
                new Ring(0.3f, 0.17f), new Ring(0.4f, 0.06f), new Ring(0.54f, 0.055f), new Ring(0.56f, 0.075f),
                new Ring(0.6f, 0.075f))
            .Paint(Ink.Leather, 0.4f, 0.9f).At(0, 0.6f, 0, cork => cork.Ball(0.05f, 0.05f)));
        yield return Pale("fern", fern =>
        {
            fern.Loft(5, new Ring(-0.35f, 0.012f), new Ring(0.3f, 0.01f));
            // Seven pairs of fronds climb the stem, from -0.12 to 0.33. Their length peaks between
            // i = 2 and i = 3 at 0.0805 and shrinks to 0.0535 at the tip. The callback reads the
            // loop variable itself, so it has to run before i moves on.
            for (var i = 0; i < 7; i++)
                fern.Mirrored((side, _) => side.At(0.05f, -0.12f + i * 0.075f, 0,
                    frond => frond.Ball(0.085f - MathF.Abs(i - 2.5f) * 0.009f, 0.035f, 0.012f, 6, 4), roll: 48));
        });
        yield return Pale("fish", fish => fish.Ball(0.3f, 0.14f, 0.09f, 12, 7)
            .At(-0.34f, 0, 0, tail => tail.Ball(0.06f, 0.15f, 0.025f, 6, 4))
            .At(0.02f, 0.13f, 0, fin => fin.Ball(0.1f, 0.06f, 0.02f, 6, 4), roll: -12)
            .Paint(Ink.Black, 0.2f, 0.4f).At(0.18f, 0.035f, 0.075f, eye => eye.Ball(0.025f)));
        yield return Pale("gem", gem => gem.Loft(7, new Ring(0, 0.001f), new Ring(0.24f, 0.24f), new Ring(0.33f, 0.15f)));
        // The shaft ends at 0.34 and the hoop's centre line comes down to 0.44 - 0.11 = 0.33, so
        // the two meet. Move one and the other must follow.
        yield return Pale("key", key => Hoop(key.At(0, -0.08f, 0, shaft => shaft.Box(0.05f, 0.42f, 0.05f))
            .At(0.07f, -0.08f, 0, tooth => tooth.Box(0.12f, 0.05f, 0.05f))
            .At(0.07f, 0.02f, 0, tooth => tooth.Box(0.1f, 0.05f, 0.05f)), 0.44f, 0.11f, 0.032f));
        yield return Pale("leaf", leaf => leaf.Loft(8, new Ring(-0.2f, 0.012f), new Ring(0, 0.02f), new Ring(0.08f, 0.14f, 0.02f),
            new Ring(0.2f, 0.18f, 0.025f), new Ring(0.36f, 0.1f, 0.02f), new Ring(0.5f, 0)));
        yield return Pale("ring", ring => Hoop(ring, 0, 0.2f, 0.04f).At(0, 0.27f, 0, stone => stone.Ball(0.09f, 0.08f, 0.08f, 6, 4)));
        yield return Pale("shell", shell =>
        {
            // Ribs fan out from a common foot, at -57 to 57 degrees. The square of i shortens the
            // outer ones: 0.2 in the middle, 0.128 at either end.
            for (var i = -3; i <= 3; i++)
                shell.At(0, 0, 0, rib => rib.At(0, 0.2f, 0, part => part.Ball(0.055f, 0.2f - i * i * 0.008f, 0.05f, 7, 6)),
                    roll: i * 19);
            shell.At(0, 0.01f, 0, foot => foot.Ball(0.09f, 0.05f, 0.05f));
        });
        yield return Pale("stone", stone => stone.Ball(0.24f, 0.17f, 0.2f, 7, 5)
            .At(0.2f, -0.08f, -0.08f, small => small.Ball(0.1f, 0.08f, 0.1f, 6, 4)));
    }

    /// <summary>A brown loaf, for those who are hungry.</summary>
    public static Model Bread()
    {
        var bread = new Shape("bread");
        bread.Paint(Ink.Wood, 0.5f, 1).Ball(0.34f, 0.17f, 0.2f, 12, 7);
        // The outer cuts tilt by 14 degrees in opposite directions, which follows the curve of the
        // loaf.
        for (var i = -1; i <= 1; i++)
            bread.Paint(Ink.Cream, 0.4f, 0.9f).At(i * 0.15f, 0.145f, 0.05f,
                cut => cut.Ball(0.03f, 0.03f, 0.11f, 6, 4), yaw: 25, roll: -i * 14);
        return new Model("bread", "prop", [bread]);
    }

    /// <summary>
    /// The snow paint is set before the callback runs, so pieces stay pale until the callback
    /// paints for itself.
    /// </summary>
    static Model Pale(string name, Action<Shape> add)
    {
        var shape = new Shape(name) { Crease = 30 };
        add(shape.Paint(Ink.Snow, 0.35f, 1));
        return new Model(name, "prop", [shape]);
    }

    /// <summary>
    /// Each ball is stretched along the circle to overlap its neighbours: at radius 0.2 the centres
    /// lie about 0.09 apart, while a ball of width 0.04 is 0.12 long. A much larger radius would
    /// need more parts.
    /// </summary>
    static Shape Hoop(Shape shape, float height, float radius, float width)
    {
        const int Parts = 14;
        for (var i = 0; i < Parts; i++)
            shape.At(0, height, 0, turned => turned.At(0, radius, 0, part => part.Ball(width * 1.5f, width, width, 6, 4)),
                roll: 360f / Parts * i);
        return shape;
    }
}
