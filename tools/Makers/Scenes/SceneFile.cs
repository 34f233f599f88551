/*
 * Puts a land into JSON text through a single StringBuilder. Write first appends a fixed head that
 * leaves the root object and its children list open, then one object for each model with all its
 * placements as copies, then one collider for each bridge, and at last closes both. The helpers
 * return pieces of JSON that fit the punctuation around them, so text and commas must be changed
 * together. Names go in unescaped and must hold no quotes or backslashes.
 */
using System.Globalization;
using System.Text;

namespace Kelmo.Makers;

/// <summary>Writes a land as the scene description that people go on editing.</summary>
internal static class SceneFile
{
    /// <summary>
    /// The camera is a run of finished JSON members without a comma at the end, because the
    /// template sets one after it.
    /// </summary>
    public static string Write(Land land, string camera)
    {
        var text = new StringBuilder();
        text.Append(CultureInfo.InvariantCulture, $$"""
            {
              "name": "{{land.Name}}",
              "children": [
                { "name": "Main Camera", "tag": "MainCamera", {{camera}},
                  "components": [{ "type": "Camera", "FieldOfView": 50, "NearClip": 0.2, "FarClip": 260 }] },
                { "name": "Sun", "rotation": [51.1, 54, 0],
                  "components": [
                    { "type": "Light", "Kind": "Directional", "Colour": "#FFE8C2", "Intensity": 0.66 },
                    { "type": "SceneLook", "AmbientSky": "#829199", "AmbientEquator": "#7D7C81", "AmbientGround": "#776660",
                      "Fog": true, "FogMode": "Linear", "FogColour": "#F0DDB6", "FogStart": 25, "FogEnd": 230, "Skybox": "@material/sky.json" },
                    { "type": "Kelmo.WetEffectSetting", "wetBumpTex": "@texture/wet_bump.png", "rippleTex": "@texture/ripples.png",
                      "_mainLight": "@:Sun:Light", "lightCurve": [[0, 1], [0.05, 3], [0.15, 1.2], [0.25, 2.6], [0.6, 1]] } ] },
                { "name": "ground", "tag": "Ground", "layer": "LayerGround", "static": true,
                  "components": [
                    { "type": "MeshFilter", "Mesh": "@scene/{{land.Name}}/ground.glb" },
                    { "type": "MeshRenderer", "Materials": ["@scene/{{land.Name}}/ground.mat.json"], "ShadowCasting": 0 },
                    { "type": "MeshCollider" } ] },
                { "name": "water", "layer": "LayerWater", "mesh": "@scene/{{land.Name}}/water.glb" }
            """);
        // GroupBy keeps the order in which models first appear, so the same placements give the
        // same text. Each object begins with its comma, since the head ends without one.
        foreach (var group in land.Placements.GroupBy(static placement => placement.Model))
        {
            var folder = IsCharacter(group.Key) ? "model" : "prop";
            var mesh = $"@{folder}/{group.Key}.glb";
            text.Append($",\n    {{ \"name\": \"{group.Key}\", {Layer(group.Key)}\"static\": true, \"mesh\": \"{mesh}\", ");
            if (HidesPeople(group.Key))
                text.Append($"\"components\": [{{ \"type\": \"MeshCollider\", \"Mesh\": \"{mesh}\" }}],\n      ");
            text.Append("\"copies\": [\n      ");
            text.AppendJoin(",\n      ", group.Select(Line));
            text.Append(group.Key == "lamp" ? $" ],\n      \"children\": [{Flame}] }}" : " ] }");
        }

        // Bridges come a second time: the group above shows them, while the deck has a collider
        // but no mesh to draw, at the same place, turn and scale.
        foreach (var bridge in land.Placements.Where(static placement => placement.Model == "bridge"))
            text.Append(",\n    ").Append(Deck(bridge));

        return text.Append("\n  ]\n}\n").ToString();
    }

    /// <summary>Scripts light it in the evening.</summary>
    const string Flame = """
        { "name": "flame", "position": [0, 2.2, 0],
                "components": [{ "type": "Light", "Kind": "Point", "Colour": "#FFB060", "Intensity": 0, "Range": 9 }] }
        """;

    /// <summary>Things that the game also creates while it runs are models of their own.</summary>
    public static bool IsCharacter(string model) => model.StartsWith("m_", StringComparison.Ordinal);

    /// <summary>What is thrown on the ground, such as rings around people, must fall on bridges, too.</summary>
    static string Layer(string model) => model == "bridge" ? "\"layer\": \"LayerGround\", " : "";

    /// <summary>What has a collider fades as a whole when it stands before the hero.</summary>
    static bool HidesPeople(string model) => model is "gate" or "windmill" || model.StartsWith("house", StringComparison.Ordinal);

    /// <summary>Part of the ground, so that nobody wades below the bridge.</summary>
    static string Deck(Placement bridge) => string.Create(CultureInfo.InvariantCulture, $$"""
        { "name": "bridge_deck", "layer": "LayerGround", "position": [{{bridge.Place.X:0.##}}, {{bridge.Place.Y:0.##}}, {{bridge.Place.Z:0.##}}],
              "rotation": [0, {{bridge.Yaw:0}}, 0], "scale": {{bridge.Scale:0.##}},
              "components": [{ "type": "MeshCollider", "Mesh": "@prop/bridge_deck.glb" }] }
        """);

    /// <summary>
    /// The order is x, y, z, yaw, scale. Lengths keep at most two decimals and yaw none, so 2.346
    /// becomes 2.35 and 117.6 becomes 118; the invariant culture keeps a decimal comma from
    /// splitting one number into two.
    /// </summary>
    static string Line(Placement placement) => string.Create(CultureInfo.InvariantCulture,
        $"[{placement.Place.X:0.##}, {placement.Place.Y:0.##}, {placement.Place.Z:0.##}, {placement.Yaw:0}, {placement.Scale:0.##}]");
}
