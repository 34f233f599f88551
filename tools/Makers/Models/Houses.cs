/*
 * Assembles the houses and the windmill from boxes, lofts and single faces. House stacks base,
 * walls, optional upper floor, gables and roof from the ground up, then adds chimney, door and
 * windows to the finished sizes. Beams, Door, Window, Pane and Chimney add their pieces to the
 * shape they are given, in its local space with +z as the front; a yaw about the centre brings
 * them to another wall. Roof covers the houses and also serves as the canopy over a door. The
 * windmill is a model of two shapes, because its sails are kept apart from the tower.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Half-timbered houses with leaning roofs and warm windows. The door looks to +z.</summary>
internal static class Houses
{
    public static IEnumerable<Model> All()
    {
        yield return House("house", Ink.Roof, 4.2f, 3.6f, 2.3f, hasUpperFloor: false);
        yield return House("house_tall", Ink.RoofBlue, 4, 3.8f, 2.2f, hasUpperFloor: true);
        yield return House("house_wide", Ink.Roof, 6.2f, 4, 2.4f, hasUpperFloor: false);
        yield return new Model("windmill", "prop", [Tower(), Sails()]);
    }

    /// <summary>A saddle roof along x with a sagging ridge, open below.</summary>
    public static void Roof(Shape roof, Ink ink, float width, float depth, float height, float thickness)
    {
        const int Steps = 4;
        // Four strips run along x, and each has an upper and a lower plate on both slopes. The
        // shade alternates by 0.08 from strip to strip, so that neighbours can be told apart.
        for (var i = 0; i < Steps; i++)
        {
            var (left, right) = (Along(i), Along(i + 1));
            foreach (var side in (ReadOnlySpan<int>)[1, -1])
            {
                var eaves = depth / 2 * side;
                var (a, b) = (new Vector3(left.X, left.Y, 0), new Vector3(right.X, right.Y, 0));
                var (c, d) = (new Vector3(right.X, -0.1f, eaves), new Vector3(left.X, -0.1f, eaves));
                // The break between the plates lies 55 percent of the way down and 7 percent of
                // the height below the straight line. That makes the upper plate steeper and the
                // lower one flatter.
                var middleA = Vector3.Lerp(a, d, 0.55f) - Vector3.UnitY * 0.07f * height;
                var middleB = Vector3.Lerp(b, c, 0.55f) - Vector3.UnitY * 0.07f * height;
                Plate(a, b, middleB, middleA, 0.8f + 0.08f * (i % 2), side);
                Plate(middleA, middleB, c, d, 0.56f + 0.08f * (i % 2), side);
            }
        }

        roof.Paint(Ink.Wood, 0.4f, 0.8f).At(0, height - 0.02f, 0,
            ridge => ridge.Box(width * 1.02f, thickness * 1.2f, thickness * 2));

        // Gives x and height of a ridge point. The square keeps the ends at full height and lowers
        // the middle to 94 percent: for i = 0, 2 and 4, at is -1, 0 and 1.
        Vector2 Along(int i)
        {
            var at = i / (float)Steps * 2 - 1;
            return new Vector2(at * width / 2, height * (0.94f + 0.06f * at * at));
        }

        // Expects a and b on the upper edge, c below b and d below a. It draws the top, the
        // underside, the lower edge and both ends; the upper edge stays open.
        void Plate(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float shade, int side)
        {
            var down = Vector3.UnitY * thickness;
            roof.Paint(ink);
            // On the back slope z is mirrored, which would reverse the turning of the corners.
            // Swapping the ends of both edges restores it for all five faces, so this has to come
            // before the first of them.
            if (side < 0)
                (a, b, c, d) = (b, a, d, c);
            roof.Face(shade, a, b, c, d);
            roof.Face(0.12f, a - down, d - down, c - down, b - down);
            roof.Face(0.25f, d, c, c - down, d - down);
            roof.Face(0.3f, a, d, d - down, a - down);
            roof.Face(0.3f, c, b, b - down, c - down);
        }
    }

    /// <summary>
    /// Here floor is the height at which the ground floor ends, not the height of its walls. The
    /// walls start at 0.4, just inside the base that reaches 0.45, and therefore measure floor -
    /// 0.4.
    /// </summary>
    static Model House(string name, Ink roof, float width, float depth, float floor, bool hasUpperFloor)
    {
        var house = new Shape(name);
        house.Paint(Ink.Stone, 0.1f, 0.7f).Box(width + 0.25f, 0.45f, depth + 0.25f, 0.97f);
        house.Paint(Ink.Plaster, 0.15f, 0.85f).At(0, 0.4f, 0, walls => walls.Box(width, floor - 0.4f, depth));
        Beams(house, width, depth, 0.4f, floor);
        var top = floor;
        if (hasUpperFloor)
        {
            // The upper floor juts out by 0.25 on every side, so its windows add 0.25 to the
            // wall's distance. The callbacks below read width when they run, and must do so before
            // width, depth and top are changed to the upper floor's values for the gables and the
            // roof.
            house.Paint(Ink.Plaster, 0.3f, 0.95f).At(0, floor, 0, walls => walls.Box(width + 0.5f, 1.9f, depth + 0.5f));
            Beams(house, width + 0.5f, depth + 0.5f, floor, floor + 1.9f);
            Window(house, -width / 4, floor + 0.95f, depth / 2 + 0.25f);
            Window(house, width / 4, floor + 0.95f, depth / 2 + 0.25f);
            house.At(0, 0, 0, side => Window(side, 0, floor + 0.95f, width / 2 + 0.25f), yaw: 90);
            house.At(0, 0, 0, side => Window(side, 0, floor + 0.95f, width / 2 + 0.25f), yaw: -90);
            (top, width, depth) = (floor + 1.9f, width + 0.5f, depth + 0.5f);
        }

        // From here on the sizes are those of the topmost floor. A rise of 0.52 times the depth
        // gives the gables a pitch of about 46 degrees.
        var rise = depth * 0.52f;
        foreach (var side in (ReadOnlySpan<int>)[1, -1])
        {
            var x = width / 2 * side;
            var (front, back, peak) =
                (new Vector3(x, top, depth / 2), new Vector3(x, top, -depth / 2), new Vector3(x, top + rise, 0));
            house.Paint(Ink.Plaster);
            if (side > 0)
                house.Face(0.72f, back, peak, front);
            else
                house.Face(0.72f, front, peak, back);
            house.Paint(Ink.Wood, 0.2f, 0.7f).At(x, top, 0, post => post.Box(0.1f, rise * 0.9f, 0.16f));
            house.At(x + side * 0.01f, top + rise * 0.42f, 0, light => Pane(light, 0.26f, 0.26f), yaw: side * 90);
        }

        // The added 0.9 and 1.1 let the roof reach 0.45 past each gable and 0.55 past the front
        // and back walls.
        house.At(0, top + 0.05f, 0, saddle => Roof(saddle, roof, width + 0.9f, depth + 1.1f, rise + 0.3f, 0.16f));
        // The chimney's foot is at 0.4 of the rise, where the gable line is still at 0.64, so it
        // starts hidden beneath the roof.
        Chimney(house, width * 0.28f, top + rise * 0.4f, -depth * 0.18f);
        // Takes the overhang off again, to set the door and lower windows into the ground floor's
        // wall. For house_tall the depth is now 4.3, and 2.15 - 0.25 gives back 1.9, half of the
        // first 3.8.
        var doorDepth = hasUpperFloor ? depth / 2 - 0.25f : depth / 2;
        Door(house, width * (hasUpperFloor ? -0.2f : -0.22f), doorDepth);
        Window(house, width * 0.22f, 1.35f, doorDepth);
        house.At(0, 0, 0, side => Window(side, 0, 1.35f, (hasUpperFloor ? width - 0.5f : width) / 2), yaw: 90);
        return new Model(name, "prop", [house]);
    }

    static void Beams(Shape house, float width, float depth, float low, float high)
    {
        house.Paint(Ink.Wood, 0.15f, 0.75f);
        for (var corner = 0; corner < 4; corner++)
        {
            // The lowest bit of corner picks the side in x and the next one the side in z, so 0 to
            // 3 visit all four corners.
            var (x, z) = ((corner & 1) == 0 ? -width / 2 : width / 2, (corner & 2) == 0 ? -depth / 2 : depth / 2);
            house.At(x, low, z, post => post.Box(0.2f, high - low, 0.2f));
        }

        // One pass serves two walls: side gives the front or back for the first three timbers, and
        // the left or right wall for the last beam.
        foreach (var side in (ReadOnlySpan<int>)[1, -1])
        {
            var front = depth / 2 * side;
            house.At(0, high - 0.16f, front, beam => beam.Box(width, 0.17f, 0.12f));
            house.At(0, low, front, post => post.Box(0.14f, high - low, 0.1f));
            house.At(width * 0.42f, low + 0.08f, front, brace => brace.Box(0.12f, (high - low) * 0.98f, 0.08f),
                roll: 24);
            house.At(width / 2 * side, high - 0.16f, 0, beam => beam.Box(0.12f, 0.17f, depth));
        }
    }

    /// <summary>
    /// The pieces are layered towards +z: the frame ends at 0.08, the leaf at 0.12, and the knob is
    /// centred at 0.14. The caller gives the wall's plane as front; the height always counts from
    /// the ground.
    /// </summary>
    static void Door(Shape house, float x, float front) => house.At(x, 0, front, door =>
    {
        door.Paint(Ink.Wood, 0.2f, 0.7f).At(0, 0.3f, 0, frame => frame.Box(1.12f, 1.72f, 0.16f));
        door.Paint(Ink.Teal, 0.15f, 0.8f).At(0, 0.35f, 0.06f, leaf => leaf.Box(0.86f, 1.52f, 0.12f));
        door.Paint(Ink.Gold, 0.5f, 0.9f).At(0.29f, 1.05f, 0.14f, knob => knob.Ball(0.04f, 0.04f, 0.04f, 6, 4));
        door.Paint(Ink.Stone, 0.3f, 0.9f).At(0, 0, 0.35f, step => step.Box(1.3f, 0.2f, 0.7f, 0.95f)).At(0, 0.18f, 0.2f,
            step => step.Box(1.1f, 0.16f, 0.4f, 0.95f));
        door.At(0, 2.08f, 0.02f, canopy => Roof(canopy, Ink.Roof, 1.5f, 1.1f, 0.26f, 0.07f));
    });

    /// <summary>
    /// Here y is the middle of the glass, not its lower edge. Shutters, box and flowers are placed
    /// for a pane of 0.36 by 0.42, so a new pane size means moving them too.
    /// </summary>
    static void Window(Shape house, float x, float y, float front) => house.At(x, y, front, window =>
    {
        Pane(window, 0.36f, 0.42f);
        window.Paint(Ink.RoofBlue, 0.2f,
            0.9f).Mirrored((side, _) =>
            side.At(0.58f, -0.42f, 0.05f, shutter => shutter.Box(0.32f, 0.84f, 0.06f), yaw: -14));
        window.Paint(Ink.Wood, 0.3f, 0.8f).At(0, -0.6f, 0.16f, box => box.Box(0.9f, 0.16f, 0.22f));
        ReadOnlySpan<Ink> flowers = [Ink.Pink, Ink.LeafGold, Ink.Red, Ink.White];
        for (var i = 0; i < 4; i++)
        {
            // A lambda can't capture a span, so the colour is copied out first.
            var ink = flowers[i];
            window.At(-0.32f + i * 0.21f, -0.42f, 0.17f,
                flower => flower.Paint(Ink.Leaf, 0.2f, 0.9f).Ball(0.1f, 0.07f, 0.09f, 6, 4).Paint(ink, 0.5f,
                1).At(0.02f, 0.06f, 0.03f, bloom => bloom.Ball(0.05f, 0.045f, 0.05f, 6, 4)));
        }
    });

    /// <summary>A lit window with frame and cross, looking to +z.</summary>
    static void Pane(Shape window, float halfWidth, float halfHeight)
    {
        // Boxes rise from their origin, hence the shift by -halfHeight to centre the window. The
        // fronts lie at 0.06 for the frame, 0.08 for the glass and 0.095 for the bars; on one
        // plane they would cover or cut into each other.
        window.Paint(Ink.Wood, 0.2f, 0.8f).At(0, -halfHeight - 0.07f, 0,
            frame => frame.Box(halfWidth * 2 + 0.16f, halfHeight * 2 + 0.14f, 0.12f));
        window.Paint(Ink.Glow, 0.15f, 0.9f).At(0, -halfHeight, 0.03f,
            glass => glass.Box(halfWidth * 2, halfHeight * 2, 0.1f));
        window.Paint(Ink.Wood, 0.3f, 0.7f).At(0, -halfHeight, 0.05f,
            bar => bar.Box(0.05f, halfHeight * 2, 0.09f)).At(0, -0.025f, 0.05f,
            bar => bar.Box(halfWidth * 2, 0.05f, 0.09f));
    }

    static void Chimney(Shape house, float x, float y, float z) => house.At(x, y, z, chimney => chimney
        .Paint(Ink.Stone, 0.1f, 0.8f).Box(0.62f, 1.9f, 0.62f, 0.86f)
        .Paint(Ink.StoneDark, 0.3f, 0.8f).At(0, 1.85f, 0, rim => rim.Box(0.68f, 0.16f, 0.68f)).At(0, 2, 0,
            pot => pot.Paint(Ink.Roof, 0.3f, 0.8f).Loft(7, new Ring(0, 0.15f), new Ring(0.26f, 0.12f))));

    static Shape Tower()
    {
        var mill = new Shape("windmill");
        mill.Paint(Ink.Stone, 0.1f, 0.7f).Loft(8, new Ring(0, 2.1f), new Ring(1.1f, 1.95f));
        mill.Paint(Ink.Plaster, 0.15f, 0.9f).Loft(8, new Ring(1.1f, 1.85f), new Ring(5.2f, 1.3f));
        // The bands are a little wider than the plaster behind them. At 3.1 the wall measures
        // about 1.58 and the band 1.64.
        mill.Paint(Ink.Wood, 0.3f, 0.7f).Loft(8, new Ring(3.1f, 1.64f), new Ring(3.25f, 1.62f)).Loft(8,
            new Ring(5.1f, 1.45f), new Ring(5.35f, 1.45f));
        mill.Paint(Ink.Roof, 0.1f, 0.95f).Loft(8, new Ring(5.3f, 1.75f), new Ring(6.4f, 0.9f), new Ring(7.3f, 0));
        // Pitched by 90 degrees, the loft's upward axis points to +z. The axle ends at 0.9 + 1.35
        // = 2.25, just past the sails' Place at 2.2, and both share the height 5.5: change them
        // together.
        mill.At(0, 5.5f, 0.9f,
            axle => axle.Paint(Ink.Wood, 0.3f, 0.8f).Loft(7, new Ring(0, 0.16f), new Ring(1.35f, 0.13f)), pitch: 90);
        Door(mill, 0, 1.95f);
        // The pitch leans the window back with the wall, which narrows by 0.55 over 4.1, or about
        // 7.6 degrees.
        mill.At(0, 4.05f, 1.42f, light => Pane(light, 0.26f, 0.32f), pitch: -8);
        return mill;
    }

    /// <summary>A mesh of its own, so that it can turn about the axle.</summary>
    static Shape Sails()
    {
        // The arms are built about the shape's own origin, and Place alone says where the hub
        // belongs. Adding the offset to the pieces instead would take the origin away from the
        // axle.
        var sails = new Shape("windmill_sails") { Place = new Vector3(0, 5.5f, 2.2f) };
        for (var i = 0; i < 4; i++)
        {
            sails.At(0, 0, 0, arm =>
            {
                arm.Paint(Ink.Wood, 0.3f, 0.8f).Box(0.13f, 3.4f, 0.1f);
                arm.Paint(Ink.Cream, 0.3f, 0.95f).At(0.36f, 0.9f, 0, cloth => cloth.Box(0.62f, 2.4f, 0.035f), yaw: 10);
                for (var bar = 0; bar < 5; bar++)
                    arm.Paint(Ink.Wood, 0.4f, 0.6f).At(0.36f, 0.95f + bar * 0.56f, 0.03f,
                        lath => lath.Box(0.66f, 0.05f, 0.05f), yaw: 10);
            }, roll: i * 90);
        }

        sails.Paint(Ink.Gold, 0.3f, 0.9f).Ball(0.24f, 0.24f, 0.2f, 8, 5);
        return sails;
    }
}
