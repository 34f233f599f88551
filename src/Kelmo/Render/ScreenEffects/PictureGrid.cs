using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A net over the whole picture, -1 to 1, for distortions that are computed at its corners.</summary>
static class PictureGrid
{
    const int Columns = 30, Rows = 25;

    /// <summary>Below it, a coarser picture is not worth while.</summary>
    const float LeastDivisor = 1.01f;

    static readonly ClientValue<Mesh?> shared = new(default(Mesh?));

    public static Mesh Shared => shared.Value.OrNull() ?? (shared.Value = Build(Columns, Rows));

    /// <summary>Draws a picture on the net, with a material whose main texture it becomes.</summary>
    /// <param name="divisor">Above 1, the picture is made coarser before.</param>
    public static void Draw(
        RenderTexture source, RenderTexture destination, Material material, int pass, float divisor = 1)
    {
        var isCoarse = divisor > LeastDivisor;
        var picture = isCoarse ? PassChain.Smaller(source, divisor) : source;
        if (isCoarse)
            Graphics.Blit(source, picture);
        material.MainTexture = picture;
        RenderTexture.Active = destination;
        if (material.ActivatePass(pass))
            Graphics.DrawMeshNow(Shared, Vector3.Zero, Quaternion.Identity);
        if (isCoarse)
            RenderTexture.ReleaseTemporary(picture);
    }

    /// <param name="columns">Of corners, like the rows.</param>
    public static Mesh Build(int columns, int rows)
    {
        var corners = new Vector3[columns * rows];
        for (var i = 0; i < corners.Length; i++)
            corners[i] = new Vector3(2f * (i % columns) / (columns - 1) - 1, 2f * (i / columns) / (rows - 1) - 1, 0);
        var triangles = new List<int>();
        for (var row = 0; row < rows - 1; row++)
        {
            for (var column = 0; column < columns - 1; column++)
            {
                var corner = row * columns + column;
                triangles.AddRange([
                    corner, corner + columns, corner + columns + 1, corner, corner + columns + 1, corner + 1]);
            }
        }

        return new Mesh { Name = "PictureGrid", Vertices = corners, Triangles = [.. triangles] };
    }
}
