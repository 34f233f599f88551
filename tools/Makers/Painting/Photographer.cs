/*
 * Renders textured triangle meshes in software into a Picture. Sky may first fill the background,
 * then Take turns the eye's pose into a view matrix, draws the exhibits in the order given and has
 * Develop average the fine pixels down. Draw projects and lights the corners of a shape, and Fill
 * rasterises its triangles against the shared pixel and depth buffers. Nothing clears those
 * buffers, so a second Take would paint over the first, and Sky must come before Take because it
 * overwrites the pixels.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Photographs shapes for icons and loading pictures, in the light of the game.</summary>
internal sealed class Photographer(int width, int height)
{
    /// <summary>Each pixel is the mean of so many by so many.</summary>
    const int Fineness = 3;

    static readonly Vector3 SunColour = Palette.Rgb(0xFFE8C2) * 0.62f;
    static readonly Vector3 SkyLight = Palette.Rgb(0xB4C6D8) * 0.72f;
    static readonly Vector3 GroundLight = Palette.Rgb(0xA58E86) * 0.72f;

    readonly int fineWidth = width * Fineness;
    readonly int fineHeight = height * Fineness;
    /// <summary>
    /// Row by row from the top, with colour not multiplied by alpha. Where neither Sky nor a shape
    /// paints, a pixel stays fully transparent.
    /// </summary>
    readonly Vector4[] pixels = new Vector4[width * height * Fineness * Fineness];
    /// <summary>
    /// Distance in front of the eye of the nearest opaque surface so far; the largest float lets
    /// the first surface through.
    /// </summary>
    readonly float[] depths = [.. Enumerable.Repeat(float.MaxValue, width * height * Fineness * Fineness)];

    /// <summary>Points to the sun.</summary>
    public Vector3 Sun { get; init; } = Vector3.Normalize(new Vector3(-0.62f, 0.95f, -0.45f));

    public Vector3 Haze { get; init; } = Palette.Rgb(0xF0DDB6);

    /// <summary>Metres over which the haze takes two thirds of a colour; none when 0.</summary>
    public float HazeDistance { get; init; }

    public Photographer Sky(Vector3 low, Vector3 high)
    {
        // i / fineWidth is the row. The top eighth is purely the high colour (1.25 - 2 * 0.125 =
        // 1), and from five eighths downwards it is purely the low one.
        for (var i = 0; i < pixels.Length; i++)
            pixels[i] = new Vector4(Vector3.Lerp(low, high,
                float.Clamp(1.25f - 2 * (i / fineWidth) / (float)fineHeight, 0, 1)), 1);
        return this;
    }

    public Picture Take(IEnumerable<Exhibit> exhibits, Vector3 eye, float yaw, float pitch, float fieldOfView = 50)
    {
        var camera = Pose.Turn(pitch, yaw, 0, eye);
        Matrix4x4.Invert(camera, out var view);
        // The field of view is vertical and in degrees, so dividing by 360 gives half the angle in
        // radians. A point at the upper edge of the view thus lands on row 0.
        foreach (var exhibit in exhibits)
            Draw(exhibit, view, fineHeight / 2f / MathF.Tan(fieldOfView * MathF.PI / 360));
        return Develop();
    }

    void Draw(Exhibit exhibit, Matrix4x4 view, float zoom)
    {
        var (vertices, triangles) = exhibit.Shape.Build();
        var points = new Vector3[vertices.Length];
        var lights = new Vector3[vertices.Length];
        for (var i = 0; i < vertices.Length; i++)
        {
            var vertex = vertices[i];
            // A shape with bones mixes the matrices of two bones by the vertex's blend before the
            // exhibit's own place applies.
            var place = exhibit.Bones == null ? exhibit.Place
                : Matrix4x4.Lerp(exhibit.Bones[vertex.BoneA], exhibit.Bones[vertex.BoneB],
                    vertex.Blend) * exhibit.Place;
            var seen = Vector3.Transform(Vector3.Transform(vertex.Position + exhibit.Shape.Place, place), view);
            // Perspective divides by the distance, and Y is turned over because rows count
            // downwards. Points at or behind the eye give useless values here, which Fill discards
            // by their Z.
            points[i] = new Vector3(fineWidth / 2f + seen.X * zoom / seen.Z, fineHeight / 2f - seen.Y * zoom / seen.Z,
                seen.Z);
            var normal = Vector3.Normalize(Vector3.TransformNormal(vertex.Normal, place));
            // Light from the surroundings goes from the ground's at a normal pointing down to the
            // sky's at one pointing up. The sun adds to it on the sides turned towards it.
            lights[i] = Vector3.Lerp(GroundLight, SkyLight, normal.Y * 0.5f + 0.5f) + SunColour * MathF.Max(0,
                Vector3.Dot(normal, Sun));
        }

        for (var i = 0; i < triangles.Length; i += 3)
            Fill(exhibit, vertices, points, lights, triangles[i], triangles[i + 1], triangles[i + 2]);
    }

    void Fill(Exhibit exhibit, Vertex[] vertices, Vector3[] points, Vector3[] lights, int a, int b, int c)
    {
        var (pa, pb, pc) = (points[a], points[b], points[c]);
        // A triangle with one corner nearer than 0.1 is dropped whole, not clipped, so large
        // triangles close to the eye vanish.
        if (MathF.Min(pa.Z, MathF.Min(pb.Z, pc.Z)) < 0.1f)
            return;
        // Positive when the corners run clockwise on the picture, as (0,0), (1,0), (0,1) do with Y
        // downwards. Back faces and triangles without area go, which also keeps the divisions by
        // area below sound.
        var area = Side(pa, pb, pc.X, pc.Y);
        if (area <= 0)
            return;
        var (left, right) = ((int)MathF.Min(pa.X, MathF.Min(pb.X, pc.X)), (int)MathF.Max(pa.X, MathF.Max(pb.X, pc.X)));
        var (top, bottom) = ((int)MathF.Min(pa.Y, MathF.Min(pb.Y, pc.Y)), (int)MathF.Max(pa.Y, MathF.Max(pb.Y, pc.Y)));
        for (var y = Math.Max(0, top); y <= Math.Min(fineHeight - 1, bottom); y++)
        {
            for (var x = Math.Max(0, left); x <= Math.Min(fineWidth - 1, right); x++)
            {
                // Each weight is the area opposite its corner as a share of the whole, measured at
                // the pixel's centre; a negative one means the centre lies outside.
                var (wa, wb) = (Side(pb, pc, x + 0.5f, y + 0.5f) / area, Side(pc, pa, x + 0.5f, y + 0.5f) / area);
                var wc = 1 - wa - wb;
                if (wa < 0 || wb < 0 || wc < 0)
                    continue;
                // 1/Z, not Z, runs evenly across the picture. Halfway between corners at 2 and 6
                // the depth is 1 / (0.25 + 0.083) = 3, and the weights then become 0.75 and 0.25,
                // so textures do not swim.
                var depth = 1 / (wa / pa.Z + wb / pb.Z + wc / pc.Z);
                var index = y * fineWidth + x;
                if (depth >= depths[index])
                    continue;
                (wa, wb, wc) = (wa * depth / pa.Z, wb * depth / pb.Z, wc * depth / pc.Z);
                var colour = Texel(exhibit.Texture, vertices[a].Uv * wa + vertices[b].Uv * wb + vertices[c].Uv * wc)
                    * (lights[a] * wa + lights[b] * wb + lights[c] * wc);
                // The first 25 metres stay clear. With a HazeDistance of 75, a point 100 metres
                // away has taken on 63 % of the haze.
                if (HazeDistance > 0)
                    colour = Vector3.Lerp(colour, Haze, 1 - MathF.Exp(-MathF.Max(0, depth - 25) / HazeDistance));
                // Translucent surfaces leave the depth alone, so an opaque one drawn later behind
                // them would paint over them. Callers must put them last.
                if (exhibit.Opacity == 1)
                    depths[index] = depth;
                pixels[index] =
                    Vector4.Lerp(pixels[index], new Vector4(Vector3.Clamp(colour, Vector3.Zero, Vector3.One), 1),
                    exhibit.Opacity);
            }
        }

        static float Side(Vector3 from, Vector3 to, float x, float y) =>
            (to.X - from.X) * (y - from.Y) - (to.Y - from.Y) * (x - from.X);
    }

    static Vector3 Texel(Picture texture, Vector2 uv)
    {
        // V counts from the bottom but rows from the top. The clamp keeps a coordinate of exactly
        // 1 on the last texel; textures do not repeat.
        var texel = texture[Math.Clamp((int)(uv.X * texture.Width), 0, texture.Width - 1),
            Math.Clamp((int)((1 - uv.Y) * texture.Height), 0, texture.Height - 1)];
        return new Vector3(texel.X, texel.Y, texel.Z);
    }

    Picture Develop()
    {
        var picture = new Picture(width, height);
        for (var y = 0; y < height; y++)
        {
            for (var x = 0; x < width; x++)
            {
                // Colours are weighted by alpha, so empty samples do not darken an edge: three
                // opaque red samples among nine give pure red with alpha 1/3.
                var sum = Vector4.Zero;
                for (var i = 0; i < Fineness * Fineness; i++)
                {
                    var pixel = pixels[(y * Fineness + i / Fineness) * fineWidth + x * Fineness + i % Fineness];
                    sum += new Vector4(pixel.X * pixel.W, pixel.Y * pixel.W, pixel.Z * pixel.W, pixel.W);
                }

                picture[x, y] = sum.W == 0 ? default
                    : new Vector4(sum.X / sum.W, sum.Y / sum.W, sum.Z / sum.W, sum.W / (Fineness * Fineness));
            }
        }

        return picture;
    }
}
