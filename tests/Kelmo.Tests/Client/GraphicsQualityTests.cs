/*
 * Checks how a quality number becomes a level whose profile reaches the main camera, and how an
 * update rate becomes an interval. GraphicsQuality, Quality and GameDefines are static, so the
 * profile, the mask and the interval are put back for later tests.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class GraphicsQualityTests
{
    [Fact]
    public void A_level_applies_its_own_profile()
    {
        // The camera is not handed over; GraphicsQuality has to find it in the scene.
        var camera = new SceneObject("camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        var special = GameDefines.LayerDistortionMask;
        try
        {
            GraphicsQuality.mHighProfile = new QualityProfile { farClipDistance = 500, groundCullDistance = 90 };
            // A number above the range ends at the highest level: 9 becomes High.
            GraphicsQuality.SetQualityLevel(9);
            Assert.Equal(
                (QualityLevel.High, 3, 2),
                (GraphicsQuality.GetQualityLevel(), Quality.Level, GraphicsQuality.LevelTier()));
            Assert.Equal((500f, 90f), (camera.FarClip, camera.LayerCullDistances[GameDefines.LayerGround]));

            // A later change waits until it is applied; a missing profile changes nothing.
            GraphicsQuality.CurrentProfile().farClipDistance = 300;
            GraphicsQuality.SetHighProfile(null);
            Assert.Equal(500, camera.FarClip);
            // A mask without a layer must not put a distance on layer 0.
            GameDefines.LayerDistortionMask = 0;
            GraphicsQuality.ApplyCameraDistances();
            Assert.Equal((300f, 0f), (camera.FarClip, camera.LayerCullDistances[0]));

            // Below the range it ends at Low, whose far distance of 120 comes from a profile this
            // test leaves alone.
            GraphicsQuality.SetQualityLevel(-3);
            Assert.Equal(
                (QualityLevel.Low, 1, 1, 120f),
                (GraphicsQuality.GetQualityLevel(), Quality.Level, GraphicsQuality.LevelTier(), camera.FarClip));
        }
        finally
        {
            (GameDefines.LayerDistortionMask, GraphicsQuality.mHighProfile) = (special, new QualityProfile());
            EngineObject.DestroyNow(camera.SceneObject);
        }
    }

    [Theory]
    [InlineData(4, 0.25f)]
    [InlineData(0, 0f)]
    [InlineData(-10, -0.1f)]
    public void A_rate_becomes_an_interval(int rate, float interval)
    {
        // A rate of 4 gives 1 / 4 = 0.25; zero gives 0 instead of a division by zero.
        GraphicsQuality.SetUpdateRate(rate);
        Assert.Equal(interval, GraphicsQuality.mMinUpdateInterval);
        GraphicsQuality.SetUpdateRate(0);
    }
}
