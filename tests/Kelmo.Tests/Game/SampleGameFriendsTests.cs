namespace Kelmo.Tests;

[LongTests]
public sealed class SampleGameFriendsTests
{
    /// <summary>
    /// Does whatever the game asks for, as a player would who clicks on its lines and its sword. He wants to read what he is
    /// told, and to see no scene before he is there.
    /// </summary>
    const string Friend = """
        local crowd, errands, hero, place = require 'world.crowd', require 'logic.errands', require 'logic.hero', require 'world.place'
        local messages, server = require 'logic.messages', require 'logic.server'
        local wish, pause, say, update, send = '', 0, print, Game.Update, server.Send
        local lastTalk, scene = -10

        function server.Send(message, ...)
          if message == messages.Talk then
            local now = Engine.Time.Time
            if now - lastTalk < 1 then error('Nobody can read that') end
            lastTalk, pause = now, 2
          end
          send(message, ...)
        end

        function print(text)
          wish = text
          say(text)
        end

        function Game.Update(seconds)
          update(seconds)
          local eye = Engine.Camera.Main
          if crowd.hero then
            scene = eye:InstanceId()
          elseif scene and eye and eye:InstanceId() ~= scene and not Engine.SceneObject.Find('curtain') then
            error('A scene without a hero')
          end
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
