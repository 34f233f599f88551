/*
 * Builds a small game with one large panel, packs it, and times how a Lua script opens, shows and
 * closes it. Run first installs the package, then sets up the UI root and the Lua bindings, and
 * only then loads the script, which relies on both. Measure repeats the cycle and keeps the lowest
 * time of each phase. The device is built on NullOpenGl, so the figures are about our own work.
 */
using System.Text;
using Kelmo.Engine;
using Kelmo.Lua;
using Kelmo.Packer;

namespace Kelmo.Benchmarks;

/// <summary>
/// A panel of 200 buttons with pictures and texts: opened by a script from memory, shown for the first time, closed.
/// </summary>
public static class PanelBenchmark
{
    const int Controls = 200, Rounds = 50;

    /// <summary>
    /// The panel stays in a Lua global so that close() can reach what open() made. Its viewPath has
    /// to match the file that Install writes, ui/view/test/big.json.
    /// </summary>
    const string Script = """
        function open()
            panel = { isLayered = true, isResident = false, isCached = false, viewPath = 'test/big', viewTable = {} }
            function panel.OnLoaded()
                local root = UI.UIRoot.Instance
                root:SetLayerInfo(panel.panel, 4)
                UI.UISceneObjectUtil.SetParent(panel.viewObject, root:GetLayerObject(4))
                root:BindPanelView(panel.panel)
                panel.viewObject:SetActive(true)
                panel.panel:Show()
            end
            UI.UIRoot.Instance:OpenPanel(panel)
        end
        function close() UI.UIRoot.Instance:ClosePanel(panel.panel) end
        """;

    public static void Run()
    {
        EngineLog.PrintsLines = true;
        var folder = Directory.CreateTempSubdirectory("kelmo-panels-").FullName;
        using var device = new GraphicsDevice(NullOpenGl.FunctionAddress);
        using var scripts = new LuaVmState();
        try
        {
            Install(folder);
            UIRoot.Current.Init();
            LuaDelegateFactory.Init();
            LuaBindingRegistrar.RegisterAll(scripts);
            scripts.DoString(Script);
            using var open = scripts.GetFunction("open")!;
            using var close = scripts.GetFunction("close")!;
            // One cycle goes unmeasured, so that first-time loading and compiling stay out of the
            // figures.
            open.Call();
            for (var i = 0; i < 10; i++)
                Frame();
            close.Call();
            Measure(open, close);
        }
        finally
        {
            // Stands in the finally block, so a failed run cleans up too. The index goes first, as
            // it was set up on paths inside the folder deleted next.
            ResourceIndexManager.Current.Shutdown();
            Directory.Delete(folder, recursive: true);
        }
    }

    static void Measure(LuaFunctionRef open, LuaFunctionRef close)
    {
        var (opening, showing, still, closing) = (double.MaxValue, double.MaxValue, double.MaxValue, double.MaxValue);
        for (var i = 0; i < Rounds; i++)
        {
            opening = Math.Min(opening, ThreadClock.Time(open.Call));
            showing = Math.Min(showing, ThreadClock.Time(Frame));
            // Not timed: it keeps what may be left over from the first showing out of the figure
            // for later frames.
            Frame();
            still = Math.Min(still, ThreadClock.Time(Frame));
            // The frame after the call is timed too, so work that closing puts off until then is
            // counted.
            closing = Math.Min(closing, ThreadClock.Time(() =>
            {
                close.Call();
                Frame();
            }));
        }

        Console.WriteLine(
            $"{Controls} controls: opened in {opening:F1} ms, first frame {showing:F1} ms, later ones {still:F2} ms, "
            + $"closed in {closing:F1} ms");
    }

    static void Frame()
    {
        Runtime.Current.Step();
        BatchManager.Current.Update();
    }

    static void Install(string folder)
    {
        var game = Path.Combine(folder, "game");
        var names = Enumerable.Range(0, Controls).Select(static i => $"button{i}").ToArray();
        // Twenty buttons a row, 62 apart across and 66 down, around the middle: x runs from -590
        // to 588, y from -300 to 294. Button 21 is in column 1 of row 1, at (-528, -234).
        var children = names.Select(static (name, i) => $$"""
            { "name": "{{name}}",
              "rect": { "position": [{{i % 20 * 62 - 590}}, {{i / 20 * 66 - 300}}], "size": [58, 58] },
              "sprite": "shapes/box", "button": true,
              "children": [{ "name": "text", "label": "{{i}}" }] }
            """);
        Write(Path.Combine(game, "ui/view/test/big.json"), Encoding.UTF8.GetBytes($$"""
            { "name": "big", "bind": [{{string.Join(',', names.Select(static name => $"\"{name}:UILib.Button\""))}}],
              "children": [{{string.Join(',', children)}}] }
            """));
        var picture = new Picture(16, 16, TextureFormat.Rgba32);
        Write(Path.Combine(game, "ui/atlas/shapes/box.png"), Engine.PictureFile.EncodePng(picture));
        var output = Path.Combine(folder, "out");
        var sources = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), game);
        new GamePacker(sources, output, new PackOptions()).Pack();
        // Both roots are set before Init and lie in the temporary folder, so the run leaves a real
        // client's data alone.
        ClientPaths.StreamingAssetsRoot = Path.Combine(output, "package");
        ClientPaths.PersistentRoot = Path.Combine(folder, "client");
        ResourceIndexManager.Current.Init();
    }

    static void Write(string path, byte[] bytes)
    {
        // WriteAllBytes doesn't create missing folders.
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, bytes);
    }
}
