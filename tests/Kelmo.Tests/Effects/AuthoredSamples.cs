/*
 * Holds small effects as JSON text and turns each into several files that differ in the order of
 * their components. Files runs over the samples: Orders parses a text, finds its lists of
 * components with Lists, rearranges them with Permute and writes the tree out again. The number of
 * the order becomes the end of the file name, and NamesOf finds the variants of a sample by that
 * name. The constants and the helpers Ribbon, Wisp, Smoke and Sprite are pieces of text that
 * several samples share. Tests depend on the times written here, so a changed duration needs
 * changed frame counts there.
 */
using System.Text.Json.Nodes;

namespace Kelmo.Tests;

/// <summary>Effects as authors write them, each with its components in every order.</summary>
static class AuthoredSamples
{
    /// <summary>
    /// Properties without braces of their own, to be put into an object beside others. The same
    /// goes for Tiles and Frames, while Half, Copies and Lingers are whole components that can
    /// stand in a list.
    /// </summary>
    const string Disc = """ "mesh": "@prop/disc.glb", "material": "@effect/ring.mat.json" """;

    /// <summary>
    /// Emits for 0.25 s, and its last particle lives for another 0.25 s, which makes half a second
    /// in all. In "factory" it begins after three frames of the first sprite and two of the second
    /// at 10 a second, at 0.5 s, and so ends at one second.
    /// </summary>
    const string Half = """ { "type": "ParticleSystem", "Duration": 0.25, "StartLifetime": 0.25, "Loop": false } """;

    const string Tiles = """ "m_nTilingX": 4 """;

    /// <summary>
    /// Eight frames with default values, which last one second at the 8 frames a second that Sprite
    /// sets.
    /// </summary>
    const string Frames = """ "m_TextureType": "TrimTexture", "m_NcSpriteFrameInfos": [{}, {}, {}, {}, {}, {}, {}, {}] """;

    /// <summary>
    /// A duplicator with its default values. The tests on "rings" rely on the same defaults.
    /// </summary>
    const string Copies = """ { "type": "Kelmo.NcDuplicator" } """;

    /// <summary>
    /// Gives a glow 0.4 s to fade after it has lost its effect. The pauses in the tests are chosen
    /// to be shorter or longer than that.
    /// </summary>
    const string Lingers = """ { "type": "Kelmo.NcDetachParent", "m_fSmoothDestroyTime": 0.4 } """;

    /// <summary>Half gone after half a second.</summary>
    const string Pales = """ "type": "Kelmo.NcChangeAlpha", "m_fDelayTime": 0 """;

    /// <summary>Half red after half a second.</summary>
    const string Reddens = """
        "type": "Kelmo.NcCurveAnimation", "m_fDurationTime": 1, "m_CurveInfoList": [
          { "m_ApplyType": "MESH_COLOR", "m_AniCurve": [[0, 0, 1, 1], [1, 1, 1, 1]], "m_ToColor": [1, 0, 0, 1] }]
        """;

    /// <summary>
    /// Pairs of a name and the text of its root object. In the texts with two dollar signs a double
    /// brace opens a hole and a single one belongs to the JSON. A reference such as "@:burst" names
    /// a child of the same text, which is mostly inactive there and is seen once something has made
    /// a copy of it. A name may contain underscores, since the last one in a file name is what
    /// separates the order, but no dot, because NamesOf drops names with one.
    /// </summary>
    static readonly (string Name, string Text)[] samples =
    [
        // Three rings that grow for half a second, a tenth of a second apart.
        ("rings", $$"""
            { {{Disc}}, "components": [
              { "type": "Kelmo.NcDuplicator" },
              { "type": "Kelmo.NcCurveAnimation", "m_fDurationTime": 0.5, "m_CurveInfoList": [
                { "m_ApplyType": "SCALE", "m_AniCurve": [[0, 0, 1, 1], [1, 1, 1, 1]], "m_bApplyOption": [true, false, true, false] },
                { "m_AniCurve": [[0, 1, 1, 1], [1, 2, 1, 1]], "m_bApplyOption": [false, true, false, false] }] }] }
            """),
        // It bursts after a fifth of a second; the burst lasts half a second and leaves a glow, which fades in a fifth.
        ("farewell", $$"""
            { "children": [
              { "name": "body", "components": [
                { "type": "Kelmo.NcAutoDestruct", "m_fLifeTime": 0.2 },
                { "type": "Kelmo.NcAttachPrefab", "m_AttachType": "Destroy", "m_AttachPrefab": "@:burst" }] },
              { "name": "burst", "active": false, "components": [
                { "type": "ParticleSystem", "Duration": 0.3, "StartLifetime": 0.2, "Loop": false }],
                "children": [{ "name": "glow", {{Disc}}, "components": [
                  { "type": "Kelmo.NcDetachParent", "m_fSmoothDestroyTime": 0.2 }] }] }] }
            """),
        // A glow that follows, a copy that does so, and a sound without end.
        ("companions", $$"""
            { "children": [
              { "name": "glow", "position": [0, 1, 0], {{Disc}}, "components": [{ "type": "Kelmo.NcDetachParent", "m_fSmoothDestroyTime": 0.2 }] },
              { "name": "maker", "components": [
                { "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@:copy", "m_bDetachParent": true },
                { "type": "Kelmo.NcAttachSound", "m_AudioClip": "@sound/click.wav", "m_bLoop": true }] },
              { "name": "copy", "active": false, {{Disc}} }] }
            """),
        // Smoke with a noise, which fades with its effect or after a third of a second.
        ("halo", Smoke(""" "type": "Kelmo.NcDetachParent", "m_fSmoothDestroyTime": 0.2 """)),
        ("puff", Smoke(""" "type": "Kelmo.NcAutoDestruct", "m_fLifeTime": 0.3, "m_fSmoothDestroyTime": 0.2 """)),
        // Twice as large and a metre aside for two fifths of a second; without its effect it fades as slowly.
        ("wisp", $$"""{ "children": [{{Wisp(Lingers)}}] }"""), ("wisps", $$"""{ "children": [{{Wisp($"{Lingers}, {Copies}")}}] }"""),
        ("nest", $$"""{ "children": [{ "components": [{{Lingers}}], "children": [{{Wisp(Copies)}}] }] }"""),
        // Nothing for a fifth of a second.
        ("gust", """
            { "components": [
              { "type": "ParticleSystem", "StartLifetime": 0.05, "EmissionRate": 50 },
              { "type": "Kelmo.NcParticleSystem", "m_fStartDelayTime": 0.2 },
              { "type": "Kelmo.NcAutoDestruct", "m_fLifeTime": 0.3, "m_fSmoothDestroyTime": 0.2 }] }
            """),
        ("sheet_pales", Sprite(Tiles, Pales)), ("sheet_reddens", Sprite(Tiles, Reddens)),
        ("frames_pale", Sprite(Frames, Pales)), ("frames_redden", Sprite(Frames, Reddens)),
        // The last thing that is seen of each is called so. It ends after a second.
        ("factory", $$"""
            { "components": [
              { "type": "MeshRenderer", "Materials": ["@effect/glyph.mat.json"] },
              { "type": "Kelmo.NcSpriteAnimation", "m_TextureType": "SpriteFactory" },
              { "type": "Kelmo.NcSpriteFactory", "m_SpriteList": [
                { "m_fFps": 10, "m_nNextSpriteIndex": 1, "m_FrameInfos": [{}, {}, {}] },
                { "m_fFps": 10, "m_FrameInfos": [{}, {}, {}], "m_EffectPrefab": "@:last", "m_nEffectFrame": 2 }] }],
              "children": [{ "name": "last", "active": false, "components": [{{Half}}] }] }
            """),
        ("spirals", """
            { "components": [{ "type": "Kelmo.NcParticleSpiral", "m_ParticlePrefab": "@:last", "m_nNumberOfSpawns": 4, "m_fSpawnRate": 0.25 }],
              "children": [{ "name": "last", "active": false, "components": [
                { "type": "ParticleSystem", "StartLifetime": 0.25, "EmissionRate": 0 }] }] }
            """),
        ("held", """
            { "components": [{ "type": "Kelmo.DelayPlay", "delayTime": 0.25 }], "children": [
              { "name": "last", "components": [{ "type": "ParticleSystem", "Duration": 0.5, "StartLifetime": 0.25 }] }] }
            """),
        ("splash", $$"""
            { "position": [0, 1, 0], "components": [
              { "type": "ParticleSystem", "StartLifetime": 0.55, "StartSpeed": 0, "Gravity": 10, "EmissionRate": 0, "InWorldSpace": true },
              { "type": "Kelmo.NcParticleSystem", "m_bBurst": true, "m_nBurstRepeatCount": 1, "m_fBurstEmissionCount": 1,
                "m_ParticleDestruct": "WORLD_Y", "m_fDestructPosY": 0, "m_AttachPrefab": "@:last",
                "m_fPrefabLifeTime": 0.52 }],
              "children": [{ "name": "last", "active": false }] }
            """),
        // Grey from half a second on, when it is half green.
        ("flash", $$"""
            { "components": [
              { "type": "MeshFilter" }, { "type": "MeshRenderer", "Materials": ["@effect/glyph.mat.json"] },
              { "type": "Kelmo.EffectMaterialScript", "delay": 0.5, "color": "#808080" },
              { "type": "Kelmo.NcCurveAnimation", "m_fDurationTime": 1, "m_fDelayTime": 0.1, "m_CurveInfoList": [
                { "m_ApplyType": "MATERIAL_COLOR", "m_AniCurve": [[0, 0, 1, 1], [1, 1, 1, 1]], "m_ToColor": [0, 1, 0, 1],
                  "m_bApplyOption": [true, true, true, true] }] }] }
            """),
        // It ends after 0.3 seconds, when two lights of its sprites and its particles' splash have 0.4 to go. One hangs on it.
        ("lantern", """
            { "children": [
              { "name": "sheet", "components": [
                { "type": "MeshRenderer", "Materials": ["@effect/glyph.mat.json"] },
                { "type": "Kelmo.NcSpriteAnimation", "m_TextureType": "SpriteFactory" },
                { "type": "Kelmo.NcAutoDestruct", "m_fLifeTime": 0.3 },
                { "type": "Kelmo.NcSpriteFactory", "m_SpriteList": [
                  { "m_fFps": 10, "m_nNextSpriteIndex": 1, "m_FrameInfos": [{}, {}], "m_EffectPrefab": "@:free", "m_nEffectFrame": 1 },
                  { "m_fFps": 10, "m_FrameInfos": [{}, {}], "m_EffectPrefab": "@:bound", "m_bEffectDetach": false }] }] },
              { "name": "rain", "position": [0, 0.05, 0], "components": [
                { "type": "ParticleSystem", "StartSpeed": 0, "Gravity": 10, "InWorldSpace": true },
                { "type": "Kelmo.NcParticleSystem", "m_bBurst": true, "m_nBurstRepeatCount": 1, "m_fBurstEmissionCount": 1,
                  "m_ParticleDestruct": "WORLD_Y", "m_fDestructPosY": 0, "m_AttachPrefab": "@:splash", "m_fPrefabLifeTime": 0.6 },
                { "type": "Kelmo.NcAutoDestruct", "m_fLifeTime": 0.3 }] },
              { "name": "free", "active": false, "components": [{ "type": "Kelmo.NcAutoDestruct", "m_fLifeTime": 0.6 }] },
              { "name": "bound", "active": false, "components": [{ "type": "Kelmo.NcAutoDestruct", "m_fLifeTime": 0.6 }] },
              { "name": "splash", "active": false }] }
            """),
        // Ten flashes a second, each over as soon as it has begun.
        ("flicker", """
            { "components": [
              { "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@:flash", "m_fRepeatTime": 0.1, "m_fPrefabLifeTime": 0.05 }],
              "children": [{ "name": "flash", "active": false, "children": [{ "name": "light", "components": [
                { "type": "Kelmo.NcCurveAnimation", "m_fAddElapsedTime": 1 }] }] }] }
            """),
        // Half gone after half a second.
        ("veil", $$"""
            { "components": [
              { "type": "MeshFilter" }, { "type": "MeshRenderer", "Materials": ["@effect/glyph.mat.json"] },
              { "type": "Kelmo.EffectMaterialScript", "color": "#40C000" }, { {{Pales}}, "m_TargetType": "MaterialColor" }] }
            """),
        // Ribbons that go round. One fades within a second, the other when its effect ends.
        ("streak", Ribbon(""" "m_bParentHideToStartDestroy": false, "m_fSmoothDestroyTime": 1 """)),
        ("wake", Ribbon(""" "m_fSmoothDestroyTime": 0.2 """)),
        // One sound lasts, the other comes three times, a second apart.
        ("noises", """
            { "components": [
              { "type": "Kelmo.NcAttachSound", "m_AudioClip": "@sound/click.wav", "m_bLoop": true, "m_bSharedAudioSource": false },
              { "type": "Kelmo.NcAttachSound", "m_AudioClip": "@sound/open.wav", "m_fRepeatTime": 1, "m_nRepeatCount": 3 }] }
            """),
        ("chest", """
            { "components": [{ "type": "Animation", "Clip": "@effect/chest_0.open.clip.json" }], "children": [{ "name": "lid" }] }
            """),
    ];

    /// <summary>
    /// Builds all texts anew each time it is enumerated. The clip is added by hand, as it has no
    /// components to rearrange; "chest" has one component and so one file, "chest_0". NamesOf cuts
    /// "effect/" and ".json", 7 and 5 characters, from each path. "sheet_pales_3" then belongs to
    /// "sheet_pales", and "chest_0.open.clip", which would pass as a "chest", is left out for its
    /// dot.
    /// </summary>
    public static IEnumerable<(string Path, string Text)> Files => samples.SelectMany(static sample =>
        Orders(sample.Text).Select((text, order) => ($"effect/{sample.Name}_{order}.json", text)))
        .Append(("effect/chest_0.open.clip.json", """
            { "WrapMode": "Loop", "Curves": [{ "Path": "lid", "Property": "LocalEulerAngles.X", "Curve": [[0, 0], [1, 80]] }] }
            """));

    /// <summary>Of a sample, one for each order of its components.</summary>
    public static string[] NamesOf(string sample) =>
        [.. Files.Select(static file => file.Path[7..^5]).Where(name => name[..name.LastIndexOf('_')] == sample && !name.Contains('.'))];

    /// <summary>
    /// The root turns and carries the ribbon one metre from its axis, so the ribbon draws a circle
    /// of radius 1. The argument completes the properties of the detaching component and decides
    /// when the fade begins. The ribbon's object is called "last" because "streak" is also among
    /// the effects that must last one second.
    /// </summary>
    static string Ribbon(string leaving) => $$"""
        { "components": [{ "type": "Kelmo.NcRotation" }], "children": [{ "name": "last", "position": [1, 0.3, 0], "components": [
          { "type": "MeshRenderer", "Materials": ["@effect/blade.mat.json"] },
          { "type": "Kelmo.NcTrailTexture", "m_fLifeTime": 0.4, "m_TipAxis": "AXIS_UP", "m_fMinVertexDistance": 0.05, "m_bAutoDestruct": true },
          { "type": "Kelmo.NcDetachParent", {{leaving}} }] }] }
        """;

    /// <summary>
    /// Both curves are constant at 1: the first adds the whole size once more, which makes the glow
    /// twice as large, and the second moves it one metre along x, the axis its options pick. The
    /// argument must hold one or more whole components, separated by commas, as it stands first in
    /// the list.
    /// </summary>
    static string Wisp(string more) => $$"""
        { "name": "glow", {{Disc}}, "components": [{{more}},
          { "type": "Kelmo.NcCurveAnimation", "m_fDurationTime": 0.4, "m_CurveInfoList": [
            { "m_ApplyType": "SCALE", "m_AniCurve": [[0, 1], [1, 1]], "m_bApplyOption": [true, true, true, false] },
            { "m_AniCurve": [[0, 1], [1, 1]], "m_bApplyOption": [true, false, false, false] }] }] }
        """;

    /// <summary>
    /// The argument is the inside of a component, its type included, and gets its braces here. With
    /// 50 particles a second that live for 0.1 s, about five are in the air at a time, and they are
    /// gone soon after the emission stops.
    /// </summary>
    static string Smoke(string fade) => $$"""
        { "children": [{ "name": "smoke", "components": [
          { "type": "ParticleSystem", "StartLifetime": 0.1, "EmissionRate": 50 }, { {{fade}} },
          { "type": "Kelmo.NcAttachSound", "m_AudioClip": "@sound/open.wav", "m_fRepeatTime": 0.2 }] }] }
        """;

    /// <summary>
    /// "kind" adds properties to the sprite animation, while "painter" is the inside of a component
    /// of its own. That makes three components, and so six files for each of the four samples built
    /// here.
    /// </summary>
    static string Sprite(string kind, string painter) => $$"""
        { "components": [
          { "type": "MeshRenderer", "Materials": ["@effect/glyph.mat.json"] },
          { "type": "Kelmo.NcSpriteAnimation", "m_fFps": 8, {{kind}} }, { {{painter}} }] }
        """;

    /// <summary>
    /// Yields one text for each order of the longest list. Shorter lists change along with it and
    /// begin again when their own orders are used up: in "lantern" four components give 24 texts,
    /// and the list of three goes through its six orders four times. Not all combinations of two
    /// lists need to appear. A text without any list of components makes Max throw.
    /// </summary>
    static IEnumerable<string> Orders(string text)
    {
        var most = Lists(JsonNode.Parse(text)!).Max(static list => list.Count);
        for (var order = 0; order < Factorial(most); order++)
        {
            // Parsed again for each order, because Permute changes the tree in place and each
            // order counts from the text as written.
            var root = JsonNode.Parse(text)!;
            // The lists are collected first, so that the lazy walk through the tree is over before
            // anything in it is moved.
            foreach (var list in Lists(root).ToArray())
                Permute(list, order % Factorial(list.Count));
            yield return root.ToJsonString();
        }
    }

    /// <summary>
    /// Gives 1 for 0 and for 1, so the remainder taken in Orders is defined for an empty list too.
    /// An int holds the result up to 12; the longest list here has 4.
    /// </summary>
    static int Factorial(int number) => number < 2 ? 1 : number * Factorial(number - 1);

    /// <summary>
    /// Yields the node's own list and then those of its children, depth first. A node without
    /// components adds nothing, and one without children ends the descent.
    /// </summary>
    static IEnumerable<JsonArray> Lists(JsonNode part)
    {
        if (part["components"] is JsonArray own)
            yield return own;
        foreach (var child in part["children"] as JsonArray ?? [])
            foreach (var list in Lists(child!))
                yield return list;
    }

    /// <summary>
    /// Reads the number as a row of choices, each out of what is left. For A, B, C and order 3: 3 %
    /// 3 = 0 takes A, 3 / 3 = 1 is carried on, 1 % 2 = 1 takes C, and B remains, which gives A, C,
    /// B. Order 0 keeps the list as it was, and each number below the factorial of the length gives
    /// a different order.
    /// </summary>
    static void Permute(JsonArray list, int order)
    {
        var left = list.ToList();
        // A JSON node can have one parent at a time, and Add throws for a node that still has one.
        // Clearing the list sets the nodes free, and the copy taken above keeps them.
        list.Clear();
        // The step runs after the removal, so the number of choices just used is the present count
        // plus one.
        for (; left.Count > 0; order /= left.Count + 1)
        {
            list.Add(left[order % left.Count]);
            left.RemoveAt(order % left.Count);
        }
    }
}
