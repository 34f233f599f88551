/*
 * Builds the same scene anew for each entry of Looks, adds what the entry stands for and times
 * frames with it. Run calls Begin, then the entry's Add, lets frames run for a second and measures
 * 2,000 more. After that it counts how often cameras other than the main one draw in 144 frames.
 * The first entry adds nothing, so the cost of another is its difference from that one.
 */
using System.Diagnostics;
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>
/// What a frame costs the main thread with grass, waves and mirrors, and how often those are drawn. Graphics calls do nothing.
/// </summary>
internal static class WaterBenchmark
{
    const int Frames = 2000, FrameRate = 144;

    const string Polished = """
        [shader Polished]
        _Mirror = texture none
        _MirrorPlace = matrix
        [pass 0 main]
        [vertex]
        void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
        [fragment]
        void main() { oColour = texture(_Mirror, vec2(0.5)); }
        """;

    static readonly (string Name, Action Add)[] Looks =
    [
        ("200 bodies", static () => { }),
        ("10,000 resting quads, target 0.1 ms more", static () =>
        {
            // Lays the quads out 100 to a row: number 250 stands at x = 50, z = 2.
            for (var i = 0; i < 10_000; i++)
                CellQuadScatter.Current.Spawn(new Vector3(i % 100, 0, i / 100));
        }),
        ("waves, target 0.2 ms more", static () =>
        {
            var waves = new SceneObject("Waves");
            // The object is off while the component is added, so that UpdateFPS is set before the
            // waves come to life. Its value equals the frame rate.
            waves.SetActive(false);
            waves.AddComponent<WaterRipples>().UpdateFPS = FrameRate;
            waves.SetActive(true);
        }),
        ("the main role mirrored", static () => ClientUtil.SetPlaneReflection(true, 512, "Surface 0")),
        ("all mirrored in 10 surfaces", static () =>
        {
            // Begin has made the ten surfaces with one common material. A single reflection on the
            // first serves the tiles on all ten.
            var mirror = SceneObject.Find("Surface 0")!.AddComponent<PlanarReflection>();
            mirror.sharedMaterial = mirror.FindComponent<MeshRenderer>()!.SharedMaterial;
            for (var i = 0; i < 10; i++)
                SceneObject.Find($"Surface {i}")!.AddComponent<WaterTile>().reflection = mirror;
        }),
    ];

    public static void Run()
    {
        using var device = new GraphicsDevice(NullOpenGl.FunctionAddress);
        foreach (var (name, add) in Looks)
        {
            // Has to come before add, which looks up surfaces by the names given here.
            Begin();
            add();

            // The compiler improves what runs often, after a while.
            for (var warmUp = Stopwatch.StartNew(); warmUp.ElapsedMilliseconds < 1000;)
                Frame();
            AnimationBenchmark.Measure(name, Frames, Frame);
            var drawn = 0;
            // Counts the drawings by cameras other than the main one, which are the extra ones
            // that mirrors cause. It is set after the timed frames of this look.
            Camera.BeforeRender = eye => drawn += eye == Camera.Main ? 0 : 1;
            for (var i = 0; i < FrameRate; i++)
                Frame();
            if (drawn > 0)
                Console.WriteLine($"  drawn {drawn} times in {FrameRate} frames, one second");
        }

        Runtime.Reset();
    }

    static void Frame()
    {
        Runtime.Current.Step();
        // The quads are updated by a call of their own, so that their cost counts as part of the
        // frame.
        CellQuadScatter.Current.Update();
    }

    static void Begin()
    {
        Runtime.Reset();
        _ = new Client();
        // Game time moves by 1/144 second a frame however fast the frames run, which is why 144
        // frames are called one second above.
        GameClock.CaptureFrameRate = FrameRate;
        var eye = new SceneObject("Camera", typeof(Camera)) { Tag = "MainCamera" }.Transform;
        eye.Position = new Vector3(50, 20, -20);
        eye.LookAt(new Vector3(50, 0, 50));
        var polished = new Material(Shader.Read(Polished, nameof(WaterBenchmark)));
        for (var i = 0; i < 200; i++)
        {
            var body = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
            // Twenty to a row, 5 apart: body 25 stands at x = 25, z = 5.
            body.Transform.Position = new Vector3(i % 20 * 5, 1, i / 20 * 5);
            // The first ten become flat plates of 5 by 5, which touch one another in the front
            // row; the others stay cubes.
            if (i >= 10)
                continue;
            (body.Name, body.Transform.LocalScale) = ($"Surface {i}", new Vector3(5, 0.01f, 5));
            body.FindComponent<MeshRenderer>()!.SharedMaterial = polished;
        }
    }
}
