namespace Kelmo.Tests;

/// <summary>Effects that show one thing each, beside those of the sample game.</summary>
static class EffectSamples
{
    /// <summary>The only one that is not installed.</summary>
    public const string Far = "effect/far";

    /// <summary>
    /// One component object without a comma or brackets around it, so that it can stand alone in a
    /// components array. Particles are made for 0.2 seconds and each lives 0.3, so the last can be
    /// there until 0.2 + 0.3 = 0.5 seconds, by which time the system is over because it does not
    /// loop. At 50 a second that makes about 50 * 0.2 = 10 particles. The effects brief, far and
    /// turned share it, so a longer duration or lifetime here moves the end of all three.
    /// </summary>
    const string Spark = """
        { "type": "ParticleSystem", "Duration": 0.2, "Loop": false, "StartLifetime": 0.3, "EmissionRate": 50 }
        """;

    /// <summary>A light that hangs in the air.</summary>
    static string Lamp(string name, string colour) => $$"""
        { "name": "{{name}}", "components": [
          { "type": "ParticleSystem", "StartLifetime": 0.5, "StartSpeed": 0, "StartSize": 0.35, "StartColour": "{{colour}}" },
          { "type": "ParticleRenderer", "Materials": ["@effect/spark.mat.json"] } ] }
        """;

    /// <summary>
    /// The initialiser runs once and every reader gets the same array. Texts opened with two dollar
    /// signs take values in double braces, which leaves the single braces of the JSON as they are.
    /// In the damaged effects the name of a node tells what is odd about it: zero tiles, a negative
    /// rate, a missing template, or 1e999, which is larger than a double can hold. The texts ring_a
    /// and ring_b attach each other, so following their references comes back to the start. A node
    /// that serves as a template, such as dot, glint or splash, is inactive, so it is not itself
    /// part of the picture.
    /// </summary>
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

        // Two seconds long; every curve and count shows what time it is.
        ("effect/moving.json", """
            { "name": "moving", "children": [
              { "name": "mover", "position": [0, 0, 1], "mesh": "@prop/disc.glb", "material": "@effect/ring.mat.json", "components": [
                { "type": "Kelmo.NcCurveAnimation", "m_fDurationTime": 2, "m_CurveInfoList": [
                  { "m_AniCurve": [[0, 0, 1, 1], [1, 1, 1, 1]], "m_fValueScale": 4, "m_bApplyOption": [true, false, false, false] },
                  { "m_ApplyType": "ROTATION", "m_AniCurve": [[0, 0, 180, 180], [1, 180, 180, 180]], "m_bApplyOption": [false, true, false, false] },
                  { "m_ApplyType": "SCALE", "m_AniCurve": [[0, 0, 2, 2], [1, 2, 2, 2]], "m_bApplyOption": [true, false, false, false] },
                  { "m_ApplyType": "MATERIAL_COLOR", "m_AniCurve": [[0, 0, 1, 1], [1, 1, 1, 1]], "m_ToColor": [0, 0, 0, 0] } ] } ] },
              { "name": "maker", "components": [
                { "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@:dot", "m_fDelayTime": 0.2, "m_fRepeatTime": 0.24,
                  "m_nRepeatCount": 5 } ] },
              { "name": "dot", "active": false } ] }
            """),
        ("effect/damaged.json", """
            { "name": "damaged", "children": [
              { "name": "self", "components": [{ "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@:" }] },
              { "name": "late self", "components": [
                { "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@:late self", "m_fDelayTime": 0.1 }] },
              { "name": "no template", "components": [{ "type": "Kelmo.NcAttachPrefab", "m_fDelayTime": -3 }] },
              { "name": "no pause", "components": [
                { "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@:dot", "m_fRepeatTime": 0.0001 }] },
              { "name": "no end", "components": [
                { "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@:dot", "m_fRepeatTime": 0.02 }] },
              { "name": "many", "components": [{ "type": "Kelmo.NcDuplicator", "m_nDuplicateCount": 0, "m_fDuplicateTime": 0.02 }] },
              { "name": "no keys", "components": [
                { "type": "Kelmo.NcCurveAnimation", "m_fDurationTime": -1, "m_CurveInfoList": [{ "m_AniCurve": [] }, {}] },
                { "type": "Kelmo.NcAutoDestruct", "m_fLifeTime": 1e999 },
                { "type": "Kelmo.NcChangeAlpha", "m_fDelayTime": -1, "m_fChangeTime": 1e999 }] },
              { "name": "dot", "active": false }] }
            """),
        ("effect/damaged_sheets.json", $$"""
            { "name": "damaged_sheets", "children": [
              {{Sheet("no tiles", "m_nTilingX", "0")}}, {{Sheet("no frames", "m_TextureType", "1")}}, {{Sheet("no rate", "m_fFps", "0")}},
              {{Sheet("back", "m_fFps", "-5")}}, {{Sheet("too fast", "m_fFps", "1e999")}},
              {{Sheet("far start", "m_nStartFrame", "99")}}, {{Sheet("no factory", "m_TextureType", "2")}},
              { "name": "no renderer", "components": [{ "type": "Kelmo.EffectMaterialScript" }] },
              { "name": "odd flow", "components": [{ "type": "MeshRenderer" },
                { "type": "Kelmo.EffectMaterialScript", "tileCol": 0, "seqValue": -1, "once": true, "delay": -2, "flowStopTime": 0,
                  "flowTex": "@effect/flow.tex.png" }] }] }
            """),
        ("effect/ring_a.json", """
            { "name": "ring_a", "components": [{ "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@effect/ring_b.json" }] }
            """),
        ("effect/ring_b.json", """
            { "name": "ring_b", "components": [{ "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@effect/ring_a.json" }] }
            """),
        ("effect/late.json", """
            { "name": "late", "components": [
              { "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@effect/turned.json", "m_fDelayTime": 0.5 }] }
            """),

        // Half a second of nothing, then ten tiles a second.
        ("effect/tiles.json", """
            { "name": "tiles", "components": [
              { "type": "MeshFilter" }, { "type": "MeshRenderer", "Materials": ["@effect/glyph.mat.json"] },
              { "type": "Kelmo.NcSpriteAnimation", "m_fDelayTime": 0.5, "m_nTilingX": 4, "m_nTilingY": 2, "m_bLoop": false,
                "m_bAutoDestruct": true }] }
            """),
        ("effect/sprites.json", $$"""
            { "name": "sprites", "components": [
              { "type": "MeshFilter" }, { "type": "MeshRenderer", "Materials": ["@effect/glyph.mat.json"] },
              { "type": "Kelmo.NcSpriteAnimation", "m_TextureType": "SpriteFactory" },
              { "type": "Kelmo.NcSpriteFactory", "m_SpriteList": [
                { "m_SpriteName": "appear", "m_fFps": 10, "m_nNextSpriteIndex": 1, "m_FrameInfos": [{{Frame(0)}}, {{Frame(1)}}] },
                { "m_SpriteName": "stay", "m_fFps": 10, "m_bLoop": true, "m_FrameInfos": [{{Frame(2)}}, {{Frame(3)}}, {{Frame(4)}}],
                  "m_EffectPrefab": "@:glint", "m_nEffectFrame": 1, "m_AudioClip": "@sound/click.wav", "m_nSoundFrame": 1 }] }],
              "children": [{ "name": "glint", "active": false }] }
            """),
        ("effect/sequence.json", $$"""
            { "name": "sequence", "components": [
              { "type": "MeshFilter" }, { "type": "MeshRenderer", "Materials": ["@effect/glyph.mat.json"] },
              { "type": "Kelmo.NcSpriteAnimation", "m_TextureType": "SpriteFactory" },
              { "type": "Kelmo.NcSpriteFactory", "m_bSequenceMode": true, "m_SpriteList": [
                { "m_fFps": 10, "m_FrameInfos": [{{Frame(0)}}, {{Frame(1)}}] },
                { "m_fFps": 10, "m_bLoop": true, "m_FrameInfos": [{{Frame(2)}}] },
                { "m_fFps": 10, "m_bLoop": true, "m_FrameInfos": [{{Frame(3)}}, {{Frame(4)}}] }] }] }
            """),
        ("effect/lives.json", """
            { "name": "lives", "children": [
              { "name": "fades", "mesh": "@prop/disc.glb", "material": "@effect/ring.mat.json", "components": [
                { "type": "Kelmo.NcAutoDestruct", "m_fLifeTime": 1, "m_fSmoothDestroyTime": 1 }] },
              { "name": "pales", "mesh": "@prop/disc.glb", "material": "@effect/ring.mat.json", "components": [
                { "type": "Kelmo.NcChangeAlpha", "m_fDelayTime": 0.5 }] },
              { "name": "falls", "position": [0, 2, 0], "components": [
                { "type": "Rigidbody" }, { "type": "Kelmo.NcAddForce", "m_AddForce": [1.2, 0, 0], "m_RandomRange": [0, 0, 0],
                  "m_ForceMode": "Impulse" },
                { "type": "Kelmo.NcAutoDeactive", "m_fLifeTime": 0, "m_CollisionType": "WORLD_Y" }] },
              { "name": "pair", "components": [{ "type": "Kelmo.NcDuplicator", "m_AddStartPos": [1, 0, 0], "m_fDuplicateLifeTime": 1 }] },
              { "name": "note", "components": [{ "type": "Kelmo.NcDontActive" }] }] }
            """),

        ("effect/coin.json", """
            { "name": "coin", "components": [
              { "type": "Rigidbody", "Interpolation": "Interpolate" },
              { "type": "Kelmo.NcAddForce", "m_ForceMode": "Impulse", "m_AddForce": [0, 6, 0], "m_RandomRange": [2, 2, 2] }] }
            """),
        ("effect/rocket.json", """
            { "name": "rocket", "components": [{ "type": "Rigidbody" }, { "type": "Kelmo.NcAddForce", "m_RandomRange": [0, 0, 0] }] }
            """),

        // Nothing for a fifth of a second, then five particles each half second, three times.
        ("effect/bursts.json", """
            { "name": "bursts", "components": [
              { "type": "ParticleSystem", "StartLifetime": 5, "EmissionRate": 100 },
              { "type": "Kelmo.NcParticleSystem", "m_fStartDelayTime": 0.2, "m_bBurst": true, "m_fBurstRepeatTime": 0.5,
                "m_nBurstRepeatCount": 3, "m_fBurstEmissionCount": 5, "m_fStartSizeRate": 2, "m_fStartLifeTimeRate": 2 }] }
            """),

        // Twenty particles in each second, all of them in its first half.
        ("effect/waves.json", """
            { "name": "waves", "components": [
              { "type": "ParticleSystem", "StartLifetime": 9, "EmissionRate": 40 },
              { "type": "Kelmo.NcParticleSystem", "m_fEmitTime": 0.5, "m_fSleepTime": 0.5 }] }
            """),
        ("effect/shower.json", """
            { "name": "shower", "components": [
              { "type": "ParticleSystem", "StartLifetime": 9, "StartSpeed": 0, "Gravity": 10, "EmissionRate": 0, "InWorldSpace": true },
              { "type": "Kelmo.NcParticleSystem", "m_bBurst": true, "m_nBurstRepeatCount": 1, "m_fBurstEmissionCount": 3,
                "m_ParticleDestruct": "WORLD_Y", "m_fDestructPosY": 0, "m_AttachPrefab": "@:splash", "m_fPrefabScale": 2,
                "m_fPrefabLifeTime": 0.5 }],
              "children": [{ "name": "splash", "active": false }] }
            """),

        // A metre wide, and seen for a second.
        ("effect/ribbon.json", """
            { "name": "ribbon", "components": [
              { "type": "MeshRenderer", "Materials": ["@effect/blade.mat.json"] },
              { "type": "Kelmo.NcTrailTexture", "m_fLifeTime": 1, "m_TipAxis": "AXIS_UP", "m_fMaxVertexDistance": 0.5 }] }
            """),
        // Over after a second.
        ("effect/scroll.json", """
            { "name": "scroll", "children": [
              { "name": "runs", "components": [{ "type": "MeshRenderer" }, { "type": "Kelmo.NcRotation" },
                { "type": "Kelmo.NcUvAnimation", "m_fTilingX": 2, "m_fOffsetX": 0.25, "m_bRepeat": false }] },
              { "name": "tiles", "scale": [2, 1, 1], "components": [{ "type": "MeshRenderer" },
                { "type": "Kelmo.NcTilingTexture", "m_fTilingX": 3, "m_fTilingY": 3, "m_bFixedTileSize": true }] }] }
            """),
        ("effect/still.json", $$"""
            { "name": "still", "components": [
              { "type": "MeshRenderer", "Materials": ["@effect/glyph.mat.json"] },
              { "type": "Kelmo.NcSpriteTexture", "m_nSpriteFactoryIndex": 1, "m_nFrameIndex": 2 },
              { "type": "Kelmo.NcSpriteFactory", "m_SpriteList": [
                { "m_FrameInfos": [{{Frame(0)}}, {{Frame(1)}}] }, { "m_FrameInfos": [{{Frame(2)}}, {{Frame(3)}}, {{Frame(4)}}] }] }] }
            """),
        // Parts that leave it and end, turn or multiply out there.
        ("effect/leaving.json", """
            { "name": "leaving", "children": [
              { "name": "ends", "components": [{ "type": "Kelmo.NcDetachParent" }, { "type": "Kelmo.NcAutoDestruct", "m_fLifeTime": 0.1 }] },
              { "name": "turns", "position": [1, 0, 0], "components": [{ "type": "Kelmo.NcDetachParent", "m_fSmoothDestroyTime": 0.4 },
                { "type": "Kelmo.NcRotation", "m_vRotationValue": [0, 100, 0] }] },
              { "name": "doubles", "components": [{ "type": "Kelmo.NcDetachParent", "m_fSmoothDestroyTime": 0.4 },
                { "type": "Kelmo.NcDuplicator", "m_fDuplicateTime": 0.04 }] },
              { "name": "makes", "components": [{ "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@:dot", "m_bWorldSpace": true,
                "m_bDetachParent": true }] },
              { "name": "dot", "active": false }] }
            """),
        ("effect/hum.json", """
            { "name": "hum", "components": [{ "type": "Kelmo.NcAttachSound", "m_AudioClip": "@sound/click.wav", "m_bLoop": true }] }
            """),
        ("effect/slow.json", """
            { "name": "slow", "components": [
              { "type": "Kelmo.DelayPlay", "delayTime": 0.5 }, { "type": "ParticleSystem", "StartLifetime": 1, "Duration": 1, "Loop": false }],
              "children": [{ "name": "below", "components": [{ "type": "ParticleSystem", "StartLifetime": 1, "Duration": 1, "Loop": false }] }] }
            """),
        ("effect/damaged_parts.json", """
            { "name": "damaged_parts", "children": [
              { "name": "no particles", "components": [{ "type": "Kelmo.NcParticleSystem", "m_bBurst": true }] },
              { "name": "no rates", "components": [{ "type": "ParticleSystem" },
                { "type": "Kelmo.NcParticleSystem", "m_fStartLifeTimeRate": -1, "m_fStartSizeRate": 1e999, "m_fStartSpeedRate": 0 }] },
              { "name": "no pause", "components": [{ "type": "ParticleSystem" },
                { "type": "Kelmo.NcParticleSystem", "m_bBurst": true, "m_fBurstRepeatTime": 0, "m_fBurstEmissionCount": -5 }] },
              { "name": "attaches itself", "components": [{ "type": "ParticleSystem" },
                { "type": "Kelmo.NcParticleSystem", "m_ParticleDestruct": "WORLD_Y", "m_fDestructPosY": 99,
                  "m_AttachPrefab": "@:attaches itself" }] },
              { "name": "no template", "components": [{ "type": "Kelmo.NcParticleEmit" }, { "type": "Kelmo.NcParticleSpiral" }] },
              { "name": "empty template", "components": [
                { "type": "Kelmo.NcParticleEmit", "m_ParticlePrefab": "@:empty" },
                { "type": "Kelmo.NcParticleSpiral", "m_ParticlePrefab": "@:empty", "m_fSpawnRate": -1 }] },
              { "name": "no arms", "components": [
                { "type": "Kelmo.NcParticleSpiral", "m_ParticlePrefab": "@:spark", "m_nNumberOfArms": 0, "m_fSpawnRate": 0 }] },
              { "name": "no ribbon", "components": [{ "type": "Kelmo.NcTrailTexture" }] },
              { "name": "no width", "components": [{ "type": "MeshRenderer", "Materials": ["@effect/blade.mat.json"] },
                { "type": "Kelmo.NcTrailTexture", "m_fLifeTime": -1, "m_fTipSize": 1e999, "m_bInterpolation": true,
                  "m_nSubdivisions": 999999999 }] },
              { "name": "no turn", "components": [{ "type": "Kelmo.NcRotation", "m_vRotationValue": [1e999, 0, 0] },
                { "type": "Kelmo.NcUvAnimation", "m_fScrollSpeedX": 0, "m_bRepeat": false }, { "type": "Kelmo.NcTilingTexture" }] },
              { "name": "no sound", "components": [{ "type": "Kelmo.NcAttachSound" }, { "type": "Kelmo.DelayPlay", "delayTime": -1 }] },
              { "name": "no frame", "components": [{ "type": "Kelmo.NcSpriteTexture" }] },
              { "name": "empty", "active": false },
              { "name": "spark", "active": false, "components": [{ "type": "ParticleSystem" }] }] }
            """),
        Layer("front", "#FFFFFF"), Layer("middle", "#00FF00"), Layer("back", "#0000FF"), Layer("ui", "#FF0000"),
    ];

    /// <summary>
    /// Builds a whole entry, path and text, where Sheet and Frame give only fragments. The name is
    /// used three times: in the path, in the name of the root and as the value of the layer field,
    /// so it has to be a word which that field accepts. For example, front gives
    /// effect/layer_front.json with the root layer_front and the layer front. Mesh, material and
    /// position are the same for each call, which leaves the layer and the colour as the only
    /// differences in how the results are set up.
    /// </summary>
    static (string, string) Layer(string name, string colour) => ($"effect/layer_{name}.json", $$"""
        { "name": "layer_{{name}}", "position": [0, 0.1, 0], "mesh": "@prop/disc.glb", "material": "@effect/ring.mat.json",
          "components": [{ "type": "Kelmo.EffectMaterialScript", "layer": "{{name}}", "color": "{{colour}}" }] }
        """);

    /// <summary>
    /// Gives one child node with a sprite animation in which a single field is set to an unusual
    /// value. The value goes into the JSON without quotes, so it has to be a complete JSON literal:
    /// 0 and -5 work as they are, while a word would need its own quotes. Looping is off and
    /// destruction at the end is on, so the field under test also decides how the end is reached.
    /// The result has no comma after it; the list in damaged_sheets puts them between the calls.
    /// Passing m_bLoop or m_bAutoDestruct as the field would write that key twice.
    /// </summary>
    static string Sheet(string name, string field, string value) => $$"""
        { "name": "{{name}}", "components": [{ "type": "MeshRenderer", "Materials": ["@effect/glyph.mat.json"] },
          { "type": "Kelmo.NcSpriteAnimation", "m_bLoop": false, "m_bAutoDestruct": true, "{{field}}": {{value}} }] }
        """;

    /// <summary>
    /// Writes the number as the digit after the decimal point, so Frame(3) begins at 0.3 and its
    /// neighbour Frame(4) at 0.4, one width of 0.1 further. That start is how a test recognises the
    /// frame, as it can be read back from the mesh as a texture coordinate. Only 0 to 9 give
    /// distinct frames: 10 would become 0.10, which is the same place as Frame(1).
    /// </summary>
    static string Frame(int number) => $$"""{ "m_TextureUvOffset": [0.{{number}}, 0, 0.1, 1] }""";
}
