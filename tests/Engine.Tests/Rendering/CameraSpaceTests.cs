/*
 * Checks the camera's arithmetic without drawing: world to screen and back, oblique near planes,
 * lens angles, and copying or resetting settings. The tests share one set-up, a 400 by 200 screen
 * and a camera at (1, 2, 3) that is turned 90 degrees to look along +X. Expected numbers follow
 * from that pose, so changing the constructor means working out the rows again.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class CameraSpaceTests : EmptyWorld
{
    /// <summary>
    /// xUnit builds the class anew for each case, and this initializer runs before the constructor
    /// body of EmptyWorld as well as the one below.
    /// </summary>
    readonly Camera camera = Scenery.Add<Camera>();

    public CameraSpaceTests()
    {
        Runtime.Current.Rendering.ScreenSize = (400, 200);
        camera.Transform.SetPositionAndRotation(new Vector3(1, 2, 3), Maths.FromEuler(new Vector3(0, 90, 0)));
        camera.FieldOfView = 90;
    }

    /// <summary>
    /// At 90 degrees half the view's height equals the distance. Point (6, 2, -2) lies 5 ahead and
    /// 5 to the right; half the width is 5 * 2 = 10, so x = 200 + 200 * 5 / 10 = 300. The flat rows
    /// rely on a default half height of 5.
    /// </summary>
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

    /// <summary>
    /// The plane keeps points where -y - 1 &gt; 0: y = -1.5 gives 0.5 and is kept, y = -0.5 gives
    /// -0.5 and is cut, and y = -1 lands exactly on the near depth of -1.
    /// </summary>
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

    /// <summary>
    /// The angle is 2 * atan(sensor / (2 * focal length)): 24 and 12 give 2 * atan(1) = 90. A zero,
    /// negative, NaN or infinite value leaves the plain 70 in force.
    /// </summary>
    [Theory]
    [InlineData(24, 12, 90)]
    [InlineData(24, 100, 13.686)]
    [InlineData(0, 50, 70)]
    [InlineData(24, 0, 70)]
    [InlineData(24, -50, 70)]
    [InlineData(float.NaN, 50, 70)]
    [InlineData(float.PositiveInfinity, 50, 70)]
    public void A_lens_decides_what_is_seen_if_it_can(float sensor, float focalLength, float expected)
    {
        camera.FieldOfView = 70;
        (camera.SensorSize, camera.FocalLength) = (new Vector2(36, sensor), focalLength);
        Assert.Equal(70, camera.FieldOfView);
        camera.PhysicalProperties = true;
        Assert.Equal(expected, camera.FieldOfView, 0.001f);
        Assert.Equal(1 / MathF.Tan(expected * MathF.PI / 360), camera.ProjectionMatrix.M11, 0.001f);

        var other = Scenery.Add<Camera>();
        other.CopySettings(camera);
        camera.FieldOfView = 40;
        Assert.Equal(40, camera.FieldOfView, 0.001f);
        Assert.Equal(expected, other.FieldOfView, 0.001f);
        // Without the lens the plain angle returns, so the copy must have carried both.
        other.PhysicalProperties = false;
        Assert.Equal(70, other.FieldOfView);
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

    /// <summary>
    /// The tolerance grows with the expected length: about 0.002 for a unit direction, about 0.41
    /// for screen point (400, 100, 10).
    /// </summary>
    static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-3f * (1 + expected.Length()), $"expected {expected}, got {actual}");
}
