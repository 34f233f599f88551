namespace Kelmo.Tests;

/// <summary>Effects that show one thing each, beside those of the sample game.</summary>
static class EffectSamples
{
    /// <summary>The only one that is not installed.</summary>
    public const string Far = "effect/far";

    const string Spark = """
        { "type": "ParticleSystem", "Duration": 0.2, "Loop": false, "StartLifetime": 0.3, "EmissionRate": 50 }
        """;

    public static (string Path, string Text)[] Files { get; } =
    [
        // Lasts half a second.
        ("effect/brief.json", $$"""{ "name": "brief", "components": [{{Spark}}] }"""),
        ("effect/far.json", $$"""{ "name": "far", "components": [{{Spark}}] }"""),
        ("effect/turned.json", $$"""
            { "name": "turned", "rotation": [0, 90, 0], "scale": 2, "components": [{{Spark}}],
              "children": [{ "name": "extra_marked" }, { "name": "glow_high" },
                { "name": "middle", "children": [{ "name": "smoke_middle" }] }] }
            """),
    ];
}
