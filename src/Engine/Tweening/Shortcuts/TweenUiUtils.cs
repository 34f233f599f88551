using System.Numerics;

namespace Kelmo.Engine;

public static class TweenUiUtils
{
    /// <summary>
    /// The anchored position at which the second rectangle's centre covers that of the first on the screen. Nothing moves.
    /// </summary>
    public static Vector2 SwitchToRect(UiRect from, UiRect to)
    {
        var screenPoint = UiRectUtility.WorldToScreen(null, from.PointToWorld(new Vector3(from.Rect.Centre, 0)));
        // Without an answer the point stays zero.
        UiRectUtility.ScreenToLocal(to, screenPoint, null, out var local);
        return to.AnchoredPosition + local - to.Rect.Centre;
    }
}
