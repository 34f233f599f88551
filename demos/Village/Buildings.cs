/*
 * Builds the meshes of houses, picture frames and trees out of boxes, lathed outlines and grids.
 * Each public method fills one MeshBuilder, whose current colour applies to the shapes added after
 * it, so the order of colour changes and shapes matters. House and Frame share Roof, and House
 * hangs its lanterns with Lantern. In a lathe outline, x is the radius and y the height above the
 * given centre.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Shapes of the village, coloured by their vertices.</summary>
public static class Buildings
{
    /// <summary>
    /// These colours have alpha 0, and the places below that scale a colour set alpha back to 0 to
    /// match.
    /// </summary>
    static readonly Colour Wood = new(0.36f, 0.17f, 0.12f, 0);
    static readonly Colour Plaster = new(0.9f, 0.87f, 0.8f, 0);
    static readonly Colour Stone = new(0.56f, 0.55f, 0.52f, 0);
    static readonly Colour Tile = new(0.34f, 0.41f, 0.45f, 0);
    static readonly Colour Lamp = new(0.95f, 0.3f, 0.16f, 0);
    static readonly Colour Gold = new(0.9f, 0.72f, 0.3f, 0);

    /// <summary>Stands on the ground and opens toward -z.</summary>
    public static Mesh House(float width, float depth)
    {
        const float floor = 0.4f, eaves = 3;
        var builder = new MeshBuilder { Colour = Stone };
        builder.AddBox(new Vector3(0, floor / 2, 0), new Vector3(width + 1, floor, depth + 1));
        // The step is half as high as the floor and reaches 0.05 into the base, so no gap shows
        // between them.
        builder.AddBox(new Vector3(0, floor / 4, -depth / 2 - 0.8f), new Vector3(1.8f, floor / 2, 0.7f));
        builder.Colour = Plaster;
        // The walls stop 0.75 behind the front edge at -depth / 2, which leaves a porch behind the
        // pillars.
        builder.AddBox(new Vector3(0, (floor + eaves) / 2, 0.3f), new Vector3(width - 0.3f, eaves - floor, depth - 0.9f));
        builder.Colour = Wood;
        // Just ahead of the wall's face, so that thin boxes centred here stick out of it. With
        // depth 6 the wall is at -2.25 and the door reaches from -2.38 to -2.22.
        var front = -depth / 2 + 0.7f;
        builder.AddBox(new Vector3(0, floor + 1.05f, front), new Vector3(1.5f, 2.1f, 0.16f));
        builder.AddBox(new Vector3(0, eaves - 0.12f, -depth / 2), new Vector3(width, 0.24f, 0.2f));
        for (var i = 0; i < 4; i++)
        {
            // Spreads four pillars evenly from end to end: with width 9 they stand at -4.35,
            // -1.45, 1.45 and 4.35.
            var x = (i / 3f - 0.5f) * (width - 0.3f);
            builder.AddLathe(new Vector3(x, 0, -depth / 2), 10, new(0.13f, floor), new(0.11f, eaves));
        }

        foreach (var side in new[] { -1, 1 })
        {
            builder.Colour = Wood;
            builder.AddBox(new Vector3(side * width * 0.32f, floor + 1.4f, front), new Vector3(width * 0.2f, 1, 0.12f));
            Lantern(builder, new Vector3(side * width * 0.16f, eaves - 0.75f, -depth / 2));
        }

        Roof(builder, width / 2 + 1.1f, depth / 2 + 1.1f, eaves, 1.9f);
        return builder.Build("House");
    }

    /// <summary>A frame for a picture of 16 by 9, two metres above the ground.</summary>
    public static Mesh Frame(float width)
    {
        // For a width of 5.4 this is 3.0375. A picture hung in the frame needs the same ratio and
        // the same 2 metres below it.
        var height = width * 9 / 16;
        var builder = new MeshBuilder { Colour = Wood };
        foreach (var side in new[] { -1, 1 })
        {
            builder.AddLathe(new Vector3(side * (width / 2 + 0.15f), 0, 0), 12, new(0.2f, 0), new(0.16f, 0.3f), new(0.14f, height + 2.5f));
            // The loop's side means left and right for the posts but bottom and top here: -1 puts
            // the beam just under the picture, 1 just above it.
            builder.AddBox(new Vector3(0, 2 + height / 2 + side * (height / 2 + 0.08f), 0), new Vector3(width + 0.2f, 0.16f, 0.2f));
        }

        // The board's front face is at z 0.03, so a picture must hang in front of that to be seen.
        builder.AddBox(new Vector3(0, 2 + height / 2, 0.06f), new Vector3(width, height, 0.06f));
        Roof(builder, width / 2 + 0.8f, 0.7f, height + 2.4f, 0.5f);
        return builder.Build("Frame");
    }

    /// <summary>
    /// Draws from the caller's random numbers, so each call makes a different crown and moves the
    /// sequence on for later users.
    /// </summary>
    public static Mesh Tree(Random random, Colour leaves)
    {
        var builder = new MeshBuilder { Colour = new Colour(0.3f, 0.22f, 0.17f, 0) };
        builder.AddLathe(default, 9, new(0.26f, 0), new(0.16f, 0.5f), new(0.12f, 1.6f), new(0.07f, 2.8f));
        for (var i = 0; i < 9; i++)
        {
            // Steps of 2.4 radians, about 137.5 degrees, keep the clumps of leaves from lining up
            // above one another.
            var angle = i * 2.4f;
            var (sine, cosine) = MathF.SinCos(angle);
            // The first clump sits on the trunk's axis. The others reach out by 0.5 to 1.25, and
            // the farther ones are made smaller and lower.
            var reach = i == 0 ? 0 : 0.5f + random.NextSingle() * 0.75f;
            var size = 0.95f - reach * 0.3f + random.NextSingle() * 0.2f;
            // Scaling the colour also scales its alpha, so alpha is set again afterwards.
            builder.Colour = (leaves * (0.82f + random.NextSingle() * 0.3f)) with { A = 0 };
            var centre = new Vector3(sine * reach, 2.9f + random.NextSingle() * 0.9f - reach * 0.35f, cosine * reach);
            builder.AddLathe(centre, 10, new(0, -size * 0.7f), new(size * 0.75f, -size * 0.5f), new(size, 0), new(size * 0.7f, size * 0.6f), new(0, size * 0.8f));
        }

        return builder.Build("Tree");
    }

    /// <summary>
    /// Despite its name, top is the origin of the outlines: the lantern reaches 0.7 above it and
    /// 0.5 below. House passes 0.75 under the eaves, so the cord ends just below the roof.
    /// </summary>
    static void Lantern(MeshBuilder builder, Vector3 top)
    {
        builder.Colour = Lamp;
        builder.AddLathe(top, 12, new(0.08f, -0.2f), new(0.2f, -0.1f), new(0.24f, 0.05f), new(0.2f, 0.2f), new(0.08f, 0.3f));
        builder.Colour = Gold;
        builder.AddLathe(top, 8, new(0.09f, 0.28f), new(0.09f, 0.36f), new(0.01f, 0.7f));
        builder.AddLathe(top, 8, new(0.02f, -0.5f), new(0.05f, -0.25f), new(0.09f, -0.2f));
    }

    /// <summary>Two slopes that rise toward the ridge and lift their corners.</summary>
    static void Roof(MeshBuilder builder, float halfWidth, float halfDepth, float eaves, float rise)
    {
        foreach (var side in new[] { -1, 1 })
        {
            foreach (var isBelow in new[] { false, true })
            {
                builder.Colour = isBelow ? Wood : Tile;
                builder.AddGrid(16, 6, (u, v) =>
                {
                    // The underside runs along the eaves in the opposite direction, which reverses
                    // the order of its corners so that it faces down. It also lies 0.1 lower, to
                    // keep the two surfaces apart.
                    var along = isBelow ? u * 2 - 1 : 1 - u * 2;
                    var place = Point(along, v);
                    var normal = Vector3.Cross(Point(along, v + 0.01f) - place, Point(along + 0.01f, v) - place) * -side;
                    return (place - new Vector3(0, isBelow ? 0.1f : 0, 0), Maths.SafeNormalize(isBelow ? -normal : normal));
                });
            }

            // A point on a slope, with along from -1 to 1 and up from 0 at the eaves to 1 at the
            // ridge. The slope narrows by 12 percent toward the ridge. The fifth power keeps the
            // lift near the corners: with a rise of 1.9 it is about 0.52 at the corner and only
            // 0.016 halfway there.
            Vector3 Point(float along, float up) => new(
                along * halfWidth * side * (1 - up * 0.12f),
                eaves + rise * MathF.Pow(up, 1.35f) + 0.55f * rise / 2 * MathF.Pow(MathF.Abs(along), 5) * (1 - up),
                halfDepth * (1 - up) * side);
        }

        builder.Colour = (Tile * 0.8f) with { A = 0 };
        // At 1.8 half widths the ridge beam is slightly longer than the slopes' upper edge of
        // 1.76, so it covers their ends.
        builder.AddBox(new Vector3(0, eaves + rise, 0), new Vector3(halfWidth * 1.8f, 0.22f, 0.24f));
    }
}
