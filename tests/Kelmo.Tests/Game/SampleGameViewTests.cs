/*
 * Moves the view to spots near buildings as the game quits and reads from the log how far each
 * building was veiled, and whether the veil went away again.
 */
namespace Kelmo.Tests;

[LongTests]
public sealed class SampleGameViewTests
{
    [Fact]
    public void Houses_fade_with_all_their_parts_where_they_stand_before_the_hero_and_nowhere_else()
    {
        // pairs has no fixed order, so Forget runs before each spot too, lest one building's veil
        // count for the next. The sails are an object of their own at the windmill's spot and must
        // fade with it.
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, """
            local place, view = require 'world.place', require 'world.view'
            function Game.Quit()
              for name, spot in pairs {
                windmill = { 12.5, -50 }, windmill_sails = { 12.5, -50 }, house_wide = { 45, -36 }, house_tall = { 41, -37 },
              } do
                view.Forget()
                view.Follow(place.Ground(spot[1], spot[2]), false, 1)
                local part = Engine.SceneObject.Find(name):FindComponentBelow(Engine.Renderer.BoundType())
                print(name .. ' is veiled: ' .. part.Material:GetFloat('_Veil'))
                view.Forget()
                print(name .. ' is left with: ' .. part.Material:GetFloat('_Veil'))
              end
            end
            """));
        game.Play("player", SampleGame.LogIn + "quit", SampleGame.Steady);
        // The space before the name keeps a longer name with the same ending from matching.
        foreach (var (part, veil) in new[] { ("windmill", 1), ("windmill_sails", 1), ("house_wide", 1), ("house_tall", 0) })
            Assert.Contains($" {part} is veiled: {veil}", game.Log("player"));
        Assert.DoesNotContain("is left with: 1", game.Log("player"));
    }
}
