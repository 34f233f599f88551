using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Ten meshes of each kind: the client shows now one, now another.</summary>
internal static class WeatherMeshes
{
    const int Kinds = 10;

    /// <summary>
    /// Drops between 14 and 38 metres before a camera that looks down by 30 degrees. Those of a layer leave the picture before
    /// it begins anew at the top.
    /// </summary>
    public static Model Drops() => Make("drops", 450, static (shape, random) =>
    {
        var far = Between(random, 14, 38);
        var foot = new Vector3(Between(random, -1, 1) * (14 + far * 0.6f), Between(random, 0, 15) - far, far - 24);
        Spike(shape, foot, Between(random, 1.2f, 2.4f), 0.03f);
    });

    /// <summary>Flakes before a camera that looks ahead.</summary>
    public static Model Flakes() => Make("flakes", 400, static (shape, random) =>
    {
        var place = new Vector3(Between(random, -45, 45), Between(random, -5, 10), Between(random, -20, 5));
        var size = Between(random, 0.06f, 0.16f);
        Spike(shape, place, size * 3, size * 1.5f);
    });

    public static Model Splashes() => Make("splash", 90, static (shape, random) => Disc(shape, random, 18, 0.22f));

    public static Model Patches() => Make("patches", 160, static (shape, random) => Disc(shape, random, 20, 0.48f));

    static Model Make(string name, int count, Action<Shape, Random> add)
    {
        var shapes = new Shape[Kinds];
        for (var kind = 0; kind < Kinds; kind++)
        {
            shapes[kind] = new Shape(name + kind);
            var random = new Random(kind + 1);
            for (var i = 0; i < count; i++)
                add(shapes[kind], random);
        }

        return new Model(name, name, shapes);
    }

    /// <summary>One triangle with its point up, seen from the front.</summary>
    static void Spike(Shape shape, Vector3 foot, float length, float breadth) => shape.Triangle(
        foot + new Vector3(-breadth, 0, 0), foot + new Vector3(0, length, 0), foot + new Vector3(breadth, 0, 0),
        Vector2.Zero, new Vector2(0.5f, 1), Vector2.UnitX);

    /// <summary>A square on the ground, within a square metre of its own.</summary>
    static void Disc(Shape shape, Random random, float radius, float half)
    {
        var (sine, cosine) = MathF.SinCos(random.NextSingle() * MathF.Tau);
        var place = new Vector2(sine, cosine) * radius * MathF.Sqrt(random.NextSingle());
        var centre = new Vector3(MathF.Floor(place.X) + 0.5f, 0, MathF.Floor(place.Y) + 0.5f);
        var room = 0.49f - half;
        centre += new Vector3(Between(random, -room, room), 0, Between(random, -room, room));
        var (x, z) = (new Vector3(half, 0, 0), new Vector3(0, 0, half));
        shape.Triangle(centre - x - z, centre - x + z, centre + x + z, Vector2.Zero, Vector2.UnitY, Vector2.One);
        shape.Triangle(centre - x - z, centre + x + z, centre + x - z, Vector2.Zero, Vector2.One, Vector2.UnitX);
    }

    static float Between(Random random, float least, float most) => float.Lerp(least, most, random.NextSingle());
}
