/*
 * Tests the ripple simulation on its own and as a component in the engine. The first two tests
 * drive a `RippleField` by hand and read its heights and pixels. The others run on the engine's
 * thread with `WaterRipples`, which makes its field when its object becomes active and shows it to
 * shaders through the `RIPPLES` keyword and the `_Ripples` texture. Those two are global, so each
 * test destroys its water or would leave them to the next.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class WaterRippleTests(EngineThread engine)
{
    /// <summary>
    /// Cell 32 * 32 / 2 + 16 = 528, which is column 16 of row 16. Adding 1 goes one column on,
    /// adding `Side` one row.
    /// </summary>
    const int Side = 32, Middle = Side * Side / 2 + Side / 2;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Waves_spread_and_come_to_rest_but_not_where_it_is_black(bool isSmooth)
    {
        // Columns 0 to 9 are cut out. Of the cells looked at below, `Middle - 4` is column 12 and
        // may move, while `Middle - 8` is column 8 and must stay at 0 although the waves run
        // towards it.
        var waves = new RippleField(Side, 0.9f)
        {
            CutOut = [.. Enumerable.Range(0, Side * Side).Select(static cell => cell % Side < 10 ? 0f : 1)],
        };
        var rest = waves.Pixels.ToArray();
        Assert.All(rest.Chunk(4), static pixel => Assert.Equal([0, 0, 0, 255], pixel));
        // A field at rest must stay so; a step may not make waves out of nothing.
        waves.Step(1.5f, isSmooth);
        Assert.Equal(rest, waves.Pixels);

        waves.Heights[Middle] = 1;
        for (var i = 0; i < 8; i++)
            waves.Step(1.5f, isSmooth);
        Assert.NotEqual(0, waves.Heights[Middle + 4]);
        Assert.Equal(waves.Heights[Middle + 4], waves.Heights[Middle - 4], 5f);
        Assert.Equal(0, waves.Heights[Middle - 8]);
        Assert.Contains(waves.Pixels.Chunk(4), static pixel => pixel[0] > 0);
        Assert.Contains(waves.Pixels.Chunk(4), static pixel => pixel[1] > 0);
        // Red and green each appear somewhere, but never in the same pixel.
        Assert.DoesNotContain(waves.Pixels.Chunk(4), static pixel => pixel[0] > 0 && pixel[1] > 0);
        for (var i = 0; i < 300; i++)
            waves.Step(1.5f, isSmooth);
        Assert.Equal(rest, waves.Pixels);
    }

    [Fact]
    public void Waves_stay_where_they_are_while_the_field_goes_on()
    {
        var waves = new RippleField(Side, 1);
        waves.Heights[Middle] = 1;
        foreach (var (x, y) in new[] { (3f, 0f), (3.4f, -5.2f), (float.NaN, 0), (1e30f, 0), (0, 0) })
        {
            waves.Place = new Vector2(x, y);
            waves.Step(0, false);
            // A wave keeps its place in the world, so its cell moves against the field and
            // fractions are cut off: (3, 0) gives 528 - 3 = 525, and (3.4, -5.2) gives 528 - 3 +
            // 160 = 685. NaN and 1e30 are no usable places, so the wave stays at 685 until (0, 0)
            // brings it back to 528.
            var expected = float.IsFinite(x) && x < 1e30f ? Middle - (int)x - (int)y * Side : Middle - 3 + 5 * Side;
            Assert.Equal(1, waves.Heights[expected]);
            Assert.Equal(1, waves.Heights.Sum());
        }

        // A finite jump farther than the field is wide is followed, and leaves the old wave
        // outside.
        waves.Place = new Vector2(1000, 0);
        waves.Step(0, false);
        Assert.Equal(0, waves.Heights.Sum());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Shaders_see_the_waves_until_the_scene_is_left(bool onThread) => engine.Run(() =>
    {
        GameClock.CaptureFrameRate = 50;
        for (var round = 0; round < 3; round++)
        {
            var water = new SceneObject("Water");
            // The object sleeps while the settings are made, as they have to be there when the
            // component starts. The rounds ask for a resolution of 0, of 100,000 and of 32, hence
            // the cell below is reckoned from the field's own side.
            water.SetActive(false);
            var ripples = water.AddComponent<WaterRipples>();
            (ripples.Multithreading, ripples.UseProjectedWaves) = (onThread, true);
            (ripples.DisplacementResolution, ripples.UpdateFPS) = (round == 0 ? 0 : round == 1 ? 100_000 : Side, 1000);
            water.SetActive(true);
            var field = ripples.Field!;
            Assert.True(Shader.IsKeywordEnabled("RIPPLES"));
            var seen = (Texture2D)Shader.GetGlobalTexture("_Ripples")!;
            Assert.True(Patience.Until(
                () =>
                {
                    // The other thread may be at this very cell.
                    field.Heights[field.Side * (field.Side / 2) + 3] = 1;
                    Runtime.Current.Step();
                    return seen.GetPixels32().Any(static pixel => pixel.R + pixel.G > 0);
                }));
            EngineObject.DestroyNow(water);
            Assert.False(Shader.IsKeywordEnabled("RIPPLES"));
            // The variable still holds a reference; the engine's own comparison calls a destroyed
            // object null, which `Assert.Null` would not notice.
            Assert.True(seen == null);
        }

        // One more frame after the last water is gone must pass without an exception.
        Runtime.Current.Step();
    });

    [Fact]
    public void Waves_calm_down_with_the_long_steps_of_a_game_as_well() => engine.Run(() =>
    {
        (GameClock.CaptureFrameRate, GameClock.FixedStep) = (50, SettingsScripts.FixedStep);
        var water = new SceneObject("Water");
        water.SetActive(false);
        var ripples = water.AddComponent<WaterRipples>();
        (ripples.Multithreading, ripples.DisplacementResolution) = (false, Side);
        water.SetActive(true);
        // From a height of 1, the 500 frames at 50 a second are ten seconds of game time. Waves
        // that grew with the long fixed step would leave the range of half that height.
        ripples.Field!.Heights[Middle] = 1;
        for (var frame = 0; frame < 500; frame++)
            Runtime.Current.Step();
        Assert.All(ripples.Field.Heights, static height => Assert.InRange(height, -0.5f, 0.5f));
    });

    [Fact]
    public void A_water_that_goes_leaves_the_next_one_its_waves() => engine.Run(() =>
    {
        // Both waters are alive at once, so the end of the first must not take away the keyword
        // and texture that the second still uses; only the last one switches them off.
        var (first, second) = (new SceneObject("Old water", typeof(WaterRipples)), new SceneObject("New water", typeof(WaterRipples)));
        EngineObject.DestroyNow(first);
        Assert.True(Shader.IsKeywordEnabled("RIPPLES"));
        Assert.True(Shader.GetGlobalTexture("_Ripples") != null);
        EngineObject.DestroyNow(second);
        Assert.False(Shader.IsKeywordEnabled("RIPPLES"));
    });
}
