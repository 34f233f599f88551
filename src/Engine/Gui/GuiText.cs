/*
 * Carries one text from ScreenGui to GuiSystem, with its place and anchor.
 */
namespace Kelmo.Engine;

internal readonly record struct GuiText(Rect Place, string Text, Colour Colour, int Size, TextAnchor Anchor);
