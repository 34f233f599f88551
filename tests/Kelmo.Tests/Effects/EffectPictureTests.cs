/*
 * Compares rendered pictures of effects, working inside engine.Run. One test plays an effect twice
 * and wants the same pixels at the same frames, which shows that a used instance starts afresh.
 * The other plays two effects on different layers and reads the middle pixel to see which was
 * drawn on top.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class EffectPictureTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    /// <summary>At 50 frames a second.</summary>
    [Theory]
    [InlineData("shockwave", 6, 20, 34)]
    [InlineData("moving", 2, 10, 30)]
    [InlineData("blast", 2, 10, 25)]
    [InlineData("glyph", 18, 25, 40)]
    [InlineData("stream", 2, 20, 60)]
    [InlineData("cloud", 2, 20, 60)]
    [InlineData("orbit", 10, 20, 60)]
    [InlineData("omen", 2, 20, 60)]
    [InlineData("galaxy", 10, 40, 70)]
    public void A_used_effect_looks_like_a_new_one(string name, params int[] frames) => engine.Run(() =>
    {
        using var world = new EffectWorld(game);
        world.Load(name);
        world.Frames(20);
        var pictures = new EntityPictures(240, 160, new(0, 3, -5), new(0, 0.3f, 0));
        SceneObject.Find("Camera")!.Tag = "MainCamera";
        var still = pictures.Take();
        var first = Show();
        // Equal pictures would prove little if the effect were invisible or stood still. So each
        // must differ from the empty scene, and their sums of red must differ from one another.
        Assert.DoesNotContain(first, picture => picture.SequenceEqual(still));
        Assert.Equal(frames.Length, first.Select(picture => picture.Sum(pixel => pixel.R)).Distinct().Count());
        Assert.Equal(first, Show());

        List<Colour32[]> Show()
        {
            var taken = new List<Colour32[]>();
            world.Run($"effect = play('{name}', {"{"} PlayMode = 3, Position = Vector3.New(0, 0.05, 0) {"}"})");
            var now = 0;
            foreach (var frame in frames)
            {
                // Frames are counted from the start of play: 6, 20, 34 means steps of 6, 14 and
                // 14.
                world.Frames(frame - now);
                now = frame;
                taken.Add(pictures.Take());
            }

            world.Run("effect:Release()");
            // Time for the released effect to vanish before the next run takes pictures.
            world.Frames(60);
            return taken;
        }
    });

    /// <summary>The panel lies above all of them.</summary>
    [Theory]
    [InlineData("front", "middle", "Middle")]
    [InlineData("back", "middle", "Back")]
    [InlineData("ui", "back", "UI")]
    public void Later_layers_cover_earlier_ones_and_panels(string first, string second, string seen) => engine.Run(() =>
    {
        using var world = new EffectWorld(game);
        world.Load("layer_" + first, "layer_" + second);
        world.Frames(20);
        var pictures = new EntityPictures(64, 64, new(0, 4, -0.1f), new(0, 0, 0));
        if (seen == "UI")
        {
            // The panel lies flat at height 1, below the camera at 4, so an effect beneath it is
            // seen only if its layer is drawn later.
            var panel = new SceneObject("Panel", typeof(Canvas), typeof(Image)).Transform;
            panel.SetPositionAndRotation(new(0, 1, 0), Maths.FromEuler(new(90, 0, 0)));
            panel.FindComponent<UiRect>()!.SizeDelta = new(1, 1);
        }

        world.Run($"a, b = play('layer_{first}', {"{"} PlayMode = 3 {"}"}), play('layer_{second}', {"{"} PlayMode = 3 {"}"})");
        world.Frames(3);
        // Row 32, column 32 of a picture 64 wide.
        var pixel = pictures.Take()[32 * 64 + 32];
        // One strong colour marks each layer. A blend matches none and falls to the last case,
        // which puts the pixel itself in the failure message.
        Assert.Equal(seen, (pixel.R, pixel.G, pixel.B) switch
        {
            ( > 200, < 50, < 50) => "UI",
            ( < 50, > 200, < 50) => "Middle",
            ( < 50, < 50, > 200) => "Back",
            _ => pixel.ToString(),
        });
    });
}
