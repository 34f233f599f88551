using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>How many pixels a view of an entity has: more than the screen, so that its edges are smooth.</summary>
static class ModelViewTexture
{
    const int LongestSide = 2048;

    /// <param name="width">In units of the UI, like the height.</param>
    public static (int Width, int Height) Measure(int width, int height)
    {
        var scale = UIUtil.UIScaleFactor();
        var rows = (int)(scale * height);
        if (Screen.Height > rows)
            rows = (int)(scale * Screen.Height);
        if (rows > LongestSide)
        {
            ClientLog.Warning("A view of {0} x {1} has fewer pixels than the screen", width, height);
            rows = LongestSide;
        }

        rows = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(rows, 2));
        var columns = (int)((float)rows * width / height);
        if (columns > LongestSide)
            (columns, rows) = (LongestSide, (int)((float)LongestSide / width * height));
        return (Math.Max(columns, 1), Math.Max(rows, 1));
    }
}
