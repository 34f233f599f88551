/*
 * Puts a motionless village on screen with Lua-made model views over it, so that tests can compare
 * frames pixel by pixel. The constructor sets the window to 1280 by 720, builds the scene, spawns
 * the models and switches off what moves. After that, scripts, input and frames all go through one
 * EntityWorld. Look takes a picture of a frame, and Changed reduces two pictures to the rectangle
 * in which they differ. Dispose restores the window size found at the start.
 */
using System.Numerics;
using Kelmo.Demos;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>The village while nobody moves, panels over it, and scripts that show entities there.</summary>
sealed class ModelViewWorld : IDisposable
{
    /// <summary>
    /// Without "local", views, image and show are globals, which later calls of Run can use. The y
    /// of image may be left out and then counts as 0, as show does.
    /// </summary>
    const string Helpers = """
        views = ModelViewManager.Instance()

        function image(x, y)
            local object = Engine.SceneObject.New('picture')
            UI.UISceneObjectUtil.SetParent(object, UI.UIRoot.Instance:GetLayerObject(4))
            object.Transform.LocalPosition = Vector3.New(x, y or 0, 0)
            object.Layer = GameDefines.New().LayerUI4
            return object:AddComponent(UILib.RawImage.BoundType())
        end

        function show(entity, x, width, height, distance)
            local view = views:Create(entity, width, height, 30, false)
            view:BindRawImage(image(x), true)
            view:SetModelOffset(Vector3.New(0, 0.8, distance))
            return view
        end
        """;

    readonly EntityWorld world;
    /// <summary>
    /// Read by the initialiser, so before the constructor calls SetSize; read any later, it would
    /// hold 1280 by 720.
    /// </summary>
    readonly (int Width, int Height) window = (Screen.Width, Screen.Height);

    /// <param name="models">The entities, which scripts find in their order in <c>ready</c>.</param>
    public ModelViewWorld(EntityGame game, params string[] models)
    {
        world = new EntityWorld(game);
        SetSize(1280, 720);
        Sight.Close();
        new Village().Build();
        EngineObject.DestroyNow(Camera.Main!.SceneObject.FindComponent<AfternoonLight>());
        UIRoot.Current.Init();
        world.Run(Helpers);
        for (var i = 0; i < models.Length; i++)
        {
            // Lua counts from 1, so models[0] becomes ready[1]. Waiting for each entity before
            // spawning the next keeps both orders the same.
            world.Run($"spawn('{models[i]}', 2, {i + 1})");
            world.RunUntil($"#ready == {i + 1}");
            world.Run($"ready[{i + 1}]:SetAnimationSpeed(0) ready[{i + 1}]:SetPositionXYZ(0, -50, 0)");
        }

        // This sets Enabled both ways: false for the three named types, true for every other
        // script component, even one that was off before.
        foreach (var moving in Runtime.Current.Objects.All<ScriptComponent>())
            moving.Enabled = moving is not (Stroll or Villager or SunShadow);
        SceneObject.Find("Above")!.SetActive(false);
        Frames(2);
    }

    public void Dispose()
    {
        SetSize(window.Width, window.Height);
        world.Dispose();
    }

    /// <summary>More files for the client.</summary>
    public void Install(PackedGame game) => game.Install(world.Files);

    public void Run(string script) => world.Run(script);

    public T Get<T>(string expression) => world.Get<T>(expression);

    public void Frames(int count) => world.Frames(count);

    public void RunUntil(string condition) => world.RunUntil(condition);

    public long MeasureMemory() => world.MeasureMemory();

    public void MoveTo(float x, float y)
    {
        // The event is only queued here; the frame that follows lets the game see it before the
        // method returns.
        Runtime.Current.Input.Add(InputEvent.OfPointer(new Vector2(x, y)));
        Frames(1);
    }

    public void Press(bool isDown)
    {
        Runtime.Current.Input.Add(InputEvent.OfButton(0, isDown));
        Frames(1);
    }

    public static void SetSize(int width, int height)
    {
        Screen.SetResolution(width, height, false);
        Runtime.Current.Rendering.ScreenSize = (width, height);
    }

    /// <summary>The next frame.</summary>
    /// <param name="file">Is saved beside the tests.</param>
    public Picture Look(string? file = null)
    {
        var picture = Sight.Of(() => world.Frames(1));
        if (file != null)
            File.WriteAllBytes(Path.Combine(AppContext.BaseDirectory, file), Engine.PictureFile.EncodePng(picture));
        return picture;
    }

    /// <summary>The smallest rectangle around everything in which two pictures differ; empty when there is nothing.</summary>
    public static Rect Changed(Picture before, Picture after)
    {
        // The bounds start inside out, so the first differing pixel sets all four. Right and top
        // are exclusive: a single pixel at (5, 7) gives position (5, 7) and size 1 by 1.
        var (left, bottom, right, top) = (before.Width, before.Height, 0, 0);
        for (var y = 0; y < before.Height; y++)
        {
            for (var x = 0; x < before.Width; x++)
            {
                if (Difference(before, after, x, y) < 8)
                    continue;
                (left, right) = (Math.Min(left, x), Math.Max(right, x + 1));
                (bottom, top) = (Math.Min(bottom, y), Math.Max(top, y + 1));
            }
        }

        // Any pixel that counts makes right at least 1, so 0 means that none did.
        return right == 0 ? default : new Rect(left, bottom, right - left, top - bottom);
    }

    /// <summary>The greatest of three colours, up to 255.</summary>
    public static int Difference(Picture before, Picture after, int x, int y)
    {
        Colour32 first = before[x, y], second = after[x, y];
        // Colours (10, 20, 30) and (12, 5, 30) give 15. Alpha is not compared.
        return Math.Max(Math.Abs(first.R - second.R), Math.Max(Math.Abs(first.G - second.G), Math.Abs(first.B - second.B)));
    }

    /// <summary>Everything that closed views could leave behind.</summary>
    public (int Objects, int Cameras, int Textures, int Materials) Count()
    {
        MeasureMemory();
        var all = Runtime.Current.Objects;
        return (all.All<SceneObject>().Count, all.All<Camera>().Count, all.All<Texture>().Count, all.All<Material>().Count);
    }
}
