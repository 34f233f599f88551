/*
 * Renders animated models into one sheet, with a row for each pair of model and clip and a column
 * for each moment. Photograph lists the pairs first, since their number sets the sheet's height.
 * It then poses and photographs the cells in parallel, and each turn of the loop writes only to
 * its own rectangle of the shared sheet.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Every model in every clip: a row a clip, from its first moment to its last.</summary>
internal static class ContactSheet
{
    const int Moments = 8;
    const int Width = 130;
    const int Height = 150;

    public static Picture Photograph(IEnumerable<Model> models, Picture palette)
    {
        var rows = models.Where(static model => model.Clips != null)
            .SelectMany(static model => model.Clips!.Select(clip => (Model: model, Clip: clip))).ToArray();
        var sheet = new Picture(Width * Moments, Height * rows.Length);
        Parallel.For(0, rows.Length * Moments, i =>
        {
            var (model, clip) = rows[i / Moments];
            // Dividing by Moments - 1 puts the clip's end in the last column: 1.4 seconds are seen
            // at 0, 0.2 and on to 1.4.
            var bones = Posing.Matrices(model.Rig!, clip.At(clip.Seconds * (i % Moments) / (Moments - 1f)));
            var high = model.Shapes[0].Build().Vertices.Max(static vertex => vertex.Position.Y);
            // Pitch 10 and yaw 230 are repeated in Take, and must agree for the model to stay
            // centred.
            var eye = new Vector3(0, high / 2, 0) - Vector3.Transform(Vector3.UnitZ * high * 4,
                Pose.Rotation(new Vector3(10, 230, 0)));
            var picture = new Photographer(Width, Height) { Sun = Vector3.Normalize(new Vector3(0.3f, 0.7f, 0.8f)) }
                .Sky(Palette.Rgb(0xF6DDB4), Palette.Rgb(0x9CC3C0))
                .Take(model.Shapes.Select(shape => new Exhibit(shape, Matrix4x4.Identity, palette, 1, bones)), eye,
                    230, 10, 22);
            for (var y = 0; y < Height; y++)
                for (var x = 0; x < Width; x++)
                    sheet[i % Moments * Width + x, i / Moments * Height + y] = picture[x, y];
        });
        return sheet;
    }
}
