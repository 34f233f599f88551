/*
 * Renders two quads through one camera and reads pixels back to check overlap, visibility and
 * background.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class CameraTests(EngineThread engine)
{
    static readonly Colour32 Red = new(255, 0, 0), Green = new(0, 255, 0), Black = new(0, 0, 0);

    [Fact]
    public void A_camera_draws_what_stands_before_it() => engine.Run(() =>
    {
        var target = Scenery.Target();
        Scenery.Camera(target);
        Scenery.Quad(Red);
        // Shifted sideways and one unit deeper, so red hides it at the centre while it shows at x
        // = 22.
        Scenery.Quad(Green, new Vector3(0.5f, 0, 1));
        Runtime.Current.Step();

        Assert.Equal(Red, Scenery.PixelOf(target, 16, 16));
        Assert.Equal(Green, Scenery.PixelOf(target, 22, 16));
        Assert.Equal(Black, Scenery.PixelOf(target, 16, 25));
    });
}
