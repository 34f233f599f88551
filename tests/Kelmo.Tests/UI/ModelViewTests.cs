using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class ModelViewTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    const string Views = """
        views = ModelViewManager.Instance()
        function image(x, width)
            local object = Engine.SceneObject.New('picture')
            local picture = object:AddComponent(UILib.RawImage.BoundType())
            UI.UISceneObjectUtil.SetParent(object, UI.UIRoot.Instance:GetLayerObject(4))
            object.Transform.LocalPosition = Vector3.New(x, 0, 0)
            return picture
        end

        function show(entity, x, width, height, distance)
            local view = views:Create(entity, width, height, 30, false)
            view:BindRawImage(image(x), true)
            view:SetModelOffset(Vector3.New(0, 1, distance))
            return view
        end
        """;

    [Fact]
    public void Panels_show_entities() => engine.Run(() =>
    {
        using var world = Open();
        world.Run("hero = show(ready[1], -200, 300, 500, 4) mount = show(ready[2], 250, 400, 400, 7)");
        foreach (var (width, height) in new[] { (1280, 720), (1920, 1080), (1024, 768) })
        {
            Runtime.Current.Rendering.ScreenSize = (width, height);
            world.Frames(3);
            Save($"view_{width}");
        }
    });

    static void Save(string name)
    {
        var picture = Runtime.Current.Rendering.ReadScreen();
        File.WriteAllBytes(Path.Combine(AppContext.BaseDirectory, name + ".png"), Engine.PictureFile.EncodePng(picture));
    }

    EntityWorld Open()
    {
        var world = new EntityWorld(game);
        _ = new EntityPictures(16, 16, new(0, 2, -8), new(0, 1, 0));
        EngineObject.DestroyNow(SceneObject.Find("Camera"));
        var eye = new SceneObject("Eye") { Tag = "MainCamera" }.AddComponent<Camera>();
        eye.Transform.Position = new Vector3(0, 3, -6);
        Runtime.Current.Rendering.ScreenSize = (1280, 720);
        UIRoot.Instance.Init();
        world.Run(Views);
        world.Run("spawn('hero', 2, 1) spawn('stag', 2, 2)");
        world.RunUntil("#ready == 2");
        return world;
    }
}
