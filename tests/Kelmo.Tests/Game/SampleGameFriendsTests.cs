namespace Kelmo.Tests;

[LongTests]
public sealed class SampleGameFriendsTests
{
    /// <summary>Does whatever the game asks for, as a player would who clicks on its lines and its sword.</summary>
    const string Friend = """
        local crowd, errands, hero, place = require 'world.crowd', require 'logic.errands', require 'logic.hero', require 'world.place'
        local wish, pause, say, update = '', 0, print, Game.Update

        function print(text)
          wish = text
          say(text)
        end

        function Game.Update(seconds)
          update(seconds)
          pause = pause - seconds
          if pause > 0 or place.isChanging or not crowd.GetLivingHero() then
            return
          end
          pause = 2
          if not wish:find('Beat') or place.name ~= 'glade' then
            errands.GoOn()
          elseif not hero.target then
            hero.Attack(true)
          end
        end
        """;

    [Fact]
    public void Two_friends_do_both_tasks_together()
    {
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, Friend));
        var tasks = string.Join('\n', new[]
        {
            "Beat gloomcaps in the glade 0/2", "Beat gloomcaps in the glade 2/2", "Look into the chest among the old stones 0/1",
            "Look into the chest among the old stones 1/1", " 0/0",
        }.Select(static task => $"wait log To do: {task}")) + "\nquit";
        var ben = game.Start("ben", SampleGame.LogIn + tasks, SampleGame.Steady);
        game.Play("ana", SampleGame.LogIn.Replace("Ben", "Ana", StringComparison.Ordinal) + tasks, SampleGame.Steady);
        Assert.True(Patience.UntilEnd(ben), game.Log("ben"));
        Assert.Equal(0, ben.ExitCode);
        Assert.DoesNotContain(" ERROR ", game.Log("ana") + game.Log("ben"));
    }
}
