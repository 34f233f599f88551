using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>On small screens a unit is less than a pixel, which may be seen or not: then the line is a pixel high.</summary>
sealed class RichTextUnderline : UILib.Image
{
    protected override void FillMesh(VertexStream stream)
    {
        var rect = UiRect.Rect;
        var thickness = Math.Max(rect.Height, 1 / Canvas.OrNull()?.ScaleFactor ?? 1);
        stream.AddQuad(
            rect.MinCorner, rect.MinCorner + new Vector2(rect.Width, thickness), Colour, Vector2.Zero, Vector2.One);
    }
}
