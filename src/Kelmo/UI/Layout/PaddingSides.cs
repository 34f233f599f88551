using Kelmo.Engine;

namespace UILib;

static class PaddingSides
{
    /// <summary>Writes into the present object, which others may hold too.</summary>
    public static void Set(this RectOffset? padding, int left, int right, int top, int bottom)
    {
        if (padding == null)
            throw new InvalidOperationException("the layout group has no padding object");
        (padding.Left, padding.Right, padding.Top, padding.Bottom) = (left, right, top, bottom);
    }
}
