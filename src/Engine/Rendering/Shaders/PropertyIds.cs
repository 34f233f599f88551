using System.Collections.Concurrent;

namespace Kelmo.Engine;

/// <summary>Numbers of shader property names, the same for the whole process.</summary>
internal static class PropertyIds
{
    public const string ScaleOffsetSuffix = "_ScaleOffset";
    public const string TexelSizeSuffix = "_TexelSize";

    static readonly ConcurrentDictionary<string, int> Ids = new(StringComparer.Ordinal);
    static readonly ConcurrentDictionary<int, string> Names = new();
    static readonly ConcurrentDictionary<int, int> ScaleOffsets = new();
    static int last;

    public static readonly int Colour = Of("_Color");
    public static readonly int MainTexture = Of("_Texture");

    public static int Of(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        return Ids.GetOrAdd(name, static added =>
        {
            var id = Interlocked.Increment(ref last);
            Names[id] = added;
            return id;
        });
    }

    /// <summary>Empty for a number that no name has.</summary>
    public static string NameOf(int id) => Names.GetValueOrDefault(id, "");

    /// <summary>The property that holds scale and offset of a texture's coordinates.</summary>
    public static int ScaleOffsetOf(int texture) =>
        ScaleOffsets.GetOrAdd(texture, static id => Of(NameOf(id) + ScaleOffsetSuffix));
}
