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
    public void A_used_effect_looks_like_a_new_one(string name, params int[] frames) => engine.Run(() =>
    {
        using var world = new EffectWorld(game);
        world.Load(name);
        world.Frames(20);
        var pictures = new EntityPictures(240, 160, new(0, 3, -5), new(0, 0.3f, 0));
        var still = pictures.Take();
        var first = Show();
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
                world.Frames(frame - now);
                now = frame;
                taken.Add(pictures.Take());
            }

            world.Run("effect:Release()");
            world.Frames(60);
            return taken;
        }
    });
}
