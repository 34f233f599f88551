namespace Kelmo.Engine;

/// <summary>
/// Plain boxes, texts and buttons over everything else, for people who look into the program. They last one frame: who
/// wants them asks again in each <see cref="ScriptComponent.OnGui"/>. Pixels from the top left.
/// </summary>
public static class ScreenGui
{
    const int TitleSize = 15, TitleHeight = 20;

    static readonly Colour Background = new(0.08f, 0.09f, 0.12f, 0.9f);
    static readonly Colour Face = new(0.3f, 0.33f, 0.4f, 1);
    static readonly Colour HeldFace = new(0.2f, 0.22f, 0.28f, 1);

    static GuiSystem Gui => Runtime.Current.Gui;

    /// <summary>
    /// With a shadow, to be read on any ground. Wraps at the right edge; lines that do not fit below are left out.
    /// </summary>
    public static void Label(Rect place, string text, Colour colour, int size)
    {
        Gui.Add(new GuiText(new Rect(place.X + 1, place.Y + 1, place.Width, place.Height), text, Colour.Black, size, default));
        Gui.Add(new GuiText(place, text, colour, size, default));
    }

    /// <summary>The title lies above the place.</summary>
    public static void Window(Rect place, string title)
    {
        var bar = new Rect(place.X, place.Y - TitleHeight, place.Width, TitleHeight);
        Gui.Add(place, Background);
        Gui.Add(bar, Face);
        Gui.Add(new GuiText(bar, title, Colour.White, TitleSize, TextAnchor.MiddleCentre));
    }

    /// <summary>True in the frame in which the player lets go of it.</summary>
    public static bool Button(Rect place, string text)
    {
        Gui.Add(place, Gui.IsHeld(place) ? HeldFace : Face);
        Gui.Add(new GuiText(place, text, Colour.White, TitleSize, TextAnchor.MiddleCentre));
        return Gui.IsClicked(place);
    }
}
