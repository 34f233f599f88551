/*
 * Keeps the rectangles it was last given and draws each as a quad, rebuilding its vertices when
 * rectangles or colour differ from before.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Draws the caret or the selection of an input field, behind its text.</summary>
internal sealed class EntryCaret : MaskableGraphic
{
    readonly List<Rect> areas = [];

    public EntryCaret() => RaycastTarget = false;

    public void Show(ReadOnlySpan<Rect> wanted, Colour colour)
    {
        if (wanted.SequenceEqual(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(areas)) && Colour == colour)
            return;
        areas.Clear();
        // Copied, because a span cannot be kept and FillMesh reads the areas later.
        areas.AddRange(wanted);
        Colour = colour;
        MarkVerticesDirty();
    }

    protected internal override void FillMesh(VertexStream stream)
    {
        foreach (var area in areas)
            stream.AddQuad(area.MinCorner, area.MaxCorner, Colour, Vector2.Zero, Vector2.One);
    }
}
