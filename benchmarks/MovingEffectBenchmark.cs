/*
 * Plays effects described in JSON and prints their cost, either per frame while they run or per
 * play when started again and again. Run hands the descriptions to an EffectGame, raises the
 * effect limit and adds a camera before anything is played. MeasureFrames compares frames with and
 * without a group of effects and releases the group at the end, so that the next empty measurement
 * starts without it. MeasurePlays times the start and release of one effect instead. Both start
 * effects through Play, which fills one shared parameter object.
 */
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>
/// 1,000 running curves, 500 running sheets, 500 billboards with 50 ribbons, and an effect with ten attachments that plays again
/// and again.
/// </summary>
internal static class MovingEffectBenchmark
{
    const int Effects = 500, Rate = 60, Frames = 600, Plays = 2000;

    /// <summary>Until the code has been compiled for good.</summary>
    const int EarlyFrames = 3000;

    /// <summary>Four curves each.</summary>
    const string Curves = """
        { "name": "curves", "components": [{ "type": "Kelmo.NcCurveAnimation", "m_fDurationTime": 0, "m_CurveInfoList": [
          { "m_AniCurve": [[0, 0], [1, 1], [9, 2]], "m_bApplyOption": [true, true, false, false] },
          { "m_ApplyType": "ROTATION", "m_AniCurve": [[0, 0], [1, 1], [9, 360]], "m_bApplyOption": [false, true, false, false] },
          { "m_ApplyType": "SCALE", "m_AniCurve": [[0, 0], [1, 1], [9, 2]], "m_bApplyOption": [true, true, true, false] },
          { "m_AniCurve": [[0, 0], [1, 1], [9, 2]], "m_bApplyOption": [false, false, true, false] } ] }] }
        """;

    /// <summary>
    /// At 30 pictures and 60 frames a second the picture changes in every other frame.
    /// </summary>
    const string Sheet = """
        { "name": "sheet", "components": [{ "type": "MeshFilter" }, { "type": "MeshRenderer" },
          { "type": "Kelmo.NcSpriteAnimation", "m_fFps": 30 }] }
        """;

    const string Billboard = """
        { "name": "billboard", "components": [{ "type": "MeshRenderer" }, { "type": "Kelmo.NcBillboard" }] }
        """;

    /// <summary>It turns by six degrees a frame: each of 40 frames leaves a point.</summary>
    const string Ribbon = """
        { "name": "ribbon", "components": [{ "type": "Kelmo.NcRotation" }], "children": [
          { "name": "edge", "position": [3, 0, 0], "components": [
            { "type": "MeshRenderer", "Materials": ["@material/plain.json"] },
            { "type": "Kelmo.NcTrailTexture", "m_fLifeTime": 0.66 } ] } ] }
        """;

    public static void Run()
    {
        var attachment = """{ "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@:spark" }""";
        // With two dollar signs, double braces insert a value and single ones stay as JSON. The
        // ten attachments all name the same child, which starts inactive.
        var attachments = $$"""
            { "name": "attachments", "components": [{{string.Join(',', Enumerable.Repeat(attachment, 10))}}],
              "children": [{ "name": "spark", "active": false, "components": [{ "type": "ParticleSystem" }] }] }
            """;
        using var game = new EffectGame(("curves", Curves), ("sheet", Sheet), ("billboard", Billboard), ("ribbon", Ribbon),
            ("attachments", attachments));
        // The largest group is 500 billboards and 50 ribbons, 550 effects at once, which is just
        // what this allows.
        GraphicsQuality.Current.CurrentProfile().maxEffectCount = Effects + 50;
        new SceneObject("Camera", typeof(Camera)).Tag = "MainCamera";
        MeasureFrames("1,000 curves", ("curves", 250));
        MeasureFrames("500 sheets", ("sheet", 500));
        MeasureFrames("500 billboards and 50 ribbons", ("billboard", 500), ("ribbon", 50));
        MeasurePlays();
    }

    static void MeasureFrames(string label, params (string Name, int Count)[] played)
    {
        // Taken before the effects exist; it is subtracted below to leave their share alone.
        var empty = MeasureFrame();
        // ToList starts the effects here; a lazy sequence would not have played any before the
        // frames are measured. 250 effects of four curves make the 1,000.
        var effects = played.SelectMany(static one => Enumerable.Range(0, one.Count).Select(_ => Play(one.Name))).ToList();
        for (var i = 0; i < EarlyFrames; i++)
            EffectGame.Frame();
        // Counts all 600 frames that MeasureFrame runs, not just its fastest second, hence the
        // division by Frames. Unlike the time, it has no empty share taken off.
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        var time = MeasureFrame() - empty;
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Console.WriteLine($"{label}: {time:F3} ms a frame, {bytes / Frames} bytes");
        effects.ForEach(static effect => effect.Release());
    }

    static void MeasurePlays()
    {
        var (bytes, time) = (0L, 0.0);
        for (var i = 0; i < Plays; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            // Covers taking the effect from the pool, its start, its first update and its release.
            // The frame that follows is left out of both time and bytes.
            var took = ThreadClock.Time(() => Play("attachments").Release());
            before = GC.GetAllocatedBytesForCurrentThread() - before;
            EffectGame.Frame();
            // The first 1,000 plays only warm up, so the sums are divided by the other 1,000. A
            // sum of 50 ms is 0.05 ms a play, printed as 50.0 us.
            if (i < Plays / 2)
                continue;
            bytes += before;
            time += took;
        }

        Console.WriteLine($"ten attachments played again: {time / (Plays / 2) * 1000:F1} us, {bytes / (Plays / 2)} bytes");
    }

    /// <summary>Of the fastest of ten seconds, since sheets do not change in every frame.</summary>
    static double MeasureFrame() => Enumerable.Range(0, Frames / Rate).Min(static _ => ThreadClock.Time(static () =>
    {
        // Sixty frames make one timed run. If the fastest of the ten takes 120 ms, the result is 2
        // ms a frame.
        for (var i = 0; i < Rate; i++)
            EffectGame.Frame();
    })) / Rate;

    static SceneEffect Play(string name)
    {
        var parameters = SceneEffect.sSharedParams!;
        // The parameters are shared by all plays, so they are cleared before the name and mode are
        // set; otherwise values of an earlier play would remain.
        parameters.Reset();
        (parameters.mEffectName, parameters.mPlayMode) = (name, SceneEffectPlayMode.PlayLoop);
        var effect = SceneEffectPool.Current.Get()!;
        effect.Play(parameters);
        effect.Update();
        return effect;
    }
}
