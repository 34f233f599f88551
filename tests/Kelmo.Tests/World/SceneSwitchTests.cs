/*
 * Drives scene switches from Lua and checks what scripts hear, what is loaded and what is left
 * behind. SceneWorld supplies the script side: go starts a switch, log collects the stages as they
 * are reported, and isThere tells that the switch is done. Enter runs a whole switch and returns
 * its log as one line, whereas Run and RunUntil let a test step in halfway. Files come from
 * world.Resources, whose Web.Fault makes chosen downloads fail or stall. Each test gets a new
 * world, which Dispose takes down.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;
using Kelmo.Server;

namespace Kelmo.Tests;

public sealed class SceneSwitchTests : IDisposable
{
    readonly SceneWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_script_hears_every_stage_of_a_switch_in_order()
    {
        // The whole order is compared, including where a frame passes. No extra files are asked
        // for, so loading follows the download stage within the same frame.
        Assert.Equal(
            "p:ChangeScene t:ChangeScene frame t:ReadConfig p:ReadConfig:0 p:ConfigRead:0 frame "
            + "t:ConfigReady p:ConfigReady:0 ready t:DownloadSceneResources p:DownloadSceneResources t:LoadScene p:LoadScene "
            + "frame p:ResetProgressStage:0 p:ApplyTerrain frame p:FinishSceneLoad done:true",
            world.Enter("'hall'"));
        Assert.Equal("hall", Scenes.ActiveName);

        var heard = world.Enter("'garden', nil, { 'effect/leaf.tex' }");
        // The number of frames spent downloading may vary, so the pattern accepts one or more
        // rounds of progress. Only the end is anchored, as the stages before "ready" were checked
        // above.
        Assert.Matches(
            "ready t:DownloadSceneResources p:DownloadSceneResources t:Downloading (p:Downloading:0 t:Downloading )+frame .*"
            + "t:LoadScene p:LoadScene .*p:ResetProgressStage:0 p:ApplyTerrain frame p:FinishSceneLoad done:true$", heard);
        Assert.Null(SceneObject.Find("hall"));
        Assert.NotNull(SceneObject.Find("leaf"));
        Assert.True(world.Get<bool>("helper.SceneEffectRoot.Name == 'garden_effects' and helper:GetChangingSceneDelayFlag()"));
    }

    [Fact]
    public void Scripts_see_a_download_grow()
    {
        // All files may come within one frame: the server keeps one back until the scripts have heard of the others.
        using var answer = world.Resources.HoldAnswers("leaf.tex.ab");
        // The file has to be served and listed in the manifest before the script asks for it. Its
        // size gives the progress something to count while the other file is held back.
        world.Resources.Serve("/res/more.ab", new byte[100_000]);
        world.Resources.PublishManifest();
        world.Run("go('garden', nil, { 'effect/leaf.tex', 'more' })");
        // The pattern wants a progress of plain 0 first and a fraction later, which proves that
        // scripts see it grow.
        world.RunUntil(() =>
            world.Get<bool>("table.concat(log, ' '):find(' p:Downloading:0 .* p:Downloading:0%.%d+ ') ~= nil"));
        // Without this the held file would not arrive and the switch could not end.
        answer.Set();
        world.RunUntil(() => world.Get<bool>("isThere"));
    }

    [Fact]
    public void After_fifty_switches_nothing_of_the_old_scenes_is_left()
    {
        // Both scenes are visited once before anything is counted, so that what is loaded once and
        // kept does not look like a leak.
        world.Enter("'garden'");
        world.Enter("'hall'");
        var objects = Settle();
        LostMemory.AssertNone(500_000, () =>
        {
            for (var i = 0; i < 25; i++)
            {
                world.Enter("'garden'");
                world.Enter("'hall'");
            }

            // Objects may take some frames to go, so this waits before the memory is measured.
            Settle();
        });
        // Names are compared with repetitions, so a second copy of an object shows up too.
        Assert.Equal(objects, Settle());
    }

    [Fact]
    public void Effects_that_a_scene_refers_to_go_with_it()
    {
        // Whoever asks for the same effect meanwhile gets the same object.
        world.Run("go('pond')");
        EffectManager.Current.LoadEffectConfig();
        EffectManager.Current.PreloadTemplate("splash", null, EffectLoadScope.DestroyOnLoad, false);
        world.RunUntil(() => world.Get<bool>("isThere"));
        // The template is dropped while the scene still refers to the effect, which must therefore
        // stay alive.
        EffectManager.Current.ClearTemplates(all: true);
        Assert.NotNull(Splash());

        for (var visit = 0; visit < 10; visit++)
        {
            world.Enter("'hall'");
            world.Enter("'pond'");
            Assert.NotNull(Splash());
        }

        // Equal entries are merged, so this tells which kinds of object are left and not how many
        // of each.
        Assert.Equal("drop Material, drop Texture2D, fountain SceneObject, splash SceneObject", Left());
        world.Enter("'hall'");
        // Collection is repeated with frames in between, since the objects may need more than one
        // round to be let go.
        world.RunUntil(static () =>
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
            return Left() == "";
        });

        // The crate is part of the pond, so this may be called only while that scene is active.
        static SceneObject? Splash() => SceneObject.Find("crate")!.FindComponent<RippleCreator>()!.SplashEffect;

        static string Left() => string.Join(", ", Runtime.Current.Objects.All<EngineObject>()
            .Where(static left => left is not Component && left.Name is "splash" or "fountain" or "drop")
            .Select(static left => $"{left.Name} {left.GetType().Name}").Distinct().Order());
    }

    [Fact]
    public void A_scene_comes_with_its_ground_and_its_cells()
    {
        world.Enter("'hall'");
        Assert.Equal(0.5, world.Get<double>("helper:GetGroundHeight(3, -3)"));
        // Where there is no ground the height is -1, which differs from the 0.5 of the hall's
        // floor.
        Assert.Equal(-1, world.Get<double>("helper:GetGroundHeight(30, -3)"));
        Assert.Equal(Vector3.UnitY, TerrainHelper.Current.GetGroundNormal(3, -3));
        Assert.True(world.Get<bool>("nav:HasGroundAt(-6, 6) and not nav:HasGroundAt(6, -6)"));
        Assert.True(world.Get<bool>("nav:IsPointBlocked(4, 1) and not nav:IsPointBlocked(0, 0)"));

        world.Run("helper:ChangeObstacleConfig('night')");
        Assert.True(world.Get<bool>("nav:IsPointBlocked(0, 0) and not nav:IsPointBlocked(4, 1)"));
        // An unknown name must leave the night's cells in force, whereas 'nomap' brings back those
        // that block (4, 1).
        world.Run("helper:ChangeObstacleConfig('unknown')");
        Assert.True(world.Get<bool>("nav:IsPointBlocked(0, 0)"));
        world.Run("helper:ChangeObstacleConfig('nomap')");
        Assert.True(world.Get<bool>("nav:IsPointBlocked(4, 1)"));
    }

    [Fact]
    public void A_hero_walks_around_what_a_script_puts_in_its_way()
    {
        world.Enter("'hall'");
        // walkTo only asks for a route; move returns false until the answer comes, nothing while
        // walking, and true once no piece is left. A route that was not found is empty and also
        // gives true, which the step counts below would reveal. Cell y lies at z = -y, and half a
        // cell is added before rounding down because whole numbers are the middles of cells.
        world.Run("""
            nav:InitRegions({}, {}, {})
            hero, place = Engine.SceneObject.New('hero'), Vector2.New(1, 5)

            -- Over a route of straight pieces, a quarter of a cell at a time; a new route may replace it on the way.
            function walkTo(x, y)
                route = nil
                nav:FindPathAsync(place, Vector2.New(x, y), 0, function(found, segments, count)
                    route, steps = {}, 0
                    for i = 0, count - 1 do route[i + 1] = segments:Get(i).endPos end
                end)
            end

            function move()
                if not route or #route == 0 then return route ~= nil end
                local x, y = route[1].x - place.x, route[1].y - place.y
                local far = math.sqrt(x * x + y * y)
                if far <= 0.25 then
                    place = table.remove(route, 1)
                else
                    place = Vector2.New(place.x + x / far / 4, place.y + y / far / 4)
                end
                steps = steps + 1
                ClientUtil.SetPosition(hero, place.x, helper:GetGroundHeight(place.x, -place.y), -place.y)
                -- Ways lead from cell to cell and may cut a corner.
                assert(not nav:IsPointBlocked(math.floor(place.x + 0.5), math.floor(place.y + 0.5)), 'the hero ran into something')
            end
            """);
        // Seven cells at a quarter of a cell per step take about 28 steps.
        Assert.InRange(Walk(8, 5), 26, 32);

        world.Run("nav:SetDynamicObstacle(Vector2.New(5, 0), Vector2.New(5, 9), true)");
        // The wall covers x = 5 from y = 0 to 9, so the way back has to go around its end and
        // takes far more than 28 steps.
        Assert.InRange(Walk(1, 5), 45, 70);

        world.Run("nav:SetDynamicObstacle(Vector2.New(5, 0), Vector2.New(5, 9), false)");
        Assert.InRange(Walk(8, 5), 26, 32);
        Assert.Equal(new Vector3(8, 0.5f, -5), SceneObject.Find("hero")!.Transform.Position);
    }

    [Fact]
    public void Errors_of_scripts_do_not_stop_a_switch_and_are_told_once()
    {
        EngineEar.Expect("oops");
        // Each function handed over fails, including the one that is told the stages, so nobody
        // ends this switch. The test ends it itself further down.
        world.Run("""
            local function fail() error('oops') end
            helper:ChangeSceneSimple('hall', 'hall', Vector3.New(0, 0, 0), fail,
                function() helper:DownloadSceneResources(fail) fail() end, fail, fail)
            """);
        // The cell (0, 0) becomes free only when the hall's own cells are in place, so this waits
        // for more than the scene's name.
        world.RunUntil(() => Scenes.ActiveName == "hall" && !world.Get<bool>("nav:IsPointBlocked(0, 0)"));
        // Ending twice must do no harm.
        world.Run("helper:EndSceneChange() helper:EndSceneChange()");
        Assert.False(world.Get<bool>("helper:IsChangingScene()"));
        // The frame function fails again in later frames, but one line has to be enough.
        Assert.Single(EngineEar.Lines, static line => line.Text.StartsWith("The frame function of a scene switch failed: "));
        // Without functions to call the switch is refused with an error and must not count as
        // begun.
        Assert.Throws<LuaScriptError>(
            () => world.Run("helper:ChangeSceneSimple('hall', 'hall', Vector3.New(0, 0, 0), nil, nil, nil)"));
        Assert.False(world.Get<bool>("helper:IsChangingScene()"));
    }

    [Fact]
    public void What_fails_leaves_the_switch_waiting_for_the_next_one()
    {
        world.Resources.Web.Fault = static request => request.Path.Contains("leaf") ? new WebFault { Status = 500 } : null;
        world.Run("go('garden', nil, { 'effect/leaf.tex' })");
        // The entry before the last is looked at because a frame is logged after the failure.
        world.RunUntil(() => world.Get<bool>("log[#log - 1] == 't:DownloadFailed'"));
        world.Run("go('../../cellar') log = {} go('cellar')");
        for (var i = 0; i < 30; i++)
            SceneWorld.Step();
        // The log was emptied before the last go, so this is all that 'cellar' caused in 30
        // frames: a failure told once or twice, then silence.
        Assert.Matches(
            "^p:ChangeScene t:ChangeScene (frame )?t:DownloadFailed (frame )?(t:DownloadFailed frame)?$",
            world.Get<string>("taken()"));

        world.Run("go('hall', 'unknown')");
        world.RunUntil(() => world.Get<bool>("log[#log - 1] == 't:DownloadFailed'"));

        world.Resources.Web.Fault = null;
        // Nobody ended the failed switches, and a new one must still run to its end.
        Assert.EndsWith("p:FinishSceneLoad done:true", world.Enter("'garden'"));
    }

    [Fact]
    public void The_sample_game_tries_again_and_shows_how_far_it_is()
    {
        var script = File.ReadAllText(Path.Combine(SourceFolderOfTests(), "../../../game/scripts/world/place.lua"));
        world.Resources.Web.Fault = static _ => new WebFault { Status = 500 };
        // The script file returns a table, so it is wrapped in a function whose result becomes the
        // global place.
        world.Run($"place = (function() {script} end)()");
        world.Run("""
            failures = 0
            place.onFailure = function() failures = failures + 1 end
            place.Enter('garden', function() isThere = true end, function(now, text) part, shown = now, text end)
            """);
        world.RunUntil(() => world.Get<bool>("shown == 'Cannot download: no network or full disk'"));

        // The line goes dead within the scene's file, and what has come of it is lost.
        DownloadManager.Timeout.Value = 1;
        // The answer stops after 40,000 bytes, so the progress gets stuck partway until the
        // timeout gives up on it.
        world.Resources.Web.Fault = request =>
            request.Path.EndsWith("garden.ab", StringComparison.Ordinal) ? new WebFault { StallAfter = 40_000 } : null;
        RunUntil("shown == 'Downloading' and part > 0.3 and part < 0.9");
        // Later failures during the same wait are not reported again.
        Assert.Equal(1, world.Get<int>("failures"));
        world.Resources.Web.Fault = null;
        RunUntil("isThere and place.name == 'garden'");
        Assert.True(world.Get<bool>("part <= 1"));

        // No game loop runs here, so the script's Update is called by hand before each look, with
        // 0.1 as the time passed.
        void RunUntil(string isSo) => world.RunUntil(() =>
        {
            world.Run("if place.isChanging then place.Update(0.1) end");
            return world.Get<bool>(isSo);
        });
    }

    [Fact]
    public void A_new_switch_overtakes_the_old_one_at_any_moment()
    {
        // The second switch comes 0 to 24 frames after the first and so meets it in different
        // stages.
        for (var frames = 0; frames < 25; frames++)
        {
            world.Run("go('garden', nil, { 'effect/leaf.tex' })");
            for (var i = 0; i < frames; i++)
                SceneWorld.Step();
            Assert.EndsWith("p:FinishSceneLoad done:true", world.Enter("'hall'"));
            Assert.Equal("hall", Scenes.ActiveName);
            Assert.True(world.Get<bool>("nav:IsPointBlocked(4, 1)"));
        }

        // Here the new switch starts inside a stage callback of the old one. The hall's switch
        // passes nothing that sets isThere, so waiting for it means waiting for the garden.
        world.Run("""
            isThere = false
            helper:ChangeSceneSimple('hall', 'hall', Vector3.New(0, 0, 0), nil, nil, function() go('garden') end, nil)
            """);
        world.RunUntil(() => world.Get<bool>("isThere"));
        Assert.Equal("garden", Scenes.ActiveName);

        // The end of one switch may be the beginning of the next.
        world.Run("""
            isThere = false
            helper:ChangeSceneSimple('hall', 'hall', Vector3.New(0, 0, 0), nil,
                function() helper:DownloadSceneResources(function() go('garden') end) end,
                function(stage) if stage == 'FinishSceneLoad' then helper:EndSceneChange() end end, nil)
            """);
        world.RunUntil(() => world.Get<bool>("isThere"));
        Assert.Equal("garden", Scenes.ActiveName);

        // Whoever asks for the resources too early is served in time.
        world.Run("isThere = false go('hall') helper:DownloadSceneResources(nil)");
        world.RunUntil(() => world.Get<bool>("isThere"));
    }

    [Fact]
    public void Everybody_who_asked_for_a_level_hears_once_how_it_went()
    {
        DownloadManager.Current.SetDownloadLimits(2, 1, 0);
        world.Run("""
            function level(wanted) helper:DownloadLevel(wanted, function(now, ok) note(wanted, now, ok) end) end
            level(5)
            helper:AddLevelDownloadEntry('some.ab', 0)
            """);
        // With nothing to be had the answer comes during the call itself, without a frame: level 0
        // and no success.
        Assert.Equal("5:0:0", world.Get<string>("taken()"));

        world.Resources.Web.Fault = static request => request.Path.Contains("leaf") ? new WebFault { Status = 500 } : null;
        world.Run("level(5)");
        // taken() also empties the log, so one entry means that the new request has been answered.
        world.RunUntil(() => world.Get<bool>("#log == 1"));
        Assert.Equal("5:0:0", world.Get<string>("taken()"));

        world.Resources.Web.Fault = null;
        // Both requests are answered with 7, the level reached in the end. Level 6 is then covered
        // already and gets its answer without waiting.
        world.Run("level(5) level(7)");
        world.RunUntil(() => world.Get<bool>("#log == 2"));
        world.Run("level(6)");
        Assert.Equal("5:7:1 7:7:1 6:7:1", world.Get<string>("taken()"));
        world.Run("level(8) helper:DownloadLevelInBackground(2)");
        world.RunUntil(() => world.Get<bool>("#log == 1"));
        Assert.Equal("8:8:1", world.Get<string>("taken()"));
        Assert.False(world.Resources.Index.NeedsDownload("/res/scene/garden.ab"));
    }

    /// <summary>How many steps the way takes.</summary>
    int Walk(int x, int y)
    {
        // The condition is what moves the hero: each time RunUntil checks it, move() takes one
        // step.
        world.Run($"walkTo({x}, {y})");
        world.RunUntil(() => world.Get<bool>("move() == true"));
        return world.Get<int>("steps");
    }

    /// <summary>
    /// The compiler fills in the path of this source file, so the game's folder is found wherever
    /// the tests are run from.
    /// </summary>
    static string SourceFolderOfTests([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;

    /// <returns>All objects that are there.</returns>
    static string Settle()
    {
        // The frames let objects that are about to be destroyed go first. Sorting makes two
        // results comparable, whatever the order of the objects.
        for (var i = 0; i < 20; i++)
            SceneWorld.Step();
        return string.Join(' ', SceneWorld.Objects.Select(static target => target.Name).Order());
    }
}
