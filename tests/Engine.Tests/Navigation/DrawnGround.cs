/*
 * Turns rows of letters into navigation meshes and asks for ways across them in a form that tests
 * can compare as text. Make builds the mesh, Enter puts it into a scene, and PutBox adds an
 * obstacle. Way and Length then question the static Engine.Navigation, so a ground has to be
 * entered before they can find one. Enter and PutBox return the object they made, so that a caller
 * can destroy it and take it away again.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>
/// Ground drawn with letters, a metre each: the first row lies between z 0 and 1. Dots are free, digits free at that
/// height; one can step between heights that differ by less than 1.
/// </summary>
static class DrawnGround
{
    /// <summary>
    /// Each run of equal letters in a row becomes one rectangular piece, "..#.." giving x 0 to 2
    /// and x 3 to 5, and seams join runs of neighbouring rows.
    /// </summary>
    public static NavigationMesh Make(params string[] rows)
    {
        var pieces = new List<NavigationPiece>();
        var seams = new List<NavigationSeam>();
        var above = new List<(int Left, int Right, char Letter, int Piece)>();
        for (var z = 0; z < rows.Length; z++)
        {
            var runs = new List<(int Left, int Right, char Letter, int Piece)>();
            for (var x = 0; x < rows[z].Length; x++)
            {
                var (letter, left) = (rows[z][x], x);
                if (letter is '#' or ' ')
                    continue;
                while (x + 1 < rows[z].Length && rows[z][x + 1] == letter)
                    x++;
                // x stands on the last cell of the run, so x + 1 is its right edge, and
                // pieces.Count is the index the piece is about to get.
                runs.Add((left, x + 1, letter, pieces.Count));
                pieces.Add(new NavigationPiece(
                    [new(left, z), new(x + 1, z), new(x + 1, z + 1), new(left, z + 1)],
                    [letter == '.' ? 0 : letter - '0'], 1));
            }

            // The strict comparison leaves out runs that meet at a corner alone: 0 to 1 above 1 to
            // 2 gives 1 < 1 and no seam.
            foreach (var run in runs)
                foreach (var other in above)
                    if (other.Letter == run.Letter && Math.Max(run.Left, other.Left) < Math.Min(run.Right, other.Right))
                        seams.Add(new NavigationSeam(
                            other.Piece, run.Piece, Math.Max(run.Left, other.Left), Math.Min(run.Right, other.Right)));
            above = runs;
        }

        return new NavigationMesh([.. pieces], [.. seams]);
    }

    /// <summary>Switches the ground on, as a scene does.</summary>
    public static SceneObject Enter(params string[] rows)
    {
        var scene = new SceneObject("scene");
        scene.AddComponent<NavigationSurface>().Mesh = Make(rows);
        return scene;
    }

    public static SceneObject PutBox(Vector3 centre, Vector3 size)
    {
        var holder = new SceneObject("box");
        holder.Transform.Position = centre;
        holder.AddComponent<NavigationObstacle>().Size = size;
        return holder;
    }

    /// <summary>The answer as "status: x z, x z", or "none".</summary>
    public static string Way(Vector3 from, Vector3 to)
    {
        var way = new NavigationWay();
        var found = Engine.Navigation.FindWay(from, to, way);
        // A partial way counts as found, too; false goes with Invalid alone.
        Assert.Equal(found, way.Status != WayStatus.Invalid);
        var corners = new Vector3[100];
        var count = way.CopyCorners(corners);
        return found
            ? $"{way.Status}: " + string.Join(", ", corners.Take(count).Select(static corner =>
                FormattableString.Invariant($"{corner.X:0.##} {corner.Z:0.##}")))
            : "none";
    }

    /// <summary>
    /// Adds up the distances between neighbouring corners, heights included. A partial way is
    /// measured like a complete one.
    /// </summary>
    public static float Length(Vector3 from, Vector3 to)
    {
        var way = new NavigationWay();
        Assert.True(Engine.Navigation.FindWay(from, to, way));
        var corners = way.Corners;
        return corners.Zip(corners.Skip(1), Vector3.Distance).Sum();
    }
}
