/*
 * Makes two JSON lists from a map of bundles to the bundles they need. Dependencies tells what to
 * load before an effect or a material, Extras which texture fills which slot of a material. Both
 * look only at bundles below the effect folder, tell parts by the ending of the name, and pass
 * through Wrap.
 */
using System.Text.Json;

namespace Kelmo.Packer;

/// <summary>Which bundles each effect needs, and which textures each material of an effect.</summary>
internal static class EffectLists
{
    /// <summary>
    /// Cut from the names of effects but not of materials: effect/fire is listed as fire,
    /// effect/fire.mat in full.
    /// </summary>
    const string Folder = "effect/";

    /// <summary>Open from the start on.</summary>
    const string ShaderBundle = "shaders";
    const string MaterialSuffix = ".mat";
    const string TextureSuffix = ".tex";
    /// <summary>
    /// The order is that in which a material names its textures.
    /// </summary>
    static readonly string[] TextureKeys = ["main", "second", "third"];

    public static bool IsPart(string bundle) =>
        bundle.EndsWith(MaterialSuffix, StringComparison.Ordinal)
            || bundle.EndsWith(TextureSuffix, StringComparison.Ordinal);

    /// <summary>Names are paths below the resource root; an effect is known by its own name.</summary>
    public static byte[] Dependencies(IReadOnlyDictionary<string, string[]> bundles) => Wrap(Effects(bundles)
        .Where(static bundle => !bundle.Key.EndsWith(TextureSuffix, StringComparison.Ordinal))
        .ToDictionary(
            static bundle => IsPart(bundle.Key) ? bundle.Key : bundle.Key[Folder.Length..],
            static bundle => bundle.Value.Where(static name => name != ShaderBundle).ToArray()));

    /// <summary>
    /// A material that needs shaders, effect/a.tex and effect/b.tex gets a as main and b as second.
    /// Textures beyond the third are left out.
    /// </summary>
    public static byte[] Extras(IReadOnlyDictionary<string, string[]> bundles) => Wrap(Effects(bundles)
        .Where(static bundle => bundle.Key.EndsWith(MaterialSuffix, StringComparison.Ordinal))
        .ToDictionary(
            static bundle => bundle.Key,
            static bundle => bundle.Value.Where(static name => name.EndsWith(TextureSuffix, StringComparison.Ordinal))
                .Take(TextureKeys.Length).Select(static (name, i) => (Key: TextureKeys[i], name))
                .ToDictionary(static pair => pair.Key, static pair => pair.name)));

    static IEnumerable<KeyValuePair<string, string[]>> Effects(IReadOnlyDictionary<string, string[]> bundles) =>
        bundles.Where(static bundle => bundle.Key.StartsWith(Folder, StringComparison.Ordinal));

    /// <summary>
    /// The property name m_info is part of the written format.
    /// </summary>
    static byte[] Wrap(object info) => JsonSerializer.SerializeToUtf8Bytes(new { m_info = info });
}
