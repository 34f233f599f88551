/*
 * Builds small scenes by hand and steps the engine through them, one for walking with a following
 * camera and one for the overdraw view. Both run through EngineThread and create a Client before
 * anything else. The first compares places with geometry worked out here, the second compares
 * whole pictures.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>What scenes without a game bring along.</summary>
[Collection("Engine")]
public sealed class TestSceneTests(EngineThread engine)
{
    [Fact]
    public void A_camera_follows_who_walks_over_the_ground() => engine.Run(() =>
    {
        _ = new Client();
        GameClock.CaptureFrameRate = 50;
        // The slab is tilted by 20 degrees so that it rises towards positive Z, the way he walks.
        var ground = new SceneObject("Ground", typeof(BoxCollider)) { Layer = GameDefines.Current.LayerGround };
        (ground.Transform.LocalScale, ground.Transform.EulerAngles) = (new Vector3(20, 1, 20), new Vector3(-20, 0, 0));
        var walker = new SceneObject("Walker", typeof(Move)).Transform;
        var camera = new SceneObject("Camera", typeof(CameraFollow));
        camera.FindComponent<CameraFollow>()!.role = walker;

        Runtime.Current.Input.Add(InputEvent.OfKey(KeyCode.W, isDown: true));
        Step(60);
        Assert.InRange(walker.Position.Z, 4.5f, 6);
        // Half the thickness of 1, measured straight up through the tilted slab, plus the rise: at
        // Z = 5 that is 0.53 + 1.82 = 2.35.
        Assert.Equal(0.5f / MathF.Cos(20 * Maths.DegreesToRadians) + walker.Position.Z * MathF.Tan(20 * Maths.DegreesToRadians),
            walker.Position.Y, 0.01f);
        var way = camera.Transform.Position - walker.Position;
        // Distance, angle above the ground and direction around the walker, rounded so that the
        // tuple can be compared exactly.
        Assert.Equal((12, 35, -120), (MathF.Round(way.Length(), 3), Degrees(way.Y, new Vector2(way.X, way.Z).Length()), Degrees(way.Z, way.X)));
        // A cross product of zero means that the view runs along the line through a point 1.39
        // above the walker's position.
        Assert.Equal(0, Vector3.Cross(camera.Transform.Forward, way - new Vector3(0, 1.39f, 0)).Length(), 3);

        // Beyond the edge there is nothing to stand on: he stays as high as he was.
        Step(120);
        // The top of the slab ends near Z = 9.2, so the height is read well beyond it.
        var height = walker.Position.Y;
        Step(50);
        Assert.True(walker.Position.Z > 12);
        Assert.Equal(height, walker.Position.Y);
    });

    [Fact]
    public void Overdraw_is_brighter_where_more_is_drawn() => engine.Run(() =>
    {
        _ = new Client();
        var pictures = new EntityPictures(40, 20, new(0, 5, -10), new(0, 5, 0));
        foreach (var x in new[] { -1, 1, 1 })
            SceneObject.CreatePrimitive(PrimitiveKind.Cube).Transform.Position = new Vector3(x * 3, 5, 0);
        var camera = SceneObject.Find("Camera")!.FindComponent<Camera>()!;
        RenderSettings.Fog = true;
        var before = pictures.Take();

        var view = camera.SceneObject.AddComponent<DebugOverdrawMode>();
        Assert.False(RenderSettings.Fog);
        var shown = pictures.Take();
        // Column 20 looks between the cubes, 12 at the single one and 28 at the two that share a
        // place.
        Assert.Equal((0, 2 * At(shown, 12)), (At(shown, 20), At(shown, 28)));
        // Above 0, or doubling would prove nothing, and at most 100, so that the double still fits
        // into a byte.
        Assert.InRange(At(shown, 12), 1, 100);

        view.Toggle();
        Assert.True(RenderSettings.Fog);
        // Switching off must bring back the fog and the very same picture, whether by Toggle or by
        // Enabled.
        Assert.Equal(before, pictures.Take());
        view.Toggle();
        Assert.Equal(shown, pictures.Take());
        view.Enabled = false;
        Assert.Equal(before, pictures.Take());

        static int At(Colour32[] picture, int x) => picture[10 * 40 + x].R;
    });

    static void Step(int frames)
    {
        for (var i = 0; i < frames; i++)
            Runtime.Current.Step();
    }

    static float Degrees(float y, float x) => MathF.Round(MathF.Atan2(y, x) * Maths.RadiansToDegrees, 2);
}
