using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Pictures of things and people for bags and frames, photographed from their models.</summary>
internal static class Icons
{
    const int Size = 96;

    public static IEnumerable<(string Name, Picture Picture)> All(IReadOnlyDictionary<string, Model> models,
        Picture palette)
    {
        foreach (var name in (string[])["m_potion", "m_coin", "m_chest", "toadstool", "flowers", "m_signpost"])
            yield return (name.Replace("m_", ""), Thing(models[name], palette, 205, 16));
        yield return ("sword", Thing(models["m_sword"], palette, 270, 0, tilt: -45, roll: 78));
        foreach (var name in (string[])["m_hero", "m_farmer", "m_baker"])
            yield return ("face_" + name[2..], Head(models[name], palette, new Vector3(0, 1.14f, 0), 0.36f));
        foreach (var name in (string[])["m_mushroom", "m_gloomcap"])
            yield return ("face_" + name[2..], Head(models[name], palette, new Vector3(0, 0.55f, 0), 0.52f));
        yield return ("face_stag", Head(models["m_stag"], palette, new Vector3(0, 1.56f, 0.7f), 0.5f));
    }

    static Picture Thing(Model model, Picture palette, float yaw, float pitch, float tilt = 0, float roll = 0)
    {
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var shape in model.Shapes)
            foreach (var vertex in shape.Build().Vertices)
                (low, high) = (Vector3.Min(low, vertex.Position), Vector3.Max(high, vertex.Position));
        var place = Matrix4x4.CreateTranslation(-(low + high) / 2) * Pose.Turn(tilt, 0, roll, Vector3.Zero);
        return Photograph(model, palette, place, (high - low).Length() / 2, yaw, pitch);
    }

    static Picture Head(Model model, Picture palette, Vector3 middle, float radius) =>
        Photograph(model, palette, Matrix4x4.CreateTranslation(-middle), radius, 203, 6);

    static Picture Photograph(Model model, Picture palette, Matrix4x4 place, float radius, float yaw, float pitch)
    {
        const float FieldOfView = 24;
        var distance = radius * 1.02f / MathF.Tan(FieldOfView * MathF.PI / 360);
        var eye = Vector3.Transform(new Vector3(0, 0, -distance), Pose.Rotation(new Vector3(pitch, yaw, 0)));
        var sun = Vector3.Transform(Vector3.Normalize(new Vector3(-0.5f, 0.7f, -0.7f)),
            Pose.Rotation(new Vector3(0, yaw, 0)));
        return new Photographer(Size, Size) { Sun = sun }
            .Take(model.Shapes.Select(shape => new Exhibit(shape, place, palette)), eye, yaw, pitch, FieldOfView);
    }
}
