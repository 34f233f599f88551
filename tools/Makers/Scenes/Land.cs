/*
 * Turns a description of a landscape into meshes, a ground texture with baked shadows and a map of
 * walkable cells. A derived class gives height, colour and water level, and fills Placements
 * through Put and Scatter in its constructor; the rest reads these. Mesh and texture must agree on
 * where a metre lies in the picture, which ToPicture and its inverse ToWorld settle. Paint throws
 * the shadows of all placements onto the ground before it colours the pixels. Placements added
 * later would be missing from a ground already painted.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>One thing put somewhere on the ground.</summary>
internal readonly record struct Placement(string Model, Vector3 Place, float Yaw, float Scale, float Footprint);

/// <summary>
/// A square of walkable ground, one cell a metre, with hills around it: x runs east from 0, z runs south from 0 to
/// -Size,
/// so that row 0 of its map is the north.
/// </summary>
internal abstract class Land
{
    public const int Size = 64;
    /// <summary>
    /// Must be a multiple of 4, like Size, because the margin's mesh and the water go in steps of 4
    /// metres and have to meet the edges exactly.
    /// </summary>
    const int Margin = 48;
    const int TextureSize = 1024;

    /// <summary>The part of the picture that the walkable square gets.</summary>
    const float InnerShare = 0.8f;

    /// <summary>
    /// The opposite of Photographer.Sun; change both together, or shadows and shading disagree. Y
    /// must stay negative, as Throw divides by it to find how far a ray runs down.
    /// </summary>
    static readonly Vector3 SunRay = Vector3.Normalize(new Vector3(0.62f, -0.95f, 0.45f));

    public abstract string Name { get; }

    public abstract float WaterLevel { get; }

    public List<Placement> Placements { get; } = [];

    /// <summary>
    /// Has to give the same answer for the same place, since the mesh, the shadows, the water and
    /// the map each ask anew.
    /// </summary>
    public abstract float Height(float x, float z);

    /// <summary>The ground's colour without shadows.</summary>
    protected abstract Vector3 Colour(Vector2 at);

    /// <summary>Bridges lie just above the water, everything else on the ground.</summary>
    protected void Put(string model, float x, float z, float yaw = 0, float scale = 1, float footprint = 0,
        float up = 0)
    {
        var ground = model == "bridge" ? WaterLevel + 0.28f : Height(x, z);
        Placements.Add(new Placement(model, new Vector3(x, ground + up, z), yaw, scale, footprint));
    }

    /// <summary>Scatters a model where the test allows it, never closer to its kind than the gap.</summary>
    protected void Scatter(string[] models, int seed, int tries, float gap, float footprint, Func<float, float,
        bool> isAllowed, float low = -20, float high = Size + 20)
    {
        // The fixed seed gives the same scatter on each run. A try draws all its random values
        // before it is tested, so a refused one does not shift those after it.
        var random = new Random(seed);
        var taken = new List<Vector2>();
        for (var i = 0; i < tries; i++)
        {
            // Both coordinates use the same range, but z is negated because the land runs from 0
            // to -Size.
            var at = new Vector2(float.Lerp(low, high, random.NextSingle()),
                -float.Lerp(low, high, random.NextSingle()));
            var model = models[random.Next(models.Length)];
            var (yaw, scale) = (random.Next(360), 0.8f + 0.5f * random.NextSingle());
            // The gap holds between everything of this call, whichever model it is; distance to
            // other things is up to the test.
            if (taken.Exists(other => Vector2.Distance(other, at) < gap) || !isAllowed(at.X, at.Y))
                continue;
            taken.Add(at);
            // Sunk by 0.04 so that no gap shows under it on a slope. The footprint grows with the
            // scale.
            Put(model, at.X, at.Y, yaw, scale, footprint * scale, -0.04f);
        }
    }

    /// <summary>
    /// The distance runs to the edge of the other's footprint. Things without one still count, by
    /// their centre.
    /// </summary>
    protected bool IsFree(float x, float z, float distance) =>
        !Placements.Exists(placement =>
            Vector2.Distance(new(x, z), new(placement.Place.X, placement.Place.Z)) < distance + placement.Footprint);

    public Model MakeGround() => new("ground", Name, [Surface()]);

    public Model MakeWater()
    {
        var water = new Shape("water");
        for (var x = -Margin; x < Size + Margin; x += 4)
        {
            for (var z = -Size - Margin; z < Margin; z += 4)
            {
                var isWet = false;
                // Looks at the 25 points a metre apart, edges included, so that a tile of 4 by 4
                // metres appears if any of them lies under water. Where the ground is higher, it
                // hides the tile.
                for (var i = 0; i < 25; i++)
                    isWet |= Height(x + i % 5, z + i / 5) < WaterLevel;
                if (isWet)
                    water.Paint(Ink.Water).Face(0.5f, new(x, WaterLevel, z), new(x, WaterLevel, z + 4),
                        new(x + 4, WaterLevel, z + 4), new(x + 4, WaterLevel, z));
            }
        }

        return new Model("water", "water", [water]);
    }

    /// <summary>The painted ground. How little of everything's shadows falls on it stands in its alpha.</summary>
    public Picture Paint(IReadOnlyDictionary<string, Model> models)
    {
        var shadows = Shadows(models);
        var picture = new Picture(TextureSize, TextureSize);
        // Rows are painted in parallel, so Colour must not change shared state. The shadows are
        // finished before this starts.
        Parallel.For(0, TextureSize, y =>
        {
            for (var x = 0; x < TextureSize; x++)
            {
                picture[x, y] = new Vector4(Vector3.Clamp(PixelColour(x, y), Vector3.Zero, Vector3.One), 1 - shadows[x, y]);
            }
        });
        return picture;
    }

    /// <summary>The ground as it looks on a picture: with its shadows in their colour.</summary>
    public static Picture Shaded(Picture ground)
    {
        var shaded = new Picture(ground.Width, ground.Height);
        for (var y = 0; y < ground.Height; y++)
            for (var x = 0; x < ground.Width; x++)
                shaded[x, y] = ground[x, y] * Vector4.Lerp(new Vector4(0.58f, 0.6f, 0.8f, 1), Vector4.One, ground[x, y].W) with { W = 1 };
        return shaded;
    }

    /// <summary>The mean of 16 points: what is thinner than a pixel would be drawn in steps.</summary>
    Vector3 PixelColour(int x, int y)
    {
        // Takes a 4 by 4 grid of points inside the pixel, at 0.125, 0.375, 0.625 and 0.875 of its
        // width. The second coordinate is negated because rows count south while z falls.
        var sum = Vector3.Zero;
        for (var i = 0; i < 16; i++)
            sum += Colour(new Vector2(ToWorld((x + (i % 4 + 0.5f) / 4) / TextureSize),
                -ToWorld((y + (i / 4 + 0.5f) / 4) / TextureSize)));
        return sum / 16;
    }

    /// <summary>The map of walkable cells: # blocked, ~ water, . free; the first row is the north.</summary>
    public string[] Map()
    {
        var rows = new string[Size];
        for (var row = 0; row < Size; row++)
        {
            rows[row] = string.Create(Size, row, (cells, y) =>
            {
                // A free cell with no free neighbour on its four sides is drawn as blocked; water
                // counts as not free here.
                for (var x = 0; x < Size; x++)
                    cells[x] = IsEnclosed(x, y) ? '#' : Cell(x, y);
            });
        }

        return rows;
    }

    /// <summary>Who squeezed in there between two corners would not get out again.</summary>
    bool IsEnclosed(int x, int y) =>
        Cell(x - 1, y) != '.' && Cell(x + 1, y) != '.' && Cell(x, y - 1) != '.' && Cell(x, y + 1) != '.' && Cell(x, y) == '.';

    /// <summary>
    /// Asks about the middle of the cell: column 0 and row 0 give x = 0.5 and z = -0.5.
    /// </summary>
    char Cell(int column, int row) => Cell(column + 0.5f, -row - 0.5f);

    char Cell(float x, float z)
    {
        // Blocks the outermost ring of cells, so nobody walks off the square. It also answers for
        // the neighbours outside the map that IsEnclosed asks about.
        if (x < 1.5f || x > Size - 1.5f || z > -1.5f || z < 1.5f - Size)
            return '#';
        foreach (var placement in Placements)
            if (placement.Footprint > 0
                && Vector2.Distance(new(x, z), new(placement.Place.X, placement.Place.Z)) < placement.Footprint + 0.2f)
                return '#';
        // Comes before water and slope, which would otherwise close the bridge, but after the
        // footprints, so something standing on a bridge still blocks it.
        if (IsBridge(x, z))
            return '.';
        if (IsWet(x, z))
            return '~';
        // Rise over one metre along x and along z, whichever is greater. More than 0.75, about 37
        // degrees, is too steep to walk.
        var slope = MathF.Max(MathF.Abs(Height(x + 0.5f, z) - Height(x - 0.5f, z)),
            MathF.Abs(Height(x, z + 0.5f) - Height(x, z - 0.5f)));
        return slope > 0.75f ? '#' : '.';
    }

    /// <summary>Nobody gets wet feet: the whole metre must be dry.</summary>
    bool IsWet(float x, float z) => Height(x, z) < WaterLevel + 0.05f
        || MathF.Min(MathF.Min(Height(x - 0.5f, z - 0.5f), Height(x + 0.5f, z - 0.5f)),
            MathF.Min(Height(x - 0.5f, z + 0.5f), Height(x + 0.5f, z + 0.5f))) < WaterLevel - 0.05f;

    protected virtual bool IsBridge(float x, float z) => false;

    Shape Surface()
    {
        var surface = new Shape("ground") { Crease = 180 };
        // Grid lines for both directions: one a metre in the square, one every 4 metres in the
        // margin. The last loop includes its end, which closes the outer edge. That makes 89
        // lines, or 88 by 88 cells of two triangles.
        var lines = new List<float>();
        for (var x = -Margin; x < 0; x += 4)
            lines.Add(x);
        for (var x = 0; x < Size; x++)
            lines.Add(x);
        for (var x = Size; x <= Size + Margin; x += 4)
            lines.Add(x);
        for (var i = 0; i + 1 < lines.Count; i++)
        {
            for (var j = 0; j + 1 < lines.Count; j++)
            {
                // Named in turn around the cell, starting in the south-west. All four triangles
                // below keep this direction, because the photographer drops those that face away.
                var (a, b, c, d) = (Point(i, j + 1), Point(i, j), Point(i + 1, j), Point(i + 1, j + 1));
                // The diagonal follows the smaller step, which keeps ridges straight.
                if (MathF.Abs(a.Y - c.Y) < MathF.Abs(b.Y - d.Y))
                {
                    Add(a, b, c);
                    Add(a, c, d);
                }
                else
                {
                    Add(a, b, d);
                    Add(b, c, d);
                }
            }
        }

        return surface;

        Vector3 Point(int i, int j) => new(lines[i], Height(lines[i], -lines[j]), -lines[j]);

        void Add(Vector3 a, Vector3 b, Vector3 c) => surface.Triangle(a, b, c, Uv(a), Uv(b), Uv(c));
    }

    /// <summary>
    /// V is turned over so that the north, row 0 of the picture, gets V = 1, as Photographer.Texel
    /// expects.
    /// </summary>
    static Vector2 Uv(Vector3 point) => new(ToPicture(point.X), 1 - ToPicture(-point.Z));

    /// <summary>
    /// Three straight pieces that meet at the edges of the square: -48 gives 0, 0 gives 0.1, 32
    /// gives 0.5, 64 gives 0.9 and 112 gives 1. The square thus gets 12.8 pixels a metre and the
    /// margin about 2.
    /// </summary>
    static float ToPicture(float metres)
    {
        var outer = (1 - InnerShare) / 2;
        return metres < 0 ? outer + metres / Margin * outer
            : metres > Size ? 1 - outer + (metres - Size) / Margin * outer
            : outer + metres / Size * InnerShare;
    }

    /// <summary>
    /// Undoes ToPicture piece by piece; a change to one needs the same in the other, or colours
    /// slide against the mesh.
    /// </summary>
    static float ToWorld(float fraction)
    {
        var outer = (1 - InnerShare) / 2;
        return fraction < outer ? (fraction - outer) / outer * Margin
            : fraction > 1 - outer ? Size + (fraction - 1 + outer) / outer * Margin
            : (fraction - outer) / InnerShare * Size;
    }

    /// <summary>Every triangle thrown along the sun's ray onto the ground, then softened. 1 is dark.</summary>
    float[,] Shadows(IReadOnlyDictionary<string, Model> models)
    {
        var shade = new float[TextureSize, TextureSize];
        foreach (var placement in Placements)
        {
            // The same pose as the scene's photograph uses, so shadows start at the feet of what
            // casts them.
            var toWorld = Pose.Turn(0, placement.Yaw, 0, placement.Place, placement.Scale);
            foreach (var shape in models[placement.Model].Shapes)
            {
                var (vertices, triangles) = shape.Build();
                var thrown =
                    vertices.Select(vertex =>
                    Throw(Vector3.Transform(vertex.Position + shape.Place, toWorld))).ToArray();
                for (var i = 0; i < triangles.Length; i += 3)
                    Fill(shade, thrown[triangles[i]], thrown[triangles[i + 1]], thrown[triangles[i + 2]]);
            }
        }

        // Each pass averages over 3 by 3 pixels, so three of them spread an edge by up to three
        // pixels, about a quarter of a metre in the square.
        return Soften(Soften(Soften(shade)));

        Vector2 Throw(Vector3 point)
        {
            // Where the ray lands depends on the ground there, so this starts from the ground
            // under the point and corrects it three times. On flat ground the first guess is
            // exact: a point one metre up lands 0.65 metres east and 0.47 north. Points below the
            // ground stay where they are.
            var ground = Height(point.X, point.Z);
            for (var i = 0; i < 3; i++)
            {
                var distance = MathF.Max(0, (ground - point.Y) / SunRay.Y);
                ground = Height(point.X + SunRay.X * distance, point.Z + SunRay.Z * distance);
            }

            var reach = MathF.Max(0, (ground - point.Y) / SunRay.Y);
            return new Vector2(ToPicture(point.X + SunRay.X * reach),
                ToPicture(-point.Z - SunRay.Z * reach)) * TextureSize;
        }
    }

    static void Fill(float[,] shade, Vector2 a, Vector2 b, Vector2 c)
    {
        var area = Cross(a, b, c);
        // Triangles seen edge-on by the sun shrink to a line; without this the test below would
        // divide by almost nothing.
        if (MathF.Abs(area) < 1e-6f)
            return;
        var (low, high) = (Vector2.Min(a, Vector2.Min(b, c)), Vector2.Max(a, Vector2.Max(b, c)));
        for (var y = Math.Max(0, (int)low.Y); y <= Math.Min(TextureSize - 1, (int)high.Y); y++)
        {
            for (var x = Math.Max(0, (int)low.X); x <= Math.Min(TextureSize - 1, (int)high.X); x++)
            {
                var point = new Vector2(x + 0.5f, y + 0.5f);
                // Dividing by the area makes the test work for both directions, as thrown
                // triangles turn either way. Setting 1 instead of adding keeps overlapping shadows
                // equally dark.
                if (Cross(a, b, point) / area >= 0 && Cross(b, c, point) / area >= 0 && Cross(c, a, point) / area >= 0)
                    shade[x, y] = 1;
            }
        }

        static float Cross(Vector2 a, Vector2 b, Vector2 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
    }

    static float[,] Soften(float[,] shade)
    {
        // Writes to a new array because each mean needs its neighbours unsoftened. The outermost
        // pixels are left at 0, which spares the loop checks at the border.
        var soft = new float[TextureSize, TextureSize];
        Parallel.For(1, TextureSize - 1, x =>
        {
            for (var y = 1; y < TextureSize - 1; y++)
            {
                var sum = 0f;
                for (var i = -1; i <= 1; i++)
                    for (var j = -1; j <= 1; j++)
                        sum += shade[x + i, y + j];
                soft[x, y] = sum / 9;
            }
        });
        return soft;
    }
}
