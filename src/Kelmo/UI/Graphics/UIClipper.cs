using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Cuts everything on and below its object to a rectangle, wherever that one is.</summary>
public class UIClipper : ScriptComponent
{
    /// <summary>The last one that was clipped to.</summary>
    public UiRect? m_rectTrans;

    readonly Vector3[] corners = new Vector3[4];

    /// <summary>Counts for what is there and active now; later graphics wait for the next call.</summary>
    public void ClipTo(UiRect? rect)
    {
        m_rectTrans = rect;
        ArgumentNullException.ThrowIfNull(rect);
        rect.WorldCorners(corners);
        foreach (var graphic in SceneObject.ComponentsBelow<Graphic>())
        {
            if (graphic.Canvas is not { } canvas)
                continue;
            var root = canvas.RootCanvas.Transform;
            var (first, last) = (root.PointToLocal(corners[0]), root.PointToLocal(corners[2]));
            graphic.CanvasRenderer.Clip(Rect.MinMax(first.X, first.Y, last.X, last.Y));
        }
    }
}
