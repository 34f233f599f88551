/*
 * Checks that camera effects draw a trail while something moves, lose it afterwards and behave
 * when no picture is wanted. The first three tests hand LeavesTrail a viewpoint and a way to start
 * their effect; it moves a hero and compares pictures with one taken before. The others step a
 * bare camera with Sight closed.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class CameraTrailTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    static readonly Vector3 side = new(0, 1.5f, -5), above = new(0, 7, 0);

    /// <summary>
    /// The listeners read this field whenever they are asked, so setting it between frames starts
    /// or stops the blur.
    /// </summary>
    bool isMoving;

    [Fact]
    public void A_model_leaves_its_trail_on_the_picture() =>
        LeavesTrail(side, eye => eye.AddComponent<MotionBlur>().AddMovingListener(() => isMoving));

    [Fact]
    public void A_picture_smears_as_a_whole() => LeavesTrail(side, eye =>
    {
        var blur = eye.AddComponent<MotionBlur>();
        blur.mode = MotionBlurMode.FullScreen;
        blur.AddMovingListener(() => isMoving);
    });

    [Fact]
    public void A_model_leaves_its_trail_below_the_camera() => LeavesTrail(above, static eye =>
    {
        var ghost = eye.AddComponent<MotionGhost>();
        ghost.Setup(new SceneEntity(), new Colour(0.6f, 0.8f, 1, 0.7f), 0.08f, 0.95f, 0.5f);
        ghost.Begin();
    });

    [Fact]
    public void A_trail_that_begins_while_nobody_looks_shows_nothing_of_old_pictures() => engine.Run(() =>
    {
        _ = new Client();
        var camera = Scenery.Camera();
        var blur = camera.SceneObject.AddComponent<MotionBlur>();
        blur.mode = MotionBlurMode.FullScreen;
        blur.AddMovingListener(() => isMoving);
        (camera.BackgroundColour, isMoving) = (Colour.White, true);
        // A white picture with the blur at work gives it something old that could show up later.
        Runtime.Current.Step();
        isMoving = false;
        Runtime.Current.Step();

        (camera.BackgroundColour, isMoving) = (Colour.Black, true);
        Sight.Close();
        Runtime.Current.Step();
        Sight.Of(Runtime.Current.Step);
        // The background is black by now, so any white left from the earlier steps would brighten
        // this pixel.
        Assert.Equal(new Colour32(0, 0, 0), Scenery.PixelOf(null, 16, 16));
    });

    [Fact]
    public void While_nobody_looks_a_trail_takes_no_more_memory() => engine.Run(() =>
    {
        _ = new Client();
        Quality.AntiAliasing = 4;
        Scenery.Camera().SceneObject.AddComponent<MotionBlur>().AddMovingListener(static () => true);
        Sight.Close();
        Runtime.Current.Step();
        // Counted after one step, so that textures made at the start of the blur aren't taken for
        // growth.
        var before = GraphicsDevice.Current!.TextureCount;
        for (var frame = 0; frame < 10; frame++)
            Runtime.Current.Step();
        Assert.InRange(GraphicsDevice.Current.TextureCount, 0, before);
    });

    /// <summary>While it moves, and not long after.</summary>
    void LeavesTrail(Vector3 place, Action<SceneObject> begin) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(400, 200, place, new(0, 0.8f, 0));
        var eye = SceneObject.Find("Camera")!;
        if (place == above)
            eye.Transform.EulerAngles = new Vector3(90, 0, 0);
        world.Run("hero = spawn('hero', 0)");
        world.RunUntil("#ready == 1");
        // With the animation stopped, the pose is the same in all pictures and only place and
        // trail can differ.
        world.Run("hero:SetAnimationSpeed(0) hero:SetPositionXYZ(1.5, 0, 0)");
        world.Frames(1);
        var plain = pictures.Take();
        begin(eye);
        isMoving = true;
        // He goes from -0.9 to 1.5 in steps of 0.12 and ends where the plain picture was taken, so
        // what differs then is the trail, not the hero.
        for (var left = 20; left >= 0; left--)
        {
            world.Run($"hero:SetPositionXYZ(1.5 - {left} * 0.12, 0, 0)");
            world.Frames(1);
        }

        Assert.True(CountChanges() > 200);
        isMoving = false;
        world.Frames(120);
        Assert.Equal(0, CountChanges());

        // Takes a new picture at each call; a pixel counts when its three channels together differ
        // by more than 20.
        int CountChanges() => plain.Zip(pictures.Take()).Count(static pair => Distance(pair.First, pair.Second) > 20);
    });

    static int Distance(Colour32 a, Colour32 b) => Math.Abs(a.R - b.R) + Math.Abs(a.G - b.G) + Math.Abs(a.B - b.B);
}
