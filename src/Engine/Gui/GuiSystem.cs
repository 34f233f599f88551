/*
 * Gathers boxes and texts during a frame and turns them into two meshes that are drawn over the
 * screen. Draw notes where the button went down, runs the scripts' OnGui, draws what Add has
 * collected by then and empties the lists for the next frame. Places and the pointer are compared
 * with y counted down from the top, while the meshes count it up from the bottom; Flipped converts
 * both ways.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Collects what is asked for in a frame and draws it over the screen: all boxes first, then all texts.</summary>
internal sealed class GuiSystem
{
    readonly StreamMesh boxes = new();
    readonly StreamMesh letters = new();
    readonly List<GuiText> texts = [];
    readonly TextGenerator generator = new();
    Vector2 pressedAt;
    Font? font;

    static RenderSystem Rendering => Runtime.Current.Rendering;

    static ButtonState Button => Runtime.Current.Input.Button(0);

    static Vector2 Pointer => Flipped(Runtime.Current.Input.MousePosition);

    public void Add(in GuiText text) => texts.Add(text);

    public void Add(Rect place, Colour colour)
    {
        // Flipping swaps which edge has the greater y: on a screen 600 high, a box at y 10 with
        // height 20 runs from 590 down to 570, so the minimum takes its y from the lower corner.
        var (upper, lower) = (Flipped(place.Position), Flipped(place.Position + place.Size));
        AddQuad(boxes, new Vector2(upper.X, lower.Y), new Vector2(lower.X, upper.Y), default, default, colour);
    }

    public bool IsHeld(Rect place) => Button.IsHeld && place.Contains(pressedAt) && place.Contains(Pointer);

    /// <summary>
    /// Press and release must both lie inside: a press that began elsewhere and slid in is no
    /// click.
    /// </summary>
    public bool IsClicked(Rect place) => Button.WasReleased && place.Contains(pressedAt) && place.Contains(Pointer);

    /// <summary>Costs a walk over the scripts while nobody shows anything.</summary>
    public void Draw()
    {
        if (GraphicsDevice.Current == null)
            return;
        // Has to precede the scripts, since IsHeld and IsClicked compare with this point in the
        // same frame.
        if (Button.WasPressed)
            pressedAt = Pointer;
        Runtime.Current.Scripts.Run(ScriptCallbacks.OnGui, static script => script.OnGui());
        if (boxes.Vertices.Count > 0)
            Rendering.DrawOverScreen(boxes, Canvas.DefaultMaterial());
        if (texts.Count > 0)
            DrawTexts();
        boxes.Clear();
        texts.Clear();
    }

    void DrawTexts()
    {
        font = font.OrNull() ?? new Font();
        // Drawing a new character may move those of the texts before.
        for (var attempt = 0; attempt < 2; attempt++)
        {
            // A version that changes while writing means that texture coordinates already in the
            // mesh may be out of date, so all texts are written once more. After the second round
            // the result is drawn either way.
            var version = font.TextureVersion;
            letters.Clear();
            foreach (var text in texts)
                Write(text);
            if (font.TextureVersion == version)
                break;
        }

        var material = font.Material!;
        font.UpdateTexture();
        Rendering.DrawOverScreen(letters, material);
    }

    void Write(in GuiText text)
    {
        generator.Generate(text.Text, new TextGenerationSettings
        {
            Font = font,
            Colour = text.Colour,
            FontSize = text.Size,
            LineSpacing = 1,
            Anchor = text.Anchor,
            Extents = text.Place.Size,
            Scale = 1,
        });
        // The lower left corner of the place, counted from the bottom of the screen; the
        // generator's quads are offsets from it.
        var corner = Flipped(new Vector2(text.Place.X, text.Place.Y + text.Place.Height));
        // Quads without any extent are left out, as they would show nothing.
        foreach (ref readonly var quad in generator.Quads)
            if (quad.Min != quad.Max)
                AddQuad(letters, corner + quad.Min, corner + quad.Max, quad.UvMin, quad.UvMax, quad.Colour);
    }

    static void AddQuad(StreamMesh mesh, Vector2 min, Vector2 max, Vector2 uvMin, Vector2 uvMax, Colour32 colour)
    {
        // Around the quad from the upper left by way of the upper right, each corner with its
        // matching texture coordinates.
        Add(min.X, max.Y, uvMin.X, uvMax.Y);
        Add(max.X, max.Y, uvMax.X, uvMax.Y);
        Add(max.X, min.Y, uvMax.X, uvMin.Y);
        Add(min.X, min.Y, uvMin.X, uvMin.Y);
        mesh.AddQuad();

        void Add(float x, float y, float u, float v) => mesh.Vertices.Add(
            new StreamVertex { Position = new Vector3(x, y, 0), Colour = colour, Uv0 = new Vector4(u, v, 0, 0) });
    }

    /// <summary>Between points from the top left and points from the bottom left.</summary>
    static Vector2 Flipped(Vector2 point) => new(point.X, Rendering.ScreenSize.Height - point.Y);
}
