/*
 * Measures the time and garbage of an engine step while a virtual list of many rows stands still
 * or scrolls at different speeds. Run prepares the script bindings, lets Build make the canvas,
 * the row template and the list, and passes that one list to four Reports. The script state has to
 * outlive the reports, because the list holds a function from it.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Benchmarks;

/// <summary>10,000 rows of a picture and two texts scroll through a window of twelve; scripts fill nothing.</summary>
public static class ListBenchmark
{
    const int Rows = 10_000, Frames = 2000;

    public static void Run()
    {
        EngineLog.PrintsLines = true;
        using var device = new GraphicsDevice(NullOpenGl.FunctionAddress);
        using var scripts = new LuaVmState();
        LuaDelegateFactory.Init();
        LuaBindingRegistrar.RegisterAll(scripts);
        var list = Build(scripts);
        Report(list, "nothing moves", 0, moves: false);
        Report(list, "rows move, none enters", 0, moves: true);
        Report(list, "a row enters each frame", 50, moves: true);
        Report(list, "twelve rows enter each frame", 600, moves: true);
    }

    static void Report(UIVirtualList list, string what, float speed, bool moves)
    {
        // Made once, since turning the method into a delegate inside the loop would allocate there
        // and be counted as garbage.
        Action step = Runtime.Current.Step;
        var best = double.MaxValue;
        long allocated = 0;
        for (var i = 0; i < Frames; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            // With speed 50, one row height, the offsets run 10, 61, 110, so a new row enters each
            // frame; 600 is twelve rows. With speed 0 they switch between 10 and 11, which crosses
            // no row edge. The largest, 699 * 600 + 11 = 419,411, stays within the 500,000 of all
            // rows.
            if (moves)
                list.content!.AnchoredPosition = new Vector2(0, 10 + i % 700 * speed + i % 2);
            best = Math.Min(best, ThreadClock.Time(step));
            if (i >= Frames / 2)
                allocated += GC.GetAllocatedBytesForCurrentThread() - before;
        }

        Console.WriteLine($"{what,-30} best {best:F3} ms, {allocated / (Frames / 2)} bytes a frame");
    }

    static UIVirtualList Build(LuaVmState scripts)
    {
        var canvas = new SceneObject("Canvas").AddComponent<Canvas>();
        canvas.RenderMode = CanvasRenderMode.OverScreen;
        var scroll = Part(canvas, 400, 600).SceneObject.AddComponent<UILib.ScrollRect>();
        scroll.SceneObject.AddComponent<UILib.RectMask2D>();
        scroll.Content = Part(scroll, 400, 600);
        var row = Part(canvas, 400, 50);
        row.SceneObject.AddComponent<UILib.ColorGraphic>();
        foreach (var text in (string[])["name", "count"])
            Part(row, 200, 50).SceneObject.AddComponent<UILib.Text>().Text = text;
        // The row serves only as the template for the list's items, so it is switched off itself.
        row.SceneObject.SetActive(false);
        var list = scroll.SceneObject.AddComponent<UIVirtualList>();
        (list.scrollRect, list.content, list.goItemPrefab) = (scroll, scroll.Content, row.SceneObject);
        (list.arrangement, list.displayLine, list.cellHeight) = (UIVirtualListArrangement.Vertical, 12, 50);
        list.onInitializeItem = scripts.DoString<LuaFunctionRef>("return function() end");
        list.Init(Rows);
        return list;
    }

    /// <summary>
    /// Anchors and pivot share the point (0, 1), so SizeDelta is the size itself and not a
    /// difference to the parent's.
    /// </summary>
    static UiRect Part(Component parent, float width, float height)
    {
        var rect = (UiRect)new SceneObject("part", typeof(UiRect)).Transform;
        rect.SetParent(parent.Transform, false);
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (new Vector2(0, 1), new Vector2(0, 1), new Vector2(0, 1));
        rect.SizeDelta = new Vector2(width, height);
        return rect;
    }
}
