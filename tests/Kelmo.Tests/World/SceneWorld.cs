/*
 * Packs a small game once per process and installs it afresh for each test that changes scenes by
 * script. The constructor places the packages either on the client or on the server, starts the
 * download workers and runs the Lua code that defines `go`. `Enter` calls `go`, then steps whole
 * frames until the script's last callback raises `isThere`, and returns the log that the callbacks
 * filled. Clock, settings and managers are shared static state, so each world must be disposed of
 * before the next one is made.
 */
using Kelmo.Engine;
using Kelmo.Lua;
using Kelmo.Packer;

namespace Kelmo.Tests;

/// <summary>
/// An installed game of three scenes, and scripts that change between them. The garden, and a picture that it needs, lie on the
/// server only.
/// </summary>
sealed class SceneWorld : IDisposable
{
    /// <summary>
    /// `note` drops a line equal to the one before it, so a callback that repeats with the same
    /// values in many frames leaves one entry: 'frame', 'frame', 'ready' becomes "frame ready".
    /// `taken` joins the lines with spaces and empties the log, so asking twice gives the text
    /// once. In `go` the resources are added only after 'ready', and `EndSceneChange` is called
    /// from within the progress callback as soon as the stage is 'FinishSceneLoad'.
    /// </summary>
    const string Support = """
        log, helper, nav = {}, TerrainHelper.Instance(), NavigationManager.Instance()
        function note(...)
            local line = table.concat({...}, ':')
            if log[#log] ~= line then log[#log + 1] = line end
        end
        function taken() local text = table.concat(log, ' ') log = {} return text end

        function go(scene, config, resources)
            helper:ChangeSceneSimple(scene, config or scene, Vector3.New(0, 0, 0),
                function() note('frame') end,
                function()
                    note('ready')
                    for _, name in ipairs(resources or {}) do helper:AddSceneResource(helper:FormatScenePathA(name)) end
                    helper:DownloadSceneResources(function(ok) note('done', tostring(ok)) end)
                end,
                function(stage, number)
                    note('p', stage, number)
                    if stage == 'FinishSceneLoad' then
                        isThere = true
                        helper:EndSceneChange()
                    end
                end,
                function(stage) note('t', stage) end)
        end
        """;

    /// <summary>
    /// The packing runs when the first world asks for the value, and later worlds get the same
    /// dictionary and arrays. Nobody may write to these bytes, or the change would show in later
    /// tests.
    /// </summary>
    static readonly Lazy<Dictionary<string, byte[]>> Game = new(Pack);

    /// <summary>
    /// The order matters: packages are in place before the manifest is published, and the download
    /// mode is set before the workers start.
    /// </summary>
    public SceneWorld()
    {
        Runtime.Current.Clock.CaptureFrameRate = 60;
        foreach (var (path, bytes) in Game.Value)
        {
            // The leaf picture lies under `effect`, so "garden" alone would miss it and it would
            // be shipped with the client; the second word catches it.
            if (path.Contains("garden") || path.Contains("leaf"))
                Resources.Serve(path, bytes);
            else
                Resources.Ship(path, bytes);
        }

        Resources.Restart();
        Resources.PublishManifest();
        DownloadManager.Current.Mode = DownloadMode.Download_ThreadManual;
        DownloadManager.Current.StartWorkers();
        (ClientConfig.OnDemandDownload.Value, ClientConfig.SceneDownload.Value) = (true, true);
        // `Support` fetches the navigation manager as soon as it runs. The old instance must
        // therefore be gone by then, or `nav` would keep hold of it, and the bindings must be
        // registered before the script can name their types.
        NavigationManager.ReleaseInstance();
        LuaBindingRegistrar.RegisterAll(Scripts);
        Scripts.DoString(Support);
    }

    public ResourceWorld Resources { get; } = new();

    public LuaVmState Scripts { get; } = new();

    /// <summary>Without templates, which go when memory is looked through.</summary>
    public static SceneObject[] Objects =>
        [.. Runtime.Current.Objects.All<SceneObject>().Where(static found => found.Scene != default)];

    /// <summary>Nothing of the scenes is left for the next test.</summary>
    public void Dispose()
    {
        // Ends a change that a test may have left open before the fixed scene is asked for. This
        // needs the script state and the resources, so both are disposed of only after the wait
        // below.
        Run("helper:EndSceneChange() helper:LoadFixedScene()");
        // The scene's name alone is not enough: batch loaders may still be at work when "empty" is
        // active, and they would reach into the next test.
        RunUntil(() => Scenes.ActiveName == "empty" && BatchManager.Current.LoaderCount == 0);
        (ClientConfig.OnDemandDownload.Value, ClientConfig.SceneDownload.Value) = (false, false);
        NavigationManager.StopPathWorker();
        NavigationManager.ReleaseInstance();
        Scripts.Dispose();
        Resources.Dispose();
    }

    /// <summary>
    /// One frame: the engine first, then the managers, then the late managers, which thus see what
    /// the other two did in the same frame.
    /// </summary>
    public static void Step()
    {
        Runtime.Current.Step();
        Client.UpdateManagers();
        Client.UpdateLateManagers();
    }

    /// <summary>
    /// Each poll runs a full frame before it asks, so a condition that already holds is still
    /// preceded by one step.
    /// </summary>
    public void RunUntil(Func<bool> isSo) => Resources.RunUntil(() =>
    {
        Step();
        return isSo();
    });

    public void Run(string script) => Scripts.DoString(script);

    /// <summary>
    /// The text goes behind `return`, so it must be an expression and not a statement. It may have
    /// effects: `taken()` empties the log.
    /// </summary>
    public T Get<T>(string expression) => Scripts.DoString<T>("return " + expression)!;

    /// <summary>Changes to a scene, up to the end of the switch, and answers what the script heard.</summary>
    public string Enter(string arguments)
    {
        // The arguments are pasted into the Lua call as they are, so names need their own quotes:
        // "'hall', 'hall/night'" becomes go('hall', 'hall/night'). Without the reset of `isThere`,
        // the value left by the previous change would end the wait after one frame.
        Run($"isThere = false log = {{}} go({arguments})");
        RunUntil(() => Get<bool>("isThere"));
        return Get<string>("taken()");
    }

    /// <summary>
    /// Writes the sources, packs them and reads the packages back into memory, since the folder
    /// lasts only until the method returns.
    /// </summary>
    static Dictionary<string, byte[]> Pack()
    {
        using var folder = new TemporaryFolder();
        var game = folder["game"];
        // The maps differ in their marked cells: hall has column 4 of rows 1 and 2, hall/night
        // columns 0 to 3 of row 0, garden only column 0 of row 0, pond none. The loaded map can be
        // told by them.
        Write("scene/hall.json", Scene("hall", """{ "name": "pillar", "position": [4, 0, -4] }"""));
        Write("scene/hall.map.txt", Map("..........", "....#.....", "....#....."));
        Write("scene/hall/night.map.txt", Map("####......"));
        // The leaf has two materials, one with its picture in the garden's own folder and one with
        // its picture under `effect`, so the scene depends on something outside its folder.
        Write("scene/garden.json", Scene("garden", """
            { "name": "leaf", "components": [{ "type": "MeshRenderer", "Materials": ["@scene/garden/leaf.mat.json", "@scene/garden/moss.mat.json"] }] }
            """));
        Write("scene/garden.map.txt", Map("#........."));
        Write("scene/garden/leaf.mat.json", """{ "shader": "Scene/Prop", "values": { "_Texture": "@effect/leaf.tex.png" } }""");
        Write("scene/garden/moss.mat.json", """{ "shader": "Scene/Prop", "values": { "_Texture": "@scene/garden/moss.png" } }""");
        ResourceWorld.Put(Path.Combine(game, "scene/garden/moss.png"), Noise());
        ResourceWorld.Put(Path.Combine(game, "effect/leaf.tex.png"), Noise());
        // The splash is reached in two ways: directly from the ripple creator, and through the
        // fountain, which attaches it in turn. The longest chain is crate, fountain, splash, drop
        // material, drop picture.
        Write("scene/pond.json", Scene("pond", """
            { "name": "crate", "components": [
                { "type": "Kelmo.RippleCreator", "SplashEffect": "@effect/splash.json" },
                { "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@effect/fountain.json" }] }
            """));
        Write("scene/pond.map.txt", Map(".........."));
        Write("effect/fountain.json", """
            { "name": "fountain", "components": [{ "type": "Kelmo.NcAttachPrefab", "m_AttachPrefab": "@effect/splash.json" }] }
            """);
        Write("effect/splash.json", """
            { "name": "splash", "tag": "Wet", "components": [
                { "type": "ParticleSystem" }, { "type": "ParticleRenderer", "Materials": ["@effect/drop.mat.json"] }] }
            """);
        Write("effect/drop.mat.json", """{ "shader": "Effect/Add", "values": { "_Texture": "@effect/drop.tex.png" } }""");
        ResourceWorld.Put(Path.Combine(game, "effect/drop.tex.png"), Noise());
        var source = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), game);
        new GamePacker(source, folder["out"], new PackOptions()).Pack();
        var root = folder["out/package"];
        // `ToDictionary` reads the files at once; a lazy sequence would look for them after the
        // folder is gone. Keys are the paths below the package root.
        return Directory.EnumerateFiles(root, "*.ab", SearchOption.AllDirectories)
            .ToDictionary(path => path[root.Length..], File.ReadAllBytes);

        void Write(string path, string text) => ResourceWorld.Put(Path.Combine(game, path), ResourceWorld.Bytes(text));
    }

    /// <summary>A floor of 10 x 10 whose top lies at 0.5, and one thing on it.</summary>
    static string Scene(string name, string thing) => $$"""
        { "name": "{{name}}", "children": [
            { "name": "floor", "layer": "LayerGround", "position": [5, 0, -5],
              "components": [{ "type": "BoxCollider", "Size": [10, 1, 10] }] },
            {{thing}} ] }
        """;

    /// <summary>Ten rows; those that are not given are free.</summary>
    static string Map(params string[] rows) =>
        string.Join('\n', rows.Concat(Enumerable.Repeat(new string('.', 10), 10 - rows.Length)));

    /// <summary>A picture that stays large when it is packed.</summary>
    static byte[] Noise()
    {
        // Random pixels hardly compress, and 128 x 128 of them at four bytes are 65,536 bytes. The
        // fixed seed makes each call give the same picture. Index 130 is column 2 of row 1.
        var picture = new Picture(128, 128, TextureFormat.Rgba32);
        var random = new Random(1);
        for (var i = 0; i < 128 * 128; i++)
            picture[i % 128, i / 128] = new Colour(random.NextSingle(), random.NextSingle(), random.NextSingle());
        return Engine.PictureFile.EncodePng(picture);
    }
}
