/*
 * Checks how a quality level reaches the engine and the main camera, and how an update rate
 * becomes an interval. SetQualityLevel applies a profile's distances to the camera at once, while
 * an edit of the profile itself waits for ApplyCameraDistances. The tests work on the shared
 * GraphicsQuality and GameDefines objects, so they put the profile, the layer number and the rate
 * back at the end.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class GraphicsQualityTests
{
    [Fact]
    public void A_level_applies_its_own_profile()
    {
        var camera = new SceneObject("camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        var special = GameDefines.Current.LayerDistortionMask;
        try
        {
            GraphicsQuality.Current.mHighProfile = new QualityProfile { farClipDistance = 500, groundCullDistance = 90 };
            // 9 lies above the highest level and ends as High; the -3 further down ends as Low in
            // the same way.
            GraphicsQuality.Current.SetQualityLevel(9);
            Assert.Equal(
                (QualityLevel.High, 3, 2),
                (GraphicsQuality.Current.GetQualityLevel(), Quality.Level, GraphicsQuality.Current.LevelTier()));
            Assert.Equal((500f, 90f), (camera.FarClip, camera.LayerCullDistances[GameDefines.Current.LayerGround]));

            // A later change waits until it is applied; a missing profile changes nothing.
            GraphicsQuality.Current.CurrentProfile().farClipDistance = 300;
            GraphicsQuality.Current.SetHighProfile(null);
            Assert.Equal(500, camera.FarClip);
            // The value serves as a layer number, so 0 makes layer 0 the one whose cull distance
            // is checked.
            GameDefines.Current.LayerDistortionMask = 0;
            GraphicsQuality.Current.ApplyCameraDistances();
            Assert.Equal((300f, 0f), (camera.FarClip, camera.LayerCullDistances[0]));

            GraphicsQuality.Current.SetQualityLevel(-3);
            Assert.Equal(
                (QualityLevel.Low, 1, 1, 120f),
                (GraphicsQuality.Current.GetQualityLevel(), Quality.Level, GraphicsQuality.Current.LevelTier(), camera.FarClip));
        }
        finally
        {
            (GameDefines.Current.LayerDistortionMask, GraphicsQuality.Current.mHighProfile) = (special, new QualityProfile());
            EngineObject.DestroyNow(camera.SceneObject);
        }
    }

    [Theory]
    [InlineData(4, 0.25f)]
    [InlineData(0, 0f)]
    [InlineData(-10, -0.1f)]
    public void A_rate_becomes_an_interval(int rate, float interval)
    {
        // The interval is 1 / rate: 4 gives 0.25 and -10 gives -0.1, while 0 gives 0 instead of a
        // division by zero.
        GraphicsQuality.Current.SetUpdateRate(rate);
        Assert.Equal(interval, GraphicsQuality.Current.mMinUpdateInterval);
        GraphicsQuality.Current.SetUpdateRate(0);
    }
}
