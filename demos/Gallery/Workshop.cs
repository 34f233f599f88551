/*
 * Sets up the stage for the UI demos and builds ready-made controls on it. Open creates the
 * camera, canvas, event objects and the shared font and sprite, Page adds an area of fixed size,
 * and the other methods hang controls below a parent. A control is usually a coloured panel with
 * the behaviour added to the same object and its parts as children. Panel and Label read the
 * shared font and sprite, so Open must have run before any control is made.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Makes controls out of plain objects. Places count from the upper left corner of the parent.</summary>
static class Workshop
{
    public static readonly Colour Night = new(0.11f, 0.13f, 0.17f);
    public static readonly Colour Slate = new(0.22f, 0.26f, 0.33f);
    public static readonly Colour Sky = new(0.33f, 0.6f, 0.9f);
    public static readonly Colour Paper = new(0.92f, 0.94f, 0.96f);

    /// <summary>
    /// Null until Open has run, in spite of its type, and replaced each time Open runs.
    /// </summary>
    public static Font Font { get; private set; } = null!;

    /// <summary>A white rectangle with round corners that keeps them at any size.</summary>
    public static Sprite Rounded { get; private set; } = null!;

    /// <summary>
    /// A canvas before a camera of its own, 1280 x 720 units or more, with everything that clicks need.
    /// </summary>
    public static Canvas Open()
    {
        (Font, Rounded) = (Font.CreateDynamic("WenQuanYi Micro Hei", 16)!, MakeRounded());
        // Names the layer that canvases and renderers refer to when they sort themselves, as in
        // GalleryMasks.
        SortingLayers.SetNames("Panels");
        var camera = (Camera)new SceneObject("Camera").AddComponent(typeof(Camera));
        (camera.Orthographic, camera.OrthographicSize) = (true, 3.6f);
        (camera.ClearMode, camera.BackgroundColour) = (ClearMode.Colour, Night);
        var canvas = (Canvas)new SceneObject("Canvas").AddComponent(typeof(Canvas));
        (canvas.Camera, canvas.PlaneDistance, canvas.RenderMode) = (camera, 10, CanvasRenderMode.BeforeCamera);
        canvas.SceneObject.AddComponent(typeof(CanvasRaycaster));
        var scaler = (CanvasScaler)canvas.SceneObject.AddComponent(typeof(CanvasScaler));
        // Expand keeps the whole reference visible and lets the canvas grow in one direction: a
        // square screen of 1000 x 1000 gives 1280 x 1280 units.
        scaler.ReferenceResolution = new Vector2(1280, 720);
        (scaler.ScaleMode, scaler.MatchMode) = (CanvasScaleMode.WithScreenSize, ScreenMatchMode.Expand);
        _ = new SceneObject("Events", typeof(EventSystem), typeof(StandardInputModule));
        return canvas;
    }

    /// <summary>The village, and a page over it.</summary>
    public static UiRect OpenOverVillage()
    {
        var canvas = Open();
        // A canvas over the screen needs no camera, so the one from Open is removed before the
        // village is built.
        EngineObject.Destroy(canvas.Camera!.SceneObject);
        canvas.RenderMode = CanvasRenderMode.OverScreen;
        new Village().Build();
        // Has to follow the village's Build, because the light is looked up on the main camera's
        // object.
        EngineObject.Destroy(Camera.Main!.SceneObject.FindComponent<AfternoonLight>());
        return Page(canvas);
    }

    /// <summary>An empty part of the size of the reference, in the middle of the canvas.</summary>
    public static UiRect Page(Canvas canvas)
    {
        var page = Part(canvas, "Page");
        // SizeDelta is the size itself as long as both anchors lie on one point; between spread
        // anchors it would be added to their distance.
        page.SizeDelta = new Vector2(1280, 720);
        return page;
    }

    public static UiRect Part(Component parent, string name)
    {
        var target = new SceneObject(name, typeof(UiRect));
        // False keeps the local values, so the new part takes on the scale of its canvas instead
        // of making up for it.
        target.Transform.SetParent(parent.Transform, false);
        return (UiRect)target.Transform;
    }

    /// <summary>
    /// Each inset fixes both position and size along its axis. Negative places are allowed and let
    /// the part stick out of its parent. The component comes last, onto a rectangle already placed.
    /// </summary>
    public static T Add<T>(Component parent, string name, float x, float y, float width, float height)
        where T : Component
    {
        var rect = Part(parent, name);
        rect.SetInset(UiEdge.Left, x, width);
        rect.SetInset(UiEdge.Top, y, height);
        return Add<T>(rect);
    }

    /// <summary>
    /// Adds to the object of the given part, not to a child, so Add&lt;Button&gt;(Panel(...)) gives
    /// one object with picture and behaviour.
    /// </summary>
    public static T Add<T>(Component part) where T : Component => (T)part.SceneObject.AddComponent(typeof(T));

    /// <summary>
    /// Ties the part to all four edges of its parent, so it follows later changes of size. Whatever
    /// place and size it was made with is overwritten, which is why callers may pass zeros. An
    /// inset of 4 in a parent of 30 x 30 leaves 22 x 22.
    /// </summary>
    public static T Fill<T>(T part, float inset = 0) where T : Component
    {
        var rect = (UiRect)part.Transform;
        (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        (rect.OffsetMin, rect.OffsetMax) = (new Vector2(inset), new Vector2(-inset));
        return part;
    }

    public static Image Panel(Component parent, string name, float x, float y, float width, float height, Colour colour)
    {
        var image = Add<Image>(parent, name, x, y, width, height);
        (image.Sprite, image.Kind, image.Colour) = (Rounded, ImageKind.Sliced, colour);
        return image;
    }

    /// <summary>
    /// The text takes no raycasts, so a click on it reaches the control behind. It overflows
    /// downwards, so lines that don't fit the height are still drawn.
    /// </summary>
    public static TextLabel Label(
        Component parent, string text, float x, float y, float width, float height, int size = 18)
    {
        var label = Add<TextLabel>(parent, "Text", x, y, width, height);
        (label.Font, label.FontSize, label.Colour) = (Font, size, Paper);
        (label.Alignment, label.VerticalOverflow) = (TextAnchor.MiddleLeft, VerticalOverflow.Overflow);
        (label.RaycastTarget, label.Text) = (false, text);
        return label;
    }

    public static Button Button(Component parent, string text, float x, float y, float width, float height)
    {
        var button = Add<Button>(Panel(parent, text, x, y, width, height, Sky));
        // Filling the button makes the text follow its size, whatever the numbers passed to Label.
        Fill(Label(button, text, 0, 0, width, height)).Alignment = TextAnchor.MiddleCentre;
        return button;
    }

    public static Toggle Toggle(Component parent, string name, float x, float y, float size)
    {
        var toggle = Add<Toggle>(Panel(parent, name, x, y, size, size, Paper));
        toggle.OnGraphic = Fill(Panel(toggle, "On", 0, 0, size, size, Sky), 4);
        // Clicks should meet the box, which carries the toggle, and not the mark on it.
        toggle.OnGraphic.RaycastTarget = false;
        // Comes after OnGraphic, so the mark is already known when the state is set.
        toggle.IsOn = true;
        return toggle;
    }

    public static Slider Slider(Component parent, string name, float x, float y, float width, float height)
    {
        var slider = Add<Slider>(Panel(parent, name, x, y, width, height, Slate));
        slider.FillRect = Fill(Panel(slider, "Fill", 0, 0, 0, 0, Sky)).UiRect;
        var handle = Fill(Panel(slider, "Handle", 0, 0, 0, 0, Paper));
        // On a stretched axis this adds to the parent's size: in a slider 20 high the handle
        // becomes 20 + 6 = 26 high and so stands out above and below.
        handle.UiRect.SizeDelta = new Vector2(height, height * 0.3f);
        (slider.HandleRect, slider.TargetGraphic, slider.Value) = (handle.UiRect, handle, 0.4f);
        return slider;
    }

    public static Scrollbar Scrollbar(Component parent, string name, float x, float y, float width, float height)
    {
        var bar = Add<Scrollbar>(Panel(parent, name, x, y, width, height, Slate));
        var handle = Fill(Panel(bar, "Handle", 0, 0, 0, 0, Paper));
        (bar.HandleRect, bar.TargetGraphic, bar.Size, bar.Value) = (handle.UiRect, handle, 0.3f, 0.5f);
        return bar;
    }

    public static InputField Entry(Component parent, string hint, float x, float y, float width, float height)
    {
        var entry = Add<InputField>(Panel(parent, hint, x, y, width, height, Paper));
        // Cuts off text that is longer than the field.
        Add<RectMask2D>(entry);
        // Text and hint cover the same area. Both need a darker colour than Label gives, since
        // Paper on a Paper panel would not show.
        var text = Fill(Label(entry, "", 0, 0, width, height), 6);
        var standIn = Fill(Label(entry, hint, 0, 0, width, height), 6);
        (text.Colour, standIn.Colour) = (Night, new Colour(0.5f, 0.55f, 0.6f));
        (entry.TextComponent, entry.Placeholder) = (text, standIn);
        return entry;
    }

    public static Dropdown Dropdown(
        Component parent, string name, float x, float y, float width, float height, params string[] options)
    {
        var dropdown = Add<Dropdown>(Panel(parent, name, x, y, width, height, Sky));
        dropdown.CaptionText = Fill(Label(dropdown, "", 0, 0, width, height), 8);
        // The list hangs 2 below the control and has a margin of 4 around its rows: three options
        // of height 30 need 98. The template holds a single row, whatever the number of options.
        var list = Panel(dropdown, "Template", 0, height + 2, width, options.Length * height + 8, Slate);
        var row = Add<Toggle>(Panel(list, "Row", 4, 4, width - 8, height, Slate));
        row.OnGraphic = Fill(Panel(row, "On", 0, 0, 0, 0, Sky));
        dropdown.ItemText = Fill(Label(row, "", 0, 0, width, height), 8);
        // The template is a pattern and must not show while the dropdown is closed.
        list.SceneObject.SetActive(false);
        dropdown.Template = list.UiRect;
        dropdown.AddOptions([.. options]);
        return dropdown;
    }

    public static ScrollRect Scroll(
        Component parent, string name, float x, float y, float width, float height, float contentHeight)
    {
        var scroll = Add<ScrollRect>(Panel(parent, name, x, y, width, height, Slate));
        Add<RectMask2D>(scroll);
        // The content is as wide as the view, hence a SizeDelta of 0 across, and is fixed by its
        // upper edge. The pivot there lets a change of height extend it downwards. Callers hang
        // their rows in this part and not in the scroll view itself.
        var content = Part(scroll, "Content");
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (new Vector2(0, 1), Vector2.One, new Vector2(0.5f, 1));
        content.SizeDelta = new Vector2(0, contentHeight);
        (scroll.Content, scroll.Horizontal) = (content, false);
        return scroll;
    }

    static Sprite MakeRounded()
    {
        const int side = 32, radius = 10;
        var texture = new Texture2D(side, side, TextureFormat.Rgba32, false) { WrapMode = TextureWrapMode.Clamp };
        for (var y = 0; y < side; y++)
        {
            for (var x = 0; x < side; x++)
            {
                var place = new Vector2(x + 0.5f, y + 0.5f);
                // The nearest point of the inner square from 10 to 22. Beside the straight edges
                // it differs in one coordinate, so just the corners come out round.
                var nearest = Vector2.Clamp(place, new Vector2(radius), new Vector2(side - radius));
                // Falls from 1 to 0 over one pixel, which smooths the edge. Pixel (2, 3) is 9.92
                // away from (10, 10) and gets about 0.58; pixel (0, 0) is 13.4 away and gets 0.
                var cover = Math.Clamp(radius - Vector2.Distance(place, nearest) + 0.5f, 0, 1);
                texture.SetPixel(x, y, new Colour(1, 1, 1, cover));
            }
        }

        texture.Apply();
        // The border equals the radius, so slicing leaves the corners alone and stretches the
        // middle. White lets the image's colour come through unchanged.
        return Sprite.Create(texture, new Rect(0, 0, side, side), new Vector2(0.5f), 100, new Vector4(radius));
    }
}
