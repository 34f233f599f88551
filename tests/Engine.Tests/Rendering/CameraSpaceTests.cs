using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class CameraSpaceTests : EmptyWorld
{
    readonly Camera camera = Scenery.Add<Camera>();

    public CameraSpaceTests()
    {
        Runtime.Current.Rendering.ScreenSize = (400, 200);
        camera.Transform.SetPositionAndRotation(new Vector3(1, 2, 3), Maths.FromEuler(new Vector3(0, 90, 0)));
        camera.FieldOfView = 90;
    }

    [Theory]
    [InlineData(false, 6, 2, 3, 200, 100, 5)]
    [InlineData(false, 6, 7, 3, 200, 200, 5)]
    [InlineData(false, 6, 2, -2, 300, 100, 5)]
    [InlineData(true, 6, 7, 3, 200, 200, 5)]
    [InlineData(true, 11, 2, -7, 400, 100, 10)]
    public void World_and_screen_lead_into_each_other(
        bool isFlat, float x, float y, float z, float screenX, float screenY, float distance)
    {
        camera.Orthographic = isFlat;
        var (world, screen) = (new Vector3(x, y, z), new Vector3(screenX, screenY, distance));
        AssertNear(screen, camera.WorldToScreen(world));
        AssertNear(world, camera.ScreenToWorld(screen));
        var ray = camera.ScreenToRay(screen);
        AssertNear(ray.Direction, Vector3.Normalize(world - ray.Origin));
    }

    [Fact]
    public void An_oblique_near_plane_cuts_what_lies_behind_it()
    {
        // In camera space: a water level one metre below the eye, seen from above.
        camera.ProjectionMatrix = camera.ObliqueMatrix(new Vector4(0, -1, 0, -1));
        Assert.True(Depth(new Vector3(0, -1.5f, -5)) > -1);
        Assert.True(Depth(new Vector3(0, -0.5f, -5)) < -1);
        Assert.Equal(-1, Depth(new Vector3(3, -1, -8)), 1e-4);

        float Depth(Vector3 seen)
        {
            var clip = Matrix4x4.Multiply(camera.ProjectionMatrix, new Vector4(seen, 1));
            return clip.Z / clip.W;
        }
    }

    [Fact]
    public void Settings_are_copied_whole_and_reset_follows_the_screen_again()
    {
        (camera.Aspect, camera.ClearMode, camera.Depth) = (3, ClearMode.Depth, 90.001f);
        camera.TargetTexture = new RenderTexture(8, 8, 0);
        var other = Scenery.Add<Camera>();
        other.CopySettings(camera);
        Assert.Equal((3, ClearMode.Depth, 90.001f), (other.Aspect, other.ClearMode, other.Depth));
        Assert.Same(camera.TargetTexture, other.TargetTexture);
        AssertNear(camera.Transform.Position, other.Transform.Position);

        other.Reset();
        Assert.Equal((2, ClearMode.Sky, 0), (other.Aspect, other.ClearMode, other.Depth));
        Assert.Null(other.TargetTexture);
    }

    static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-3f * (1 + expected.Length()), $"expected {expected}, got {actual}");
}
