namespace Kelmo.Packer;

/// <summary>Says which scenes have no map: the client does not enter them.</summary>
internal static class SceneCheck
{
    public static void Run(SourceFolder folder)
    {
        foreach (var path in folder.Paths)
        {
            if (path.Split('/') is not ["scene", var file] || !file.EndsWith(".json", StringComparison.Ordinal)
                || file.Count('.') > 1)
                continue;
            var map = BundlePlan.WithoutExtension(path) + ".map.txt";
            if (!folder.Has(map))
                Warnings.Add(new SourceValue(path, 0), $"the scene has no map, {map}: the client cannot enter it");
        }
    }
}
