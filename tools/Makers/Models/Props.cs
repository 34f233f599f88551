/*
 * Builds props from boxes, balls, slabs and lofted rings, from things held in a hand to a bridge
 * and a gate. All yields the models lazily; Thing makes one shape and one model of the same name,
 * while the signpost is put together from three shapes. The builders work on the Shape they are
 * given and chain calls on it. Where a part has no Paint of its own it relies on the ink set
 * before, so the order of calls matters for colour. LanternHead is shared by signpost, lamp and
 * gate, and the roofs come from Houses.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Things that stand about and things one carries.</summary>
internal static class Props
{
    public static IEnumerable<Model> All()
    {
        yield return Thing("m_sword", Sword, "small");
        yield return Thing("m_chest", Chest, "small");
        // Three shapes with names of their own in one model, so post, board and lantern stay
        // apart. The lantern's top is 0.2 above its middle, and 1.02 + 0.2 = 1.22 is the height of
        // the arm that Post builds; move both together.
        yield return new Model("m_signpost", "small",
            [Make("m_signpost", Post), Make("m_signpost_board", Board),
            Make("m_signpost_lantern", post => post.At(0.36f, 1.02f, 0, LanternHead))]);
        yield return Thing("m_potion", Potion);
        // The coin is lofted lying down and then pitched by 90 to stand on edge. The inner piece
        // reaches 0.026 to either side against the disc's 0.02, so it stands out on both faces.
        yield return Thing("m_coin",
            coin => coin.At(0, 0.12f, 0,
            disc => disc.Paint(Ink.Gold, 0.85f, 1).Loft(14, new Ring(-0.02f, 0.1f), new Ring(0.02f, 0.1f))
            .Paint(Ink.Leather, 0.4f, 0.7f).Loft(4, new Ring(-0.026f, 0.05f), new Ring(0.026f, 0.05f)), pitch: 90));
        yield return Thing("barrel", Barrel, "small");
        // The edge posts reach to 0.27 + 0.045 = 0.315, just beyond the box's side at 0.3. Were
        // they flush, the two surfaces would flicker through each other.
        yield return Thing("crate", crate => crate.Paint(Ink.WoodPale, 0.2f, 0.8f).Box(0.6f, 0.6f, 0.6f)
            .Paint(Ink.Wood, 0.2f,
                0.9f).Mirrored((side, _) =>
                side.At(0.27f, 0, 0.27f, edge => edge.Box(0.09f, 0.63f, 0.09f)).At(0.27f, 0, -0.27f,
                edge => edge.Box(0.09f, 0.63f, 0.09f)))
            .At(0, 0.56f, 0, lid => lid.Box(0.63f, 0.07f, 0.1f)), "small");
        yield return Thing("lamp", Lamp, "small");
        yield return Thing("fence", Fence, "small");
        yield return Thing("well", Well);
        yield return Thing("bench", Bench, "small");
        yield return Thing("stall", Stall);
        yield return Thing("bridge", Bridge, "small");
        yield return Thing("bridge_deck", Deck);
        yield return Thing("gate", Gate);
    }

    /// <summary>
    /// Model and shape get the same name; the material is "prop" unless the caller says otherwise.
    /// </summary>
    static Model Thing(string name, Action<Shape> add, string material = "prop") => new(name, material, [Make(name, add)]);

    static Shape Make(string name, Action<Shape> add)
    {
        var shape = new Shape(name);
        add(shape);
        return shape;
    }

    /// <summary>The grip is at the origin and the blade points forward, as it lies in a hand.</summary>
    static void Sword(Shape sword) => sword.At(0, 0, 0, blade =>
    {
        // Built upright along y and laid forward by the pitch of 90 at the end, so heights here
        // are distances along the sword. The small third number of the rings makes the blade flat.
        blade.Paint(Ink.Metal, 0.3f, 1).Loft(4, new Ring(0.1f, 0.045f, 0.012f), new Ring(0.6f, 0.036f, 0.01f),
            new Ring(0.74f, 0));
        // The guard spans 0.063 to 0.107 and so covers the gap between the grip's end at 0.08 and
        // the blade's start at 0.1.
        blade.Paint(Ink.Gold, 0.3f, 1).At(0, 0.085f, 0, guard => guard.Ball(0.12f, 0.022f, 0.026f, 8, 5, 0.5f));
        blade.Paint(Ink.Leather, 0.2f, 0.7f).Loft(7, new Ring(-0.09f, 0.017f), new Ring(0.08f, 0.019f));
        blade.Paint(Ink.Red, 0.4f, 1).At(0, -0.105f, 0, pommel => pommel.Ball(0.028f, 0.028f, 0.028f, 7, 5));
    }, pitch: 90);

    static void Chest(Shape chest)
    {
        chest.Paint(Ink.Wood, 0.2f, 0.8f).Box(0.8f, 0.32f, 0.5f, 1.02f);
        // A roll of 90 lays the loft across the chest, so a ring's first radius becomes height and
        // its second depth. The lid's middle is at 0.34, so its lower half vanishes in the box and
        // only the vault shows.
        chest.At(0, 0.34f, 0, lid => lid.Loft(12, new Ring(-0.41f, 0.17f, 0.255f), new Ring(0.41f, 0.17f, 0.255f)),
            roll: 90);
        // Runs from 0.29 to 0.35 and hides the seam where the box ends at 0.32.
        chest.Paint(Ink.Gold, 0.3f, 0.95f).At(0, 0.29f, 0, rim => rim.Box(0.85f, 0.06f, 0.55f));
        // The bands are 0.015 larger than the lid all round, and the straps, 0.54 deep, meet them
        // at 0.27 in front and behind.
        chest.Mirrored((side, _) =>
            side.At(0.3f, 0.34f, 0,
            band => band.Loft(12, new Ring(-0.035f, 0.185f, 0.27f), new Ring(0.035f, 0.185f, 0.27f)), roll: 90)
            .At(0.3f, 0, 0, strap => strap.Box(0.07f, 0.3f, 0.54f)));
        chest.At(0, 0.27f, 0.28f, clasp => clasp.Ball(0.06f, 0.07f, 0.03f, 6, 4, 0.6f));
    }

    static void Post(Shape post)
    {
        post.Paint(Ink.Wood, 0.1f, 0.9f).Loft(6, new Ring(0, 0.07f), new Ring(1.5f, 0.05f), new Ring(1.58f, 0));
        // A roll of -90 points the arm to positive x, over the place where All hangs the lantern.
        post.At(0, 1.22f, 0, arm => arm.Loft(5, new Ring(0, 0.022f), new Ring(0.42f, 0.018f)), roll: -90);
        post.Paint(Ink.Stone, 0.2f, 0.8f).At(0.06f, 0.03f, 0.05f,
            stone => stone.Ball(0.13f, 0.08f, 0.11f, 6, 4)).At(-0.09f, 0.02f, 0,
            stone => stone.Ball(0.1f, 0.07f, 0.1f, 6, 4));
    }

    static void Board(Shape board)
    {
        board.Paint(Ink.WoodPale, 0.3f, 0.9f).At(-0.02f, 0.86f, 0.05f, plank => plank.Slab(
            [new(-0.42f, 0, 0), new(-0.42f, 0, 0.04f), new(0.3f, 0, 0.04f), new(0.3f, 0, 0)], 0.2f), yaw: 8, roll: 3);
        // Takes the plank's yaw and roll, so that the line stays parallel to its face; turn the
        // two together.
        board.Paint(Ink.Leather, 0.3f, 0.5f).At(-0.1f, 0.945f, 0.105f, line => line.Box(0.4f, 0.025f, 0.01f), yaw: 8,
            roll: 3);
    }

    static void LanternHead(Shape lantern)
    {
        // The origin is the middle of the light, not the foot: the head reaches from -0.11 to 0.2.
        // Callers have to place and scale it with that in mind.
        lantern.Paint(Ink.Glow, 0.2f, 1).Loft(6, new Ring(-0.08f, 0.05f), new Ring(0.08f, 0.062f));
        lantern.Paint(Ink.Night, 0.3f, 0.8f).Loft(6, new Ring(0.08f, 0.09f), new Ring(0.16f, 0.02f),
            new Ring(0.2f, 0.015f));
        lantern.Loft(6, new Ring(-0.11f, 0.05f), new Ring(-0.08f, 0.065f));
    }

    static void Potion(Shape potion)
    {
        potion.Paint(Ink.Pink, 0.1f, 1).Loft(10, new Ring(0, 0.07f), new Ring(0.04f, 0.11f), new Ring(0.12f, 0.1f),
            new Ring(0.18f, 0.045f));
        // Starts with the ring that the pink part ends with, so the glass runs on without a step.
        potion.Paint(Ink.White, 0.4f, 0.9f).Loft(10, new Ring(0.18f, 0.045f), new Ring(0.24f, 0.038f),
            new Ring(0.255f, 0.05f), new Ring(0.27f, 0.05f));
        potion.Paint(Ink.Leather, 0.3f, 0.9f).Loft(8, new Ring(0.26f, 0.035f), new Ring(0.31f, 0.038f));
    }

    static void Barrel(Shape barrel)
    {
        barrel.Paint(Ink.Wood, 0.15f, 0.85f).Loft(12, new Ring(0, 0.24f), new Ring(0.2f, 0.3f), new Ring(0.5f, 0.3f),
            new Ring(0.72f, 0.25f));
        // The hoops follow the belly and stand about 0.01 off it: at 0.13 the barrel's radius is
        // 0.279 and the hoop's 0.29. If the barrel's rings change, these must too.
        barrel.Paint(Ink.StoneDark, 0.3f, 0.8f).Loft(12, new Ring(0.13f, 0.29f), new Ring(0.2f, 0.308f)).Loft(12,
            new Ring(0.5f, 0.308f), new Ring(0.57f, 0.294f));
    }

    static void Lamp(Shape lamp)
    {
        lamp.Paint(Ink.StoneDark, 0.2f, 0.7f).Loft(8, new Ring(0, 0.16f), new Ring(0.14f, 0.13f),
            new Ring(0.2f, 0.07f));
        lamp.Paint(Ink.Night, 0.1f, 0.9f).Loft(6, new Ring(0.2f, 0.045f), new Ring(2.1f, 0.035f));
        // At scale 1.8 the head's foot comes to 2.24 - 0.198 = 2.042, so the pole's end at 2.1 is
        // inside it.
        lamp.At(0, 2.24f, 0, head => head.At(0, 0, 0, LanternHead, scale: 1.8f));
    }

    static void Fence(Shape fence)
    {
        for (var i = 0; i < 4; i++)
        {
            // Neighbours lean to opposite sides by unequal amounts, which makes the fence look
            // built by hand.
            var lean = i % 2 == 0 ? 2 : -2.5f;
            fence.Paint(Ink.WoodPale, 0.05f, 0.95f).At(-0.75f + i * 0.5f, 0, 0,
                post => post.Box(0.12f, 0.78f, 0.09f, 0.8f).At(0, 0.78f, 0,
                tip => tip.Loft(4, new Ring(0, 0.06f), new Ring(0.08f, 0))), roll: lean);
        }

        // The rails are 2 long and the outer posts stand at 0.75, so pieces set 2 apart keep the
        // spacing of 0.5 between posts across the joint.
        fence.Paint(Ink.WoodPale, 0.3f, 0.6f).At(0, 0.26f, 0.055f, rail => rail.Box(2, 0.08f, 0.04f), roll: 1).At(0,
            0.54f, 0.055f, rail => rail.Box(2, 0.08f, 0.04f), roll: -1);
    }

    static void Well(Shape well)
    {
        // Twelve stones of 30 degrees make a row, and each row is turned by 15, half a stone, so
        // that the joints don't stand above one another. At radius 0.78 the stones are about 0.40
        // apart and 0.42 wide, so they overlap and leave no slit.
        for (var row = 0; row < 3; row++)
            for (var i = 0; i < 12; i++)
                well.Paint(i % 3 == row ? Ink.StoneDark : Ink.Stone, 0.2f + row * 0.1f, 0.6f + row * 0.1f).At(0,
                    row * 0.23f, 0, turned => turned.At(0, 0, 0.78f, stone => stone.Box(0.42f, 0.22f, 0.26f, 0.94f)),
                    yaw: i * 30 + row * 15);
        // Rests on the three rows: 3 * 0.23 = 0.69.
        well.Paint(Ink.Stone, 0.5f, 0.95f).Loft(16, new Ring(0.69f, 0.98f), new Ring(0.78f, 0.98f));
        // The well has no real hole. The kerb is a full disc, and this dark one lies 0.005 above
        // it to look like the shaft.
        well.Paint(Ink.Night, 0.1f, 0.2f).Loft(16, new Ring(0.78f, 0.66f), new Ring(0.785f, 0.66f));
        well.Paint(Ink.Wood, 0.1f,
            0.8f).Mirrored((side, _) => side.At(0.8f, 0.75f, 0, post => post.Box(0.13f, 1.35f, 0.13f)));
        well.At(0, 1.75f, 0, roller => roller.Loft(8, new Ring(-0.8f, 0.07f), new Ring(0.8f, 0.07f)), roll: 90);
        // The rope hangs at z 0.07, the roller's radius, and so leaves the roller at its front.
        // Its lower end at 1.15 is the bucket's rim, 0.95 + 0.2.
        well.Paint(Ink.Straw, 0.3f, 0.7f).Loft(5, new Ring(1.15f, 0.014f, Z: 0.07f), new Ring(1.75f, 0.014f, Z: 0.07f));
        well.Paint(Ink.WoodPale, 0.2f, 0.8f).At(0, 0.95f, 0.07f,
            bucket => bucket.Loft(9, new Ring(0, 0.11f), new Ring(0.2f, 0.14f)));
        well.At(0, 2.06f, 0, roof => Houses.Roof(roof, Ink.Roof, 2.3f, 1.7f, 0.62f, 0.09f));
    }

    static void Bench(Shape bench)
    {
        bench.Paint(Ink.WoodPale, 0.3f, 0.9f).At(0, 0.4f, 0, seat => seat.Box(1.5f, 0.07f, 0.4f));
        // The back and the arms that hold it lean by the same -12 degrees; if only one changes,
        // they part.
        bench.At(0, 0.62f, -0.2f, back => back.Box(1.5f, 0.2f, 0.05f), pitch: -12);
        bench.Paint(Ink.Wood, 0.1f,
            0.7f).Mirrored((side, _) =>
            side.At(0.58f, 0, 0, leg => leg.Box(0.1f, 0.4f, 0.36f)).At(0.58f, 0.4f, -0.18f,
            arm => arm.Box(0.08f, 0.42f, 0.06f), pitch: -12));
    }

    static void Stall(Shape stall)
    {
        stall.Paint(Ink.WoodPale, 0.1f, 0.8f).At(0, 0, 0.25f, table => table.Box(2.3f, 0.85f, 0.8f));
        stall.Paint(Ink.Wood, 0.5f, 0.9f).At(0, 0.85f, 0.25f, top => top.Box(2.5f, 0.08f, 0.95f));
        stall.Paint(Ink.Wood, 0.1f,
            0.8f).Mirrored((side, _) =>
            side.At(1.15f, 0, 0.65f, post => post.Box(0.1f, 2.2f, 0.1f)).At(1.15f, 0, -0.65f,
            post => post.Box(0.1f, 2.55f, 0.1f)));
        for (var i = 0; i < 6; i++)
        {
            // Six strips of 0.46 lie edge to edge from -1.38 to 1.38. The first slab falls by 0.42
            // towards the front, and the second hangs from there: it starts at -0.6 and is 0.2
            // high, so its top at -0.4 meets the slope's edge.
            stall.Paint(i % 2 == 0 ? Ink.Red : Ink.Cream, 0.3f, 0.9f).At(-1.15f + i * 0.46f, 2.5f, -0.8f, cloth =>
                cloth.Slab([new(-0.23f, 0, 0), new(-0.23f, -0.42f, 1.85f), new(0.23f, -0.42f, 1.85f),
                    new(0.23f, 0, 0)], 0.05f)
                    .Slab([new(-0.23f, -0.6f, 1.83f), new(-0.23f, -0.6f, 1.88f), new(0.23f, -0.6f, 1.88f),
                        new(0.23f, -0.6f, 1.83f)], 0.2f));
        }

        ReadOnlySpan<Ink> fruit = [Ink.Red, Ink.LeafGold, Ink.LeafFresh, Ink.Violet];
        for (var basket = 0; basket < 4; basket++)
        {
            // Copied out of the span, which the lambda below can't capture.
            var ink = fruit[basket];
            stall.Paint(Ink.Straw, 0.2f, 0.8f).At(-0.85f + basket * 0.56f, 0.93f, 0.3f, bowl =>
            {
                bowl.Loft(9, new Ring(0, 0.16f), new Ring(0.14f, 0.22f));
                for (var i = 0; i < 5; i++)
                {
                    // The first four fruits lie a quarter turn apart. The fifth would fall on the
                    // first again, so it goes to the middle and higher up.
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / 4);
                    bowl.Paint(ink, 0.3f, 1).At(i == 4 ? 0 : sin * 0.1f, i == 4 ? 0.24f : 0.17f,
                        i == 4 ? 0 : cos * 0.1f, ball => ball.Ball(0.075f, 0.075f, 0.075f, 7, 5));
                }
            });
        }
    }

    /// <summary>What one walks on, without the rails.</summary>
    static void Planks(Shape bridge)
    {
        for (var i = -6; i <= 6; i++)
        {
            // Runs from -1 to 1; dividing by 6f keeps the fraction that whole numbers would drop.
            var along = i / 6f;
            // The arch is a parabola, 0.42 high in the middle and 0 at the ends. Its slope at the
            // ends is 2 * 0.42 / 2.6, about 18 degrees, which gives the pitch. The planks are
            // 0.433 apart and 0.4 deep, hence the gaps.
            bridge.Paint(i % 2 == 0 ? Ink.WoodPale : Ink.Wood, 0.3f, 0.8f).At(0, 0.42f * (1 - along * along),
                along * 2.6f, plank => plank.Box(1.9f, 0.1f, 0.4f), pitch: 18 * along);
        }
    }

    /// <summary>What people walk on: the tops of the planks without the gaps between them.</summary>
    static void Deck(Shape bridge)
    {
        // These repeat measures of Planks: half of the 1.9 width, the last plank's far edge at 2.6
        // + 0.2, and the plank's thickness. The deck fits the planks only while both agree.
        const float side = 0.95f, end = 2.8f, thickness = 0.1f;
        var line = new List<Vector3> { new(0, 0.035f, -end) };
        // The same arch as in Planks, raised by the thickness because boxes stand on their base.
        // For i = 3 it gives 0.1 + 0.42 * 0.75 = 0.415 at z 1.3.
        for (var i = -6; i <= 6; i++)
            line.Add(new Vector3(0, thickness + 0.42f * (1 - i * i / 36f), i / 6f * 2.6f));
        line.Add(new Vector3(0, 0.035f, end));
        var (left, right, down) = (new Vector3(-side, 0, 0), new Vector3(side, 0, 0), new Vector3(0, -thickness, 0));
        for (var i = 0; i + 1 < line.Count; i++)
        {
            var (from, to) = (line[i], line[i + 1]);
            // Top, underside and the two sides of one stretch. The corners are ordered so that the
            // cross product of the first two edges points outwards; swapping two corners would
            // turn a face inside out.
            bridge.Paint(Ink.Wood, 0.3f, 0.8f).Face(1, from + left, to + left, to + right, from + right)
                .Face(0, from + down + right, to + down + right, to + down + left, from + down + left)
                .Face(0, from + down + left, to + down + left, to + left, from + left)
                .Face(0, to + down + right, from + down + right, from + right, to + right);
        }

        // Stretches share their cross-sections and need no walls between them, so only the two
        // outer ends are closed.
        var (first, last) = (line[0], line[^1]);
        bridge.Face(0, last + down + left, last + down + right, last + right, last + left)
            .Face(0, first + down + right, first + down + left, first + left, first + right);
    }

    static void Bridge(Shape bridge)
    {
        Planks(bridge);
        bridge.Paint(Ink.Wood, 0.2f, 0.9f).Mirrored((side, _) =>
        {
            // Posts follow a slightly lower arch than the planks, 0.38 against 0.42, so their feet
            // are sunk in the deck.
            for (var i = -2; i <= 2; i++)
                side.At(0.92f, 0.38f * (1 - i * i / 4f), i * 1.25f, post => post.Box(0.11f, 0.75f, 0.11f));
            for (var i = -2; i < 2; i++)
            {
                // Heights of the rail at this post and the next, 0.68 above their feet. The loop
                // stops before 2 because five posts have four spans.
                var (from, to) = (0.38f * (1 - i * i / 4f) + 0.68f, 0.38f * (1 - (i + 1) * (i + 1) / 4f) + 0.68f);
                // The rail sits midway and is tilted along the slope. From the middle post it
                // falls from 1.06 to 0.965, so it lies at 1.0125 with a pitch of about 4.3
                // degrees; a positive pitch lowers the far end, hence from - to. The steepest span
                // is 1.28 long, so 1.32 makes the rails overlap at the posts.
                side.At(0.92f, (from + to) / 2, (i + 0.5f) * 1.25f, rail => rail.Box(0.08f, 0.08f, 1.32f),
                    pitch: MathF.Atan2(from - to, 1.25f) * 180 / MathF.PI);
            }
        });
    }

    static void Gate(Shape gate)
    {
        gate.Mirrored((side, _) =>
        {
            side.Paint(Ink.Stone, 0.1f, 0.8f).At(1.9f, 0, 0, tower => tower.Box(1.1f, 3.3f, 1.1f, 0.9f));
            side.Paint(Ink.StoneDark, 0.3f, 0.8f).At(1.9f, 0, 0, foot => foot.Box(1.3f, 0.5f, 1.3f, 0.94f)).At(1.9f,
                3.2f, 0, rim => rim.Box(1.25f, 0.25f, 1.25f));
            // A loft of four sides has to be turned by 45 degrees for its edges to run along those
            // of the square tower.
            side.At(1.9f, 3.45f, 0,
                roof => roof.Paint(Ink.RoofBlue, 0.1f, 0.95f).Loft(4, new Ring(0, 0.95f, 0.95f), new Ring(1.2f, 0)),
                yaw: 45);
            side.Paint(Ink.Red, 0.1f, 0.9f).At(1.9f, 1.5f, 0.56f,
                flag => flag.Slab([new(-0.2f, 0, 0), new(-0.2f, 0, 0.03f), new(0.2f, 0, 0.03f), new(0.2f, 0, 0)], 1.2f)
                .Paint(Ink.Gold, 0.5f, 0.9f).At(0, 0.75f, 0.035f, sign => sign.Ball(0.1f, 0.1f, 0.012f, 4, 4)));
        });
        // Half of 2.9 is 1.45, beyond the towers' inner faces at 1.35, so the beam's ends are
        // buried in the stone.
        gate.Paint(Ink.Wood, 0.2f, 0.8f).At(0, 2.75f, 0, beam => beam.Box(2.9f, 0.34f, 0.5f));
        gate.Paint(Ink.Roof, 0.2f, 0.9f).At(0, 3.1f, 0, roof => Houses.Roof(roof, Ink.Roof, 2.9f, 1.1f, 0.5f, 0.1f));
        gate.At(0, 2.35f, 0, light => light.At(0, 0, 0, LanternHead, scale: 1.5f));
    }
}
