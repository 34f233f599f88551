using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>1,000 running curves, 500 running sheets, and an effect with ten attachments that plays again and again.</summary>
internal static class MovingEffectBenchmark
{
    const int Effects = 500, Rate = 60, Frames = 600, Plays = 2000;

    /// <summary>Four curves each.</summary>
    const string Curves = """
        { "name": "curves", "components": [{ "type": "Kelmo.NcCurveAnimation", "m_fDurationTime": 0, "m_CurveInfoList": [
          { "m_AniCurve": [[0, 0], [1, 1], [9, 2]], "m_bApplyOption": [true, true, false, false] },
          { "m_ApplyType": "ROTATION", "m_AniCurve": [[0, 0], [1, 1], [9, 360]], "m_bApplyOption": [false, true, false, false] },
          { "m_ApplyType": "SCALE", "m_AniCurve": [[0, 0], [1, 1], [9, 2]], "m_bApplyOption": [true, true, true, false] },
          { "m_AniCurve": [[0, 0], [1, 1], [9, 2]], "m_bApplyOption": [false, false, true, false] } ] }] }
        """;

    const string Sheet = """
        { "name": "sheet", "components": [{ "type": "MeshFilter" }, { "type": "MeshRenderer" },
          { "type": "Kelmo.NcSpriteAnimation", "m_fFps": 30 }] }
        """;

    public static void Run()
    {
        var attachment = """{ "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@:spark" }""";
        var attachments = $$"""
            { "name": "attachments", "components": [{{string.Join(',', Enumerable.Repeat(attachment, 10))}}],
              "children": [{ "name": "spark", "active": false, "components": [{ "type": "ParticleSystem" }] }] }
            """;
        using var game = new EffectGame(("curves", Curves), ("sheet", Sheet), ("attachments", attachments));
        GraphicsQuality.Current.CurrentProfile().maxEffectCount = Effects;
        MeasureFrames("curves", 250, "1,000 curves");
        MeasureFrames("sheet", 500, "500 sheets");
        MeasurePlays();
    }

    static void MeasureFrames(string name, int count, string label)
    {
        var empty = MeasureFrame();
        var effects = Enumerable.Range(0, count).Select(_ => Play(name)).ToList();
        for (var i = 0; i < 10; i++)
            EffectGame.Frame();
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
            var took = ThreadClock.Time(() => Play("attachments").Release());
            before = GC.GetAllocatedBytesForCurrentThread() - before;
            EffectGame.Frame();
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
        for (var i = 0; i < Rate; i++)
            EffectGame.Frame();
    })) / Rate;

    static SceneEffect Play(string name)
    {
        var parameters = SceneEffect.sSharedParams!;
        parameters.Reset();
        (parameters.mEffectName, parameters.mPlayMode) = (name, SceneEffectPlayMode.PlayLoop);
        var effect = SceneEffectPool.CurrentInstance.Get()!;
        effect.Play(parameters);
        effect.Update();
        return effect;
    }
}
