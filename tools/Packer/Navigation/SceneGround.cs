using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Gives a scene the ground that its people walk on, as a component on its root.</summary>
internal static class SceneGround
{
    const string Part = "ground to walk on";

    /// <summary>Larger land without a map is a mistake, or scenery.</summary>
    const float LongestSide = 2000;

    /// <summary>
    /// Nothing for a scene without ground. Its map says where nobody may go; beyond the map nobody may either.
    /// </summary>
    public static NavigationMesh? Add(
        TemplateObject root, SceneShape shape, string path, SourceReader sources, ReferenceList references)
    {
        if (shape.Ground.Count == 0 || LacksMap(shape, path, sources))
            return null;
        var map = TerrainMap.Of(path);
        var mesh = sources.Has(map) ? OnMap(shape, TerrainMap.Cells(map, sources)) : Everywhere(shape);
        if (mesh is not { Pieces.Length: > 0 })
            return null;
        var surface = new TemplateComponent(nameof(NavigationSurface));
        var reference = references.Add(path, Part, BundlePlan.BundleOf(path)!);
        surface.Set(nameof(NavigationSurface.Mesh), value => value.Asset(reference));
        root.Components.Add(surface);
        return mesh;
    }

    public static bool LacksMap(SceneShape shape, string path, SourceReader sources)
    {
        var size = Bounds.Around([.. shape.Ground]).Size;
        return !sources.Has(TerrainMap.Of(path)) && !(Math.Max(size.X, size.Z) < LongestSide);
    }

    public static ulong Id(string path) => AssetIds.Of(path, Part);

    static NavigationMesh OnMap(SceneShape shape, (int Width, int Height, byte[] Flags) map)
    {
        var land = new CellRect(0, -map.Height * CellRect.PerMetre, map.Width * CellRect.PerMetre, 0);
        return GroundMesh.Make(shape, land, (column, row) =>
        {
            var cell = column / CellRect.PerMetre * map.Height + (-row - 1) / CellRect.PerMetre;
            return (map.Flags[cell] & SceneDefs.CELL_BLOCK) != 0;
        });
    }

    static NavigationMesh Everywhere(SceneShape shape)
    {
        var bounds = Bounds.Around([.. shape.Ground]);
        var (low, high) = (bounds.Min, bounds.Max);
        var land = new CellRect(Cell(low.X), Cell(low.Z), Cell(high.X) + 1, Cell(high.Z) + 1);
        return GroundMesh.Make(shape, land, static (_, _) => false);
    }

    static int Cell(float place) => (int)MathF.Floor(place * CellRect.PerMetre);
}
