namespace Kelmo.Tests;

/// <summary>Effects that show one thing each, beside those of the sample game.</summary>
static class EffectSamples
{
    /// <summary>The only one that is not installed.</summary>
    public const string Far = "effect/far";

    const string Spark = """
        { "type": "ParticleSystem", "Duration": 0.2, "Loop": false, "StartLifetime": 0.3, "EmissionRate": 50 }
        """;

    /// <summary>A light that hangs in the air.</summary>
    static string Lamp(string name, string colour) => $$"""
        { "name": "{{name}}", "components": [
          { "type": "ParticleSystem", "StartLifetime": 0.5, "StartSpeed": 0, "StartSize": 0.35, "StartColour": "{{colour}}" },
          { "type": "ParticleRenderer", "Materials": ["@effect/spark.mat.json"] } ] }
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
        ("effect/lamp_dark.json", Lamp("lamp_dark", "#4060FF")),
        ("effect/lamp_next.json", Lamp("lamp_next", "#FF4040")),
        ("effect/lamp_lit.json", Lamp("lamp_lit", "#FFFFFF")),
        ("effect/thread.json", """
            { "name": "thread", "components": [
              { "type": "LineRenderer", "Materials": ["@effect/leaf.mat.json"] } ] }
            """),
    ];
}
