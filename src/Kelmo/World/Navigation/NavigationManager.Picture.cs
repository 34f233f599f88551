/*
 * Writes the current grid with the last path over it as text, one character a cell and one line
 * for each y. GetPathPoints calls DrawPath while every path is to be drawn, or once after
 * FindGridPath has met a search of many cells. The file name stays until ReportTooManyNodes sets
 * another, so pictures in between overwrite each other.
 */
namespace Kelmo;

/// <content>A picture of the grid in characters, for paths that somebody should look at.</content>
public sealed partial class NavigationManager
{
    const string PictureFolder = "paths";

    string pictureName = "path.txt";
    bool drawsEveryPath;
    bool drawsNextPath;

    static string FileName(string? text)
    {
        // Keeps separators out of the path: "a/b 1" becomes "a_b_1". Empty names and those of 100
        // characters or more become "scene".
        var name = string.Concat((text ?? "").Select(letter => char.IsLetterOrDigit(letter) ? letter : '_'));
        return name.Length is > 0 and < 100 ? name : "scene";
    }

    void DrawPath()
    {
        var (grid, points) = (Cells, mPathPoints ?? []);
        var picture = new char[grid.Height][];
        for (var y = 0; y < grid.Height; y++)
        {
            picture[y] = new char[grid.Width];
            for (var x = 0; x < grid.Width; x++)
                picture[y][x] = Sign(grid, x, y);
        }

        for (var i = 0; i < points.Count; i++)
        {
            if (i > 0)
                DrawLine(picture, points[i], points[i - 1]);
            // Points run from goal to start, and a lone point is E.
            Draw(picture, points[i], i == 0 ? 'E' : i == points.Count - 1 ? 'S' : 'R');
        }

        // A failed write is only logged, so the script still gets its points.
        try
        {
            var path = ClientPaths.PersistentPath($"{PictureFolder}/{pictureName}");
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllLines(path, picture.Select(line => new string(line)));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            ClientLog.Warning("The picture of a path cannot be written: {0}", exception.Message);
        }
    }

    /// <summary>
    /// The first match wins: a blocked cell with flag 64 shows B, not X.
    /// </summary>
    static char Sign(CellGrid grid, int x, int y)
    {
        var flags = grid.FlagsAt(x, y, false);
        if ((flags & SceneDefs.CELL_FLAG_64) != 0)
            return 'B';
        if ((flags & SceneDefs.CELL_FLAG_4) != 0)
            return 'S';
        return grid.IsBlocked(x, y, false) ? 'X' : ' ';
    }

    /// <summary>The cells between two turning points.</summary>
    static void DrawLine(char[][] picture, AStarPoint from, AStarPoint to)
    {
        var (dx, dy) = (Math.Sign(to.x - from.x), Math.Sign(to.y - from.y));
        // Leaves out both ends: (2, 2) to (5, 5) takes 2 steps, (3, 3) and (4, 4).
        var steps = Math.Max(Math.Abs(to.x - from.x), Math.Abs(to.y - from.y)) - 1;
        for (var step = 1; step <= steps; step++)
            Draw(picture, new AStarPoint(from.x + step * dx, from.y + step * dy), 'R');
    }

    // Scripts may put points of their own into the list.
    static void Draw(char[][] picture, AStarPoint point, char sign)
    {
        if ((uint)point.y < (uint)picture.Length && (uint)point.x < (uint)picture[point.y].Length)
            picture[point.y][point.x] = sign;
    }
}
