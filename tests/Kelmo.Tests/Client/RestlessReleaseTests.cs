/*
 * Runs a client process against a server whose release keeps changing, then holds the client's
 * screen and files against the last release. A round makes four troubles: a release comes out, the
 * client is started or restarted in place, sometimes with a full disk, and may be killed after a
 * random wait. Arrives then brings the client to the current release, LastShown reads from its log
 * what the script printed, and AssertFiles opens its storage in the test's own process. The steps
 * share release, the number expected on the screen, and mark, which says from where in the log a
 * line counts.
 */
using System.Net.Sockets;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>
/// Players whose game changes to and fro while they are killed, start again in place and run out of room: in the end all that
/// they have and see is the release that the server has.
/// </summary>
[LongTests]
public sealed class RestlessReleaseTests : IDisposable
{
    const int Files = 30;

    /// <summary>What the scripts print when everything is on the screen.</summary>
    const string Shown = "on the screen:";

    /// <summary>Whatever shows the size of a thing shows the number of its release.</summary>
    const string Script = """
        Game = {}
        local release, part = RELEASE, require 'ui.part'
        Run, Things = (Run or 0) + 1, Things or {}
        local run, root, helper = Run, UI.UIRoot.Instance, TerrainHelper.Instance()

        local function sizeOf(transform) return math.floor(transform.LocalScale.x + 0.5) end

        local function clear()
          for layer = 0, 9 do
            local shown = root:GetLayerPanels(layer)
            for i = shown.Count - 1, 0, -1 do root:ClosePanel(shown:Get(i)) end
          end
          for _, thing in ipairs(Things) do thing:Release() end
          Things = {}
        end

        local function enter(done)
          helper:ChangeSceneSimple('field', 'field', Vector3.New(0, 0, 0), nil,
            function() helper:DownloadSceneResources(nil) end,
            function(stage)
              if stage ~= 'FinishSceneLoad' then return end
              helper:EndSceneChange()
              done(sizeOf(Engine.SceneObject.Find('rock').Transform))
            end, nil)
        end

        local function open(done)
          local panel = { isLayered = true, isResident = false, isCached = false, viewPath = 'main/gate', viewTable = {} }
          function panel.OnResourcesLoaded() panel.isWhole = true end
          function panel.OnLoaded()
            root:SetLayerInfo(panel.panel, 1)
            UI.UISceneObjectUtil.SetParent(panel.viewObject, root:GetLayerObject(1))
            root:BindPanelView(panel.panel)
            panel.viewObject:SetActive(true)
            panel.panel:Show()
            done(sizeOf(panel.viewTable.bar.Transform), panel.viewTable.picture.Texture.Width)
          end
          root:OpenPanel(panel)
        end

        local function place(done)
          Things[#Things + 1] = EntityManager.Instance():CreateEntity(1, 5, 'model/m_stone', function(stone)
            done(sizeOf(stone:GetModelTransform()))
          end)
          -- Nobody looks at it: the next one may get its model.
          Things[#Things + 1] = EntityManager.Instance():CreateEntity(2, 5, 'model/m_stone', nil)
        end

        local function play(done)
          local wish, effect = SceneEffectParams.New(), SceneEffectPool.Instance():Get()
          wish:Reset()
          wish.mEffectName, wish.mPlayMode = 'dust', 2
          wish.mOnStart = function() done(sizeOf(effect:GetNode().Transform)) end
          Things[#Things + 1] = effect
          effect:Play(wish)
        end

        local function show()
          enter(function(scene)
            open(function(panel, picture)
              place(function(model)
                play(function(effect)
                  UILoadPanel.Instance:Release()
                  if run == Run then print('on the screen:', release, part, scene, panel, picture / 8, model, effect) end
                end)
              end)
            end)
          end)
        end

        Game.Start = show
        function Game.Reconnect()
          print('again', run)
          clear()
          show()
        end
        function Game.OnHostMessage(text) load(text)() end
        """;

    /// <summary>
    /// The word that is replaced stands in capitals once in the script, and Replace minds case, so
    /// the script's calls of Release() stay as they are.
    /// </summary>
    readonly GameWorld game = new(Script.Replace("RELEASE", "1"));
    /// <summary>
    /// With a fixed seed the releases, full disks, waits and kills come in the same order on every
    /// run, as no draw depends on how the client fares; a draw added in between shifts those after
    /// it.
    /// </summary>
    readonly Random random = new(3);
    ClientProcess? client;
    /// <summary>
    /// Set by Release to 1, 2 or 3, and what LastShown is compared with.
    /// </summary>
    int release;
    /// <summary>
    /// Counts the requests over the whole test, not per client, so that no two marks are alike.
    /// </summary>
    int asked;

    /// <summary>Stands in the log when the client has heard that it shall restart; null for one that has not been asked.</summary>
    string? mark;

    /// <summary>
    /// The client goes before the game whose storage it works in. It is null when the test ends
    /// before the first start.
    /// </summary>
    public void Dispose()
    {
        client?.Dispose();
        game.Dispose();
    }

    [Fact]
    public void Whatever_happens_the_last_release_is_there_whole()
    {
        for (var round = 0; round < Endurance.Choose(1, 30); round++)
        {
            for (var trouble = 0; trouble < 4; trouble++)
                MakeTrouble();

            // Who was under way while the release changed may be told so: the next start has no excuse.
            if (!Arrives())
                Assert.True(Arrives(), client!.Log);
            // Seven sources must agree: both scripts, scene, panel, picture, model and effect.
            // Lua's print puts a tab between values, so release 3 has to give the words and then
            // seven times a tab and a 3.
            Assert.Equal(Shown + string.Concat(Enumerable.Repeat($"\t{release}", 7)), LastShown());
            // Killed before its storage is opened from this process, so that the files hold still
            // while they are compared.
            client!.Kill();
            AssertFiles();
        }
    }

    void MakeTrouble()
    {
        Release(random.Next(1, 4));
        // In one of three troubles the disk is full from before the client starts until this
        // method returns, thus also during the wait and the kill.
        using var disk = random.Next(3) == 0 ? new FullDisk(game) : null;
        // A client that runs is asked to restart in place; one that is missing, has ended or does
        // not listen yet is replaced by a new process.
        if (client is not { HasEnded: false } || !TryRestart())
            Start();
        // Up to three seconds, so that the kill or the next release may hit the client at
        // different stages of its start.
        Thread.Sleep(random.Next(3000));
        if (random.Next(3) == 0)
            client!.Kill();
    }

    void Release(int number)
    {
        // The number may repeat or go down, so a version can be older than the one before it. What
        // is written below carries the number in its text, its scale or its width.
        release = number;
        game.Write("scripts/main.lua", Script.Replace("RELEASE", $"{number}"));
        game.Write("scripts/ui/part.lua", $"return {number}");
        // The script divides the width by 8 to get the number back: release 3 has a picture 24
        // wide.
        game.Write("ui/texture/photos/lake.png", PictureFile.EncodePng(new Picture(8 * number, 8, TextureFormat.Rgba32)));
        game.Write("ui/view/main/gate.json", $$"""
            { "bind": ["bar", "picture:UILib.RawImage"], "children": [
              { "name": "bar", "scale": {{number}} },
              { "name": "picture", "components": [{ "type": "UILib.RawImage", "Texture": "@ui/texture/photos/lake.png" }] }] }
            """);
        game.Write("scene/field.json", $$"""{ "children": [{{Thing("rock")}}] }""");
        game.Write("model/m_stone.json", Thing("m_stone"));
        game.Write("effect/dust.json", Thing("dust"));
        // A quarter of the files is missing, a different one for each number: release 1 lacks 1,
        // 5, 9 and so on up to 29. The next release with another number brings them back with new
        // text.
        for (var i = 0; i < Files; i++)
            if (i % 4 == number)
                game.Delete($"image/{i}.txt");
            else
                game.Write($"image/{i}.txt", $"{i} of {number}");
        // A year back, nothing or a year ahead, so that times need not rise together with
        // versions.
        var clock = TimeSpan.FromDays(random.Next(-1, 2) * 365);
        game.Release(GameWorld.FirstVersion + number, clock, isElsewhere: random.Next(2) == 0);

        string Thing(string name) => $$"""{ "name": "{{name}}", "scale": {{number}}, "mesh": "@prop/shadow.glb" }""";
    }

    void Start()
    {
        // The old process ends before its log is deleted. With an empty log and no mark, LastShown
        // may search from the very beginning.
        client?.Dispose();
        File.Delete(Path.Combine(game.Storage, "client.log"));
        (client, mark) = (new ClientProcess(game), null);
    }

    /// <summary>In place. False when nobody listens yet.</summary>
    bool TryRestart()
    {
        // The line break at the end keeps "asked 1" from being found in "asked 10", and in an echo
        // of the command, where a quote follows the number. It is trimmed for sending because
        // print adds its own.
        mark = $"asked {++asked}\n";
        try
        {
            client!.Send($"CallScriptFunc print('{mark.Trim()}') PlatformSdkBridge.Instance():Restart()");
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }

    /// <summary>With the release that the server has by now. False when the client ends and says why.</summary>
    bool Arrives()
    {
        // A client that is still running may show an older release, so it is restarted once it has
        // shown a game. The new mark then makes LastShown pass over what was printed before.
        if (client is not { HasEnded: false })
            Start();
        else if (client.Reaches(() => client.Log.Contains(Shown), "a game"))
            TryRestart();
        if (client!.Reaches(() => LastShown().Length > 0, "the last release"))
            return true;
        // Failing to arrive is accepted from a client that has logged an error; the caller then
        // tries once more.
        Assert.Contains(" Error ", client.Log);
        return false;
    }

    /// <summary>Since the last start; empty until everything is there.</summary>
    string LastShown()
    {
        var log = client!.Log;
        var start = mark == null ? 0 : log.IndexOf(mark, StringComparison.Ordinal);
        // The old game may still print between the request and the restart, so the search goes on
        // from the "again" that Reconnect prints. A missing mark or "again" leaves -1, which leads
        // to the empty result.
        if (start > 0)
            start = log.IndexOf("again", start, StringComparison.Ordinal);
        var shown = start < 0 ? -1 : log.IndexOf(Shown, start, StringComparison.Ordinal);
        // Without its line break the line may be half written, and it does not count yet.
        var end = shown < 0 ? -1 : log.IndexOf('\n', shown);
        return end < 0 ? "" : log[shown..end];
    }

    void AssertFiles()
    {
        (ClientPaths.PersistentRoot, ClientPaths.StreamingAssetsRoot) = (game.Storage, game.Package);
        // The paths are set and the old instance is released before Current is read, so that the
        // index is set up on this client's storage and package.
        ResourceIndexManager.ReleaseInstance();
        var index = ResourceIndexManager.Current;
        index.Init();
        Assert.All(game.ServedFiles, path => Assert.Equal(game.ReadServed(path), index.ReadBytes("/" + path)));
        index.Shutdown();
    }
}
