/*
 * Plays each named effect and writes six pictures of it for somebody to look at; nothing is
 * asserted, so a case fails only if something throws.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class ZzTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    [Theory]
    [InlineData("flame")]
    [InlineData("blast")]
    [InlineData("glyph")]
    [InlineData("stream")]
    [InlineData("cloud")]
    public void Show(string name) => engine.Run(() =>
    {
        using var world = new EffectWorld(game);
        world.Load(name);
        world.Frames(20);
        var pictures = new EntityPictures(240, 200, new(0, 2.5f, -4), new(0, 0.5f, 0));
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3, Position = Vector3.New(0, 0.1, 0) {"}"})");
        for (var i = 0; i < 6; i++)
        {
            // The pictures show the effect after 3, 10, 17, 24, 31 and 38 frames.
            world.Frames(i == 0 ? 3 : 7);
            pictures.Take($"/tmp/fx/zz_{name}{i}.png");
        }
    });
}
