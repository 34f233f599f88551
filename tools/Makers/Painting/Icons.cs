/*
 * Yields the named icons one by one as the caller asks for them, from models that are passed in or
 * built here. Thing frames a whole model by its bounds, while Head frames a chosen ball around a
 * face. Both move the middle of their subject to the origin and leave camera and light to
 * Photograph, which relies on that.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Pictures of things and people for bags and frames, photographed from their models.</summary>
internal static class Icons
{
    const int Size = 96;

    public static IEnumerable<(string Name, Picture Picture)> All(IReadOnlyDictionary<string, Model> models,
        Picture palette)
    {
        foreach (var name in (string[])["m_potion", "m_coin", "m_chest", "m_signpost"])
            yield return (name.Replace("m_", ""), Thing(models[name], palette, 205, 16));
        foreach (var find in Finds.All().Append(Finds.Bread()))
            yield return (find.Name, Thing(find, palette, 195, 12));
        yield return ("toadstool", Thing(Plants.Toadstool(Ink.Cap), palette, 205, 16));
        yield return ("flowers", Thing(Flower(), palette, 190, 8));
        // Kept in a variable because it serves twice: as an icon of its own, and drawn with the
        // swing for the skill.
        var sword = Thing(models["m_sword"], palette, 270, 0, tilt: -45, roll: 78);
        yield return ("sword", sword);
        yield return ("skill", Swing().Draw(sword));
        // The first two letters are cut off, so "m_hero" becomes "face_hero". Middle and radius
        // are set by hand to suit these models, and need another look if their proportions change.
        foreach (var name in (string[])["m_hero", "m_farmer", "m_baker"])
            yield return ("face_" + name[2..], Head(models[name], palette, new Vector3(0, 1.14f, 0), 0.36f));
        foreach (var name in (string[])["m_mushroom", "m_gloomcap"])
            yield return ("face_" + name[2..], Head(models[name], palette, new Vector3(0, 0.55f, 0), 0.52f));
        yield return ("face_stag", Head(models["m_stag"], palette, new Vector3(0, 1.56f, 0.7f), 0.5f));
    }

    /// <summary>A single large one: those of the meadows are too thin to be known at this size.</summary>
    static Model Flower()
    {
        const int Petals = 6;
        var flower = new Shape("flower") { Crease = 20 };
        flower.Paint(Ink.Leaf, 0.2f, 0.8f).Loft(5, new Ring(0, 0.045f), new Ring(0.6f, 0.035f));
        flower.At(0, 0.12f, 0, leaf => leaf.Ball(0.09f, 0.2f, 0.03f), roll: 55)
            .At(0, 0.2f, 0, leaf => leaf.Ball(0.09f, 0.2f, 0.03f), roll: -55);
        // Six petals stand 60 degrees apart. Each is moved 0.19 outwards within its own turned
        // frame, so the roll carries it around the heart.
        for (var i = 0; i < Petals; i++)
            flower.Paint(Ink.Pink, 0.5f, 1).At(0, 0.72f, 0.02f,
                petal => petal.At(0, 0.19f, 0, part => part.Ball(0.12f, 0.16f, 0.04f)), roll: 360f / Petals * i);
        flower.Paint(Ink.Gold, 0.5f, 1).At(0, 0.72f, 0.06f, heart => heart.Ball(0.11f, 0.11f, 0.06f));
        return new Model("flower", "plant", [flower]);
    }

    /// <summary>The trace that a blade leaves in the air.</summary>
    static Picture Swing() => new Picture(Size, Size)
        .Fill(Forms.Circle(46, 50, 44).Without(Forms.Circle(36, 60, 42)), new Vector4(Palette.Rgb(0xC9493A), 1))
        .Fill(Forms.Circle(46, 50, 41).Without(Forms.Circle(37, 59, 43)), new Vector4(Palette.Rgb(0xFFC35A), 1));

    static Picture Thing(Model model, Picture palette, float yaw, float pitch, float tilt = 0, float roll = 0)
    {
        // Starts with the bounds inside out, so that the first vertex replaces both.
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var shape in model.Shapes)
            foreach (var vertex in shape.Build().Vertices)
                (low, high) = (Vector3.Min(low, vertex.Position), Vector3.Max(high, vertex.Position));
        // The translation applies first, so tilt and roll turn the model about the middle of its
        // box. Half the box's diagonal serves as radius, as no turn can bring a corner further out
        // than that.
        var place = Matrix4x4.CreateTranslation(-(low + high) / 2) * Pose.Turn(tilt, 0, roll, Vector3.Zero);
        return Photograph(model, palette, place, (high - low).Length() / 2, yaw, pitch);
    }

    static Picture Head(Model model, Picture palette, Vector3 middle, float radius) =>
        Photograph(model, palette, Matrix4x4.CreateTranslation(-middle), radius, 203, 6);

    static Picture Photograph(Model model, Picture palette, Matrix4x4 place, float radius, float yaw, float pitch)
    {
        const float FieldOfView = 24;
        // Dividing by 360 rather than 180 gives half the angle in radians. A radius of 1 is seen
        // from about 4.8 away, with 2 percent to spare.
        var distance = radius * 1.02f / MathF.Tan(FieldOfView * MathF.PI / 360);
        var eye = Vector3.Transform(new Vector3(0, 0, -distance), Pose.Rotation(new Vector3(pitch, yaw, 0)));
        // The sun turns with the yaw, so light falls from the same side of every icon, but not
        // with the pitch, so its height stays the same.
        var sun = Vector3.Transform(Vector3.Normalize(new Vector3(-0.5f, 0.7f, -0.7f)),
            Pose.Rotation(new Vector3(0, yaw, 0)));
        return new Photographer(Size, Size) { Sun = sun }
            .Take(model.Shapes.Select(shape => new Exhibit(shape, place, palette)), eye, yaw, pitch, FieldOfView);
    }
}
