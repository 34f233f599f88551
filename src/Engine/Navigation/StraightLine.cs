using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Follows a line over the areas until a wall stops it. Walls that it only touches do not.</summary>
internal static class StraightLine
{
    const float Tolerance = 0.0005f;

    /// <summary>The area where the line ends; -1 when it does not get there.</summary>
    public static int Follow(NavigationGraph graph, int area, Vector2 from, Vector2 to)
    {
        if (Math.Abs(to.Y - from.Y) < Tolerance)
            return FollowAlong(graph, area, from, to);
        var isDown = to.Y > from.Y;

        // Each step leads to another line, so there are no more steps than areas.
        for (var steps = graph.AreaCount; steps > 0 && area >= 0; steps--)
        {
            ref readonly var here = ref graph.Areas[area];
            if (PlanOutline.Contains(here.Corners, to, Tolerance))
                return area;
            area = Next(graph, isDown ? here.Below : here.Above, isDown, from, to);
        }

        return -1;
    }

    static int Next(NavigationGraph graph, int first, bool isDown, Vector2 from, Vector2 to)
    {
        var (next, best) = (-1, -Tolerance);
        for (var i = first; i >= 0;)
        {
            ref readonly var seam = ref graph.Seams[i];
            if (isDown ? seam.Z > to.Y : seam.Z < to.Y)
                return -1;
            var x = from.X + (to.X - from.X) * ((seam.Z - from.Y) / (to.Y - from.Y));
            var room = Math.Min(x - seam.Left, seam.Right - x);
            if (room > best && seam.Left < seam.Right)
                (next, best) = (isDown ? seam.Below : seam.Above, room);
            i = isDown ? seam.NextOfAbove : seam.NextOfBelow;
        }

        return next;
    }

    /// <summary>
    /// A line of equal z stays in its area, or runs where areas meet: then it goes on in whichever reaches farther.
    /// </summary>
    static int FollowAlong(NavigationGraph graph, int area, Vector2 from, Vector2 to)
    {
        var direction = MathF.Sign(to.X - from.X);
        var reached = from.X * direction;
        while (true)
        {
            ref readonly var here = ref graph.Areas[area];
            if (PlanOutline.Contains(here.Corners, to, Tolerance))
                return area;
            var (next, farthest) = (-1, reached + Tolerance);
            for (var i = here.Above; i >= 0; i = graph.Seams[i].NextOfBelow)
                Consider(graph.Seams[i], graph.Seams[i].Above);
            for (var i = here.Below; i >= 0; i = graph.Seams[i].NextOfAbove)
                Consider(graph.Seams[i], graph.Seams[i].Below);
            if (next < 0)
                return -1;
            (area, reached) = (next, farthest);

            void Consider(in Seam seam, int other)
            {
                var end = (direction > 0 ? seam.Right : seam.Left) * direction;
                if (seam.Left < seam.Right && Math.Abs(seam.Z - to.Y) < Tolerance && end > farthest)
                    (next, farthest) = (other, end);
            }
        }
    }
}
