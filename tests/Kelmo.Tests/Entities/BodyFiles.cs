/*
 * Describes test bodies as lists of box-shaped parts, which KnightFile.Make turns into file bytes.
 * Parts name their materials by the names in Materials, so a name has to be changed in both
 * places.
 */
using System.Numerics;

namespace Kelmo.Tests;

/// <summary>Bodies of several meshes, as games bring them.</summary>
static class BodyFiles
{
    public static readonly (string Name, string Shader, string Colour)[] Materials =
    [
        ("cloth", "Character/Standard", "#3060A0"), ("steel", "Character/Standard", "#B0B0B8"),
        ("glow", "Effect/Add", "#A0603080"), ("glass", "Scene/Transparent", "#40A04060"),
    ];

    /// <summary>
    /// The files are made anew at each read, so a caller that needs them repeatedly should keep the
    /// result.
    /// </summary>
    public static IEnumerable<(string Name, byte[] File)> All =>
    [
        ("knight", KnightFile.Make()),
        ("mage", KnightFile.Make(
            new("m_mage", new(-0.35f, 0, -0.2f), new(0.35f, 1.5f, 0.2f), "cloth"),
            new("m_mage_cape", new(-0.45f, 0.3f, 0.25f), new(0.45f, 1.5f, 0.3f), "steel"),
            new("halo", new(-0.5f, 1.2f, -0.5f), new(0.5f, 2, 0.5f), "glow"),
            new("orb", new(0.4f, 0.7f, -0.2f), new(0.8f, 1.1f, 0.2f), "glow") { IsRigid = true },
            new("shield", new(-0.8f, 0.5f, -0.3f), new(-0.2f, 1.3f, -0.25f), "glass"))),
        ("cart", KnightFile.Make(
            new("box", new(-0.5f, 0.3f, -0.5f), new(0.5f, 1, 0.5f), "cloth", "steel") { IsRigid = true },
            new("wheel", new(0.5f, 0, -0.3f), new(0.6f, 0.6f, 0.3f), "steel") { IsRigid = true },
            new("lamp", new(-0.1f, 1, -0.1f), new(0.1f, 1.4f, 0.1f), "glow") { IsRigid = true })),
        ("swarm", KnightFile.Make([.. Enumerable.Range(0, 40).Select(static i =>
        {
            // Five bees to a row, eight rows: bee 7 starts at (-0.1, 0.25, -0.1). Each fourth is
            // rigid, and as those have odd numbers, they are all steel.
            var low = new Vector3(i % 5 * 0.25f - 0.6f, i / 5 * 0.25f, i % 3 * 0.2f - 0.3f);
            return new KnightFile.Part("bee" + i, low, low + new Vector3(0.15f), i % 2 == 0 ? "cloth" : "steel") { IsRigid = i % 4 == 3 };
        })])),
    ];
}
