/*
 * Sets up an engine on NullOpenGl, fills it with numbers driven by curves and names that follow
 * moving heads, and prints what they cost. Run builds in order: device, client and UI root first,
 * then the digit atlas that the numbers refer to, then numbers, heads and names. Measure moves the
 * heads, times a whole engine step, and then calls the number and follower updates by hand to time
 * each group alone. Times are the lowest of the frames, while garbage is an average over the
 * second half.
 */
using System.Numerics;
using Kelmo.Engine;
using UILib;

namespace Kelmo.Benchmarks;

/// <summary>
/// 200 numbers that rise, turn, grow and fade, and 200 names over moving heads: what they take of a frame by
/// themselves, and what the whole frame takes, without a graphics card.
/// </summary>
public static class HudBenchmark
{
    const int Count = 200, Frames = 3000;
    const float Minutes = 600;

    public static void Run()
    {
        EngineLog.PrintsLines = true;
        using var device = new GraphicsDevice(NullOpenGl.FunctionAddress);
        _ = new Client();
        (Runtime.Current.Rendering.ScreenSize, GameClock.CaptureFrameRate) = ((1280, 720), 60);
        UIRoot.Current.Init();
        var eye = new SceneObject("Eye") { Tag = "MainCamera" }.AddComponent<Camera>();
        eye.Transform.Position = new Vector3(0, 0, -30);
        AddDigits();
        for (var i = 0; i < Count; i++)
            AddNumber(i);
        // ToArray creates the heads here, once; a lazy sequence would make new ones whenever it
        // was walked.
        var heads = Enumerable.Range(0, Count).Select(static i => new SceneObject($"head {i}").Transform).ToArray();
        var names = heads.Select(AddName).ToArray();
        Measure(heads, names);
    }

    static void Measure(Transform[] heads, UIFollowTarget[] names)
    {
        var (numbers, followers, frame) = (double.MaxValue, double.MaxValue, double.MaxValue);
        long garbage = 0;
        for (var i = 0; i < Frames; i++)
        {
            // Heads stand in a grid of 20 by 10 and sway by up to 1 in x. Head 47 is at x = 47 %
            // 20 - 10 = -3 plus the sine, and y = 47 / 20 - 5 = -3.
            for (var head = 0; head < heads.Length; head++)
                heads[head].Position = new Vector3(head % 20 - 10 + MathF.Sin(i * 0.1f), head / 20 - 5, 0);
            frame = Math.Min(frame, ThreadClock.Time(Runtime.Current.Step));
            var before = GC.GetAllocatedBytesForCurrentThread();
            // The step has already run with the first move, so this second one gives the followers
            // a changed position to work on.
            foreach (var head in heads)
                head.Position += new Vector3(0.1f, 0, 0);
            var start = ThreadClock.Milliseconds;
            HUDText.UpdateAll();
            var middle = ThreadClock.Milliseconds;
            foreach (var name in names)
                name.Step();
            followers = Math.Min(followers, ThreadClock.Milliseconds - middle);
            numbers = Math.Min(numbers, middle - start);
            if (i >= Frames / 2)
                garbage += GC.GetAllocatedBytesForCurrentThread() - before;
        }

        Console.WriteLine(
            $"{Count} numbers {numbers:F3} ms, {Count} followers {followers:F3} ms, "
            + $"{garbage / (Frames / 2)} bytes a frame; whole frame {frame:F2} ms");
    }

    static void AddDigits()
    {
        // Ten sprites of 20 pixels fill x from 0 to 200 of the 256, and each has its digit as
        // name.
        var texture = new Texture2D(256, 32, TextureFormat.Rgba32, false);
        UIHost.AddAtlas("digits", new UIAtlasHolder
        {
            uiAtlas = texture,
            nameArray = [.. Enumerable.Range(0, 10).Select(static digit => $"{digit}")],
            spriteArray = [.. Enumerable.Range(0, 10).Select(digit =>
                Sprite.Create(texture, new Rect(digit * 20, 0, 20, 32), Vector2.Zero))],
        });
    }

    static void AddNumber(int i)
    {
        var place = new SceneObject("place").Transform;
        place.Position = new Vector3(i % 20 - 10, i / 20 - 5, 0);
        var mover = new SceneObject("mover");
        mover.Transform.SetParent(place, false);
        var text = UIMeshText.Create(mover);
        text.AtlasName = "digits";
        text.TextLen = "1111";
        text.Text = $"{1000 + i}";
        // Rises from 0 to 1 at a third of the span, 200, then sinks to 0.5 at 600.
        var curve = new AnimationCurve(new(0, 0), new(Minutes / 3, 1), new(Minutes, 0.5f));
        HUDText.Attach(text.SceneObject, Minutes, curve, curve, null, curve, null, null, curve, curve, null);
    }

    static UIFollowTarget AddName(Transform head)
    {
        var name = new SceneObject(head.Name, typeof(UiRect)).AddComponent<UILib.Image>();
        name.Transform.SetParent(UIRoot.Current.GetLayerObject(1)!.Transform, false);
        UIFollowTarget.FollowCulled(name.Transform, head, true);
        return name.FindComponent<UIFollowTarget>()!;
    }
}
