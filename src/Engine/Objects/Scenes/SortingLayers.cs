namespace Kelmo.Engine;

/// <summary>What is drawn in front of what, by name. An id is also the rank: higher ones are drawn later.</summary>
public static class SortingLayers
{
    public const string Default = "Default";

    static string[] names = [Default];

    public static int Count => names.Length;

    /// <summary>0, the default layer, for an unknown name.</summary>
    public static int Id(string? name) => Math.Max(Array.IndexOf(names, name), 0);

    public static string Name(int id) => (uint)id < (uint)names.Length ? names[id] : "";

    /// <summary>Names the layers above the default one, from back to front.</summary>
    public static void SetNames(params ReadOnlySpan<string> aboveDefault) => names = [Default, .. aboveDefault];
}
