/*
 * Measures what picture effects on the main camera cost, in two parts. The first goes through
 * Looks with a device that draws nothing and times DrawFrame for each. The second opens an
 * offscreen window with a real device and compares one pass with the glow by processor time. Both
 * parts go through Begin, which starts a new scene with one tagged camera and lets it settle
 * before anything is measured.
 */
using System.Diagnostics;
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>
/// What changes the main camera's picture. Our own share is measured with a device whose calls do nothing; what the pixels
/// cost, in processor time of all threads, with one that draws by software.
/// </summary>
internal static class PictureBenchmark
{
    const int Frames = 2000, DrawnFrames = 60;

    /// <summary>
    /// Each entry adds its effects to a scene of its own, so the costs don't pile up from one to
    /// the next. "camera alone" is the base to compare the others with.
    /// </summary>
    static readonly (string Name, Action<SceneObject> Add)[] Looks =
    [
        ("camera alone", static _ => { }),
        ("30 passes, target below 0.05 ms", static eye =>
        {
            for (var i = 0; i < 30; i++)
                eye.AddComponent<ScreenFadeOut>();
        }),
        ("blur of 16 rounds", static eye => eye.AddComponent<RapidBlurEffect>().BlurIterations = 16),
        ("the trail of a model", static eye => eye.AddComponent<MotionBlur>().AddMovingListener(static () => true)),
        ("four rings, target below 0.2 ms", static _ =>
        {
            var (control, middle) = (CameraEffectControl.Current, new Vector2(0.5f));
            control.SetScreenDistortion(true, middle, 0, float.MaxValue, 1, 0.02f, null);
            control.SetScreenDistortion2Default(true, middle, 0, float.MaxValue, 1, 0, null);
            control.SetScreenDistortion3Default(true, middle, 0, float.MaxValue, 1, 0, 1, 1, null);
            control.SetScreenDistortion4(true, middle, 0, 0, float.MaxValue, 1, 0, 1, 1, 1, null);
        }),
        ("ripple, wave and shimmer, target below 0.15 ms", static _ =>
        {
            GameDefines.Current.LayerDistortionMask = 30;
            CameraEffectControl.Current.StartScreenWaterWave(60, -30, 1, 0.3f, 0.6f, null);
            CameraEffectControl.Current.SetScreenWave(true, 1, default, 0.01f, 1, 1, 1);
            CameraEffectControl.Current.SetMaskScreenDistortion(true, 1, 1, 0, 1e6f, false, null, 4, 1);
        }),
        ("three blurs, target below 0.15 ms", static eye =>
        {
            CameraEffectControl.Current.SetMotionBlurOn(eye, 4, 0.2f, 1, 1e6f);
            ScreenEffectManager.StartTimedBlur(true, 4, 0.2f, 1, 1e6f, 0, null);
            ScreenEffectManager.SetDepthOfField(true, new SceneEntity(), 1, 0, 1, 3, 2);
            // Counts on the call above having put the pass on this camera; without it the line
            // would fail on null. The focus is the camera's own transform.
            eye.FindComponent<DepthOfFieldPass>()!.focus = () => eye.Transform;
        }),
        ("200 bodies", static eye => AddBodies(eye)),
        ("200 bodies and a shadow map, target 0.1 ms more", static eye =>
        {
            AddBodies(eye);
            var hero = new SceneEntity();
            hero.InitFromTemplate(1, null);
            ScreenEffectManager.EnableShadow(hero, new Vector3(0, 5, 1), Colour.White);
        }),
        ("all of the main camera's, target below 0.1 ms", static eye =>
        {
            foreach (var type in (Type[])[typeof(FogPass), typeof(BloomPass), typeof(ColourPass), typeof(ColourTablePass)])
                eye.AddComponent(type);
            eye.FindComponent<ColourTablePass>()!.table = new Texture2D(256, 16);
            eye.AddComponent<PostRenderEffect>();
        }),
    ];

    public static void Run()
    {
        // A block of its own, so that this device is disposed before the one for the window is
        // made.
        using (new GraphicsDevice(NullOpenGl.FunctionAddress))
        {
            foreach (var (name, add) in Looks)
            {
                Begin(add);

                // The compiler improves what runs often, after a while.
                for (var warmUp = Stopwatch.StartNew(); warmUp.ElapsedMilliseconds < 1000;)
                    Runtime.Current.Rendering.DrawFrame();
                AnimationBenchmark.Measure(name, Frames, Runtime.Current.Rendering.DrawFrame);
            }
        }

        // Window and device live until Run returns, so the last Reset still happens while they
        // exist.
        using var window = new Window("Pictures", 1280, 720, isOffscreen: true);
        using var device = new GraphicsDevice(Window.FunctionAddress);
        // The cost of a frame without passes, taken off both results below. If a frame takes 4 ms
        // bare and 12 ms with a pass, the pass counts as 8.
        var nothing = Draw(static eye => eye.AddComponent<PostRenderEffect>());
        var one = Draw(static eye => eye.AddWithStack<ColourPass>()) - nothing;
        var glow = Draw(static eye => eye.AddWithStack<BloomPass>()) - nothing;
        Console.WriteLine($"one pass draws {one:F1} ms, the glow {glow:F1}: {glow / one:F1} times as long, target below 10");
        Runtime.Reset();
    }

    /// <summary>
    /// The bodies stand in a line along the camera's view, 10 to 29.9 away from the world's origin,
    /// where Begin leaves the camera. Only the first is on the main role's layer.
    /// </summary>
    static void AddBodies(SceneObject eye)
    {
        ScreenEffectManager.SetNoOpSwitch(true);
        for (var i = 0; i < 200; i++)
        {
            var body = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
            body.Layer = i == 0 ? GameDefines.Current.LayerMainRole : GameDefines.Current.LayerOtherRole;
            body.Transform.Position = eye.Transform.Forward * (10 + i * 0.1f);
        }
    }

    static void AddWithStack<T>(this SceneObject eye)
        where T : PicturePass
    {
        eye.AddComponent<PostRenderEffect>();
        eye.AddComponent<T>();
    }

    /// <summary>
    /// Resets first, so nothing of an earlier look is left. The client is made only for what its
    /// constructor does, and the camera has its tag before the effects are added, as some of them
    /// are set through shared managers and not on the object.
    /// </summary>
    static void Begin(Action<SceneObject> add)
    {
        Runtime.Reset();
        _ = new Client();
        add(new SceneObject("Camera", typeof(Camera)) { Tag = "MainCamera" });

        // Some begin a little later.
        for (var i = 0; i < 5; i++)
        {
            Runtime.Current.Step();
            CameraEffectControl.Current.Update();
        }
    }

    /// <summary>Milliseconds a frame.</summary>
    static double Draw(Action<SceneObject> add)
    {
        Begin(add);
        // The first frame is drawn before the clock is read, so what it sets up once isn't spread
        // over the measured ones.
        Frame();
        using var process = Process.GetCurrentProcess();
        var before = process.TotalProcessorTime;
        for (var i = 0; i < DrawnFrames; i++)
            Frame();
        // Process keeps the values it has read; without the refresh the time could come back
        // unchanged.
        process.Refresh();
        return (process.TotalProcessorTime - before).TotalMilliseconds / DrawnFrames;

        static void Frame()
        {
            Runtime.Current.Rendering.DrawFrame();

            // Waits until everything is drawn.
            new Texture2D(1, 1).ReadPixels(new Rect(0, 0, 1, 1), 0, 0);
        }
    }
}
