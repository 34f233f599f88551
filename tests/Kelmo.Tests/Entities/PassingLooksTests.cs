/*
 * Checks looks that change an entity for a time: pulses, flashes, fades, dissolves and weapon
 * trails. Most tests hold the animation still or replay it from its start, take a picture before
 * and after, and compare the pixels, so a difference comes from the look alone. Others let Lua
 * functions write to a log and compare the order of the calls, or read the blink table directly.
 * Worlds are made anew for each case, since a look that stays would spoil the next picture.
 */
using System.Runtime.CompilerServices;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class PassingLooksTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    /// <summary>
    /// Lacks the entity in front: the rows put cap: before it. The globals edge and tell come from
    /// the script at the start of the test that uses it.
    /// </summary>
    const string Crumble = "StartDissolve(0.05, 0, 1, edge, 'effect/crumble.mat.ab', tell 'end')";

    /// <summary>A row each: what is done, and whether all is as before at the end.</summary>
    static readonly (string Look, bool Passes)[] looks =
    [
        ("it:StartMaterialPulse(0.8, 1, 4)", true),
        ("it:StartColorFlash(0.8, 1, Colour.New(1, 0.2, 0.1, 1), Colour.New(0.2, 0.5, 1, 1))", true),
        ("it:StartBlink()", true),
        ("it:StartFlash(Colour.New(1, 1, 1, 1), Colour.New(0.3, 1, 0.4, 1), 2)", false),
        ("it:StartDissolve(0.025, 0, 1, Vector4.New(0.15, 1, 0.6, 0.2), 'effect/crumble.mat.ab', nil)", false),
        ("it:StartFadeOut(1, 0, 0.8, nil)", false),
        ("it:StartWaveFade(0.12, 2, 0.8, nil)", true),
        ("it:EnableHighlight(Colour.New(1, 0.9, 0.2, 1), Colour.New(1, 0.2, 0.1, 1), 1)", false),
    ];

    /// <summary>Draws a sheet with a row for each look and a column for each moment, for whoever wants to see them.</summary>
    [Fact]
    public void Looks_change_an_entity_for_a_while() => engine.Run(() =>
    {
        // The sheet has 6 columns and 8 rows of 300 by 170 pixels, thus 1800 by 1360 in all.
        const int moments = 6, width = 300, height = 170;
        var sheet = new Texture2D(moments * width, looks.Length * height);
        for (var row = 0; row < looks.Length; row++)
        {
            // A world for each row, because several looks do not pass and would still be there in
            // the next one.
            using var world = new EntityWorld(game);
            SettingsScripts.LoadSettings();
            var pictures = new EntityPictures(width, height, new(-0.4f, 1.6f, -4), new(0, 0.95f, 0));
            world.Run("all = { spawn('hero'), spawn('gloomcap', 3), spawn('stag', 8) }");
            world.RunUntil("#ready == 3");
            world.Run("""
                for i, it in ipairs(all) do
                    it:SetPositionXYZ(i * 1.4 - 2.8, 0, 0)
                    it:SetMoveDirection(Vector3.New(0.3, 0, -1))
                    it:SetAnimationSpeed(0)
                end
                """);
            // The pose is frozen by now, so this first picture is what a look that passes has to
            // come back to.
            world.Frames(2);
            var first = pictures.Take();
            world.Run($"for _, it in ipairs(all) do {looks[row].Look} end");
            for (var column = 0; column < moments; column++)
            {
                var picture = column == 0 ? first : pictures.Take();
                // Row 0 of the pixels is at the bottom, so the order is turned round to have the
                // first look on top.
                sheet.SetPixels32(column * width, (looks.Length - 1 - row) * height, width, height, picture);
                // By column 3 the look has run for 1 + 10 + 10 = 21 frames, when each of them has
                // to be visible.
                if (column == 3)
                    Assert.NotEqual(first, picture);
                world.Frames(column == 0 ? 1 : 10);
            }

            // 51 frames after the start. Looks marked false may stay, so nothing is claimed for
            // them.
            if (looks[row].Passes)
                Assert.Equal(first, pictures.Take());
        }

        File.WriteAllBytes(Path.Combine(AppContext.BaseDirectory, "looks.png"), sheet.EncodePng());
    });

    /// <summary>What is done, and which functions are called, in this order.</summary>
    [Theory]
    [InlineData(
        "hero:StartFadeOut(1, 0, 0.1, tell 'fade') stag:StartWaveFade(1, 1, 0.2, tell 'wave') cap:" + Crumble,
        "fade wave end")]
    [InlineData("hero:StartFadeOut(1, 0, 0.1, tell 'a') hero:StartFadeOut(0, 1, 0.1, tell 'b')", "b")]
    [InlineData("hero:StartFadeOut(1, 0, 0.1, function() hero:StartFadeOut(0, 1, 0.1, tell 'next') error('oops') end)", "next")]
    [InlineData(
        "hero:StartFadeOut(1, 0, 0, tell 'a') cap:StartFadeOut(1, 0, 0/0, tell 'b') stag:StartWaveFade(1, 1, -1, tell 'c')",
        "a b c")]
    [InlineData("hero:StartDissolve(0, 1, 0, edge, 'effect/crumble.mat.ab', tell 'still')", "still")]
    [InlineData("hero:StartWaveFade(1, 1, 0.1, tell 'hidden') hero:SetHidden(true)", "hidden")]
    [InlineData("hero:StartFadeOut(1, 0, 0.1, function() hero:Release() tell 'gone'() end)", "gone")]
    [InlineData("cap:" + Crumble + " cap:StartColorFlash(0.1, 1, red, red) cap:RestoreMaterials()", "end")]
    [InlineData("hero:StartFadeOut(1, 0, 0.1, tell 'no') hero:Release()", "")]
    [InlineData("hero:StartWaveFade(1, 1, 0.1, tell 'no') hero:InitFromTemplate(hero:GetManagerId(), nil)", "")]
    [InlineData("hero:StartDissolve(0.1, 0, 1, edge, 'effect/nothing.ab', tell 'no') chest:StartFadeOut(1, 0, 0, tell 'no')", "")]
    public void Functions_hear_of_an_end_that_nothing_forestalls(string looks, string called) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        // The function tell does not log at once; it returns a function that does, which the looks
        // take as their callback. The names are global, so the script of the row can use them.
        world.Run("""
            hero, cap, stag, chest = spawn('hero'), spawn('gloomcap', 3), spawn('stag', 8), spawn('chest', 5)
            log, edge, red = {}, Vector4.New(0.1, 1, 0, 0), Colour.New(1, 0, 0, 1)
            function tell(name) return function() log[#log + 1] = name end end
            """);
        world.RunUntil("#ready == 4");
        // The error is raised inside a callback while frames run, so it has to be announced before
        // the looks start.
        if (looks.Contains("error('oops')"))
            EngineEar.Expect("oops");
        world.Run(looks);
        // Long enough for the longest duration used, 0.2 seconds, and for a look that a callback
        // starts after the first one. What is missing from the log now was forestalled.
        world.Frames(30);
        Assert.Equal(called, world.Get<string>("table.concat(log, ' ')"));
    });

    /// <summary>Durations that are no numbers, or no time at all, and frames of half a second.</summary>
    [Fact]
    public void No_look_lasts_for_ever_by_mistake() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        SettingsScripts.LoadSettings();
        var pictures = new EntityPictures(160, 160, new(1, 1.5f, -4), new(0, 0.8f, 0));
        world.Run("hero, chest = spawn('hero'), spawn('chest', 5)");
        world.RunUntil("#ready == 2");
        world.Run("hero:SetAnimationSpeed(0) chest:SetPositionXYZ(1, 0, 0)");
        world.Frames(2);
        var first = pictures.Take();
        // Set after the first picture, so that loading and settling run at the usual rate and the
        // looks alone meet the long steps.
        GameClock.CaptureFrameRate = 2;
        // The looks are started on top of each other without a frame between them, so a later
        // start also has to take over from one whose duration is 0, negative or not a number. The
        // stops come last, within the same frame.
        world.Run("""
            for _, it in ipairs(ready) do
                for _, time in ipairs { 0, -1, 0/0, 0.3 } do
                    it:StartMaterialPulse(time, 1, 3)
                    it:StartColorFlash(time, 1, Colour.New(1, 0, 0, 1), Colour.New(1, 1, 0, 1))
                end
                it:StartBlink()
                it:StopMaterialPulse()
                it:StopColorFlash()
                it:StopFlash()
            end
            """);
        // At two frames a second this is 15 seconds, far beyond the longest duration of 0.3.
        world.Frames(30);
        Assert.Equal(first, pictures.Take());
    });

    /// <summary>What stands in the package, and how bright its frames are; nothing for what does not count.</summary>
    [Theory]
    [InlineData("10 20", "3 1", "1.2 2.8 3 2.8 1")]
    [InlineData("10 10 20", "3 1 2", "1.2 2.8 1 1.1 2")]
    [InlineData("5 3", "1 2", "")]
    [InlineData("5 8", "1", "")]
    [InlineData("5", "-1", "")]
    [InlineData("five", "1", "")]
    [InlineData("", "", "")]
    public void Blinks_follow_the_table_of_the_package(string frames, string values, string expected) => engine.Run(() =>
    {
        // Made for what its constructor sets up; the object itself is not used.
        _ = new Client();
        var settings = new Dictionary<string, object?> { ["BlinkFrames"] = frames, ["BlinkValues"] = values };
        SettingsTable.UseSettings(new(new Dictionary<string, IReadOnlyDictionary<string, object?>> { [""] = settings }));
        var table = BlinkTable.OfPackage();
        // Brightness starts at 1 on frame 0 and runs straight from entry to entry. With 3 at frame
        // 10, frame 1 gives 1 + 2 * 0.1 = 1.2. When a frame stands twice, the later value holds
        // from there: 1 at frame 10, then 1.1 at frame 11 on the way to 2. Tables that are refused
        // have length 0 and yield no text.
        int[] moments = table.Length > 0 ? [1, 9, 10, 11, 20] : [];
        Assert.Equal(expected, string.Join(' ', moments.Select(frame => $"{table.BrightnessAt(frame):0.##}")));
    });

    [Theory]
    [InlineData("DissolveTime_Birth", 100, true)]
    [InlineData("DissolveTime_Decease", 67, false)]
    public void A_model_may_come_and_go_by_itself(string component, int frames, bool comes) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(160, 160, new(1, 1.5f, -4), new(0, 0.8f, 0));
        // Taken before the hero is there; a model that has gone has to look exactly like this.
        var empty = pictures.Take();
        world.Run("hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        world.Run("hero:SetAnimationSpeed(0)");
        world.Frames(1);
        var whole = pictures.Take();
        world.Run($"hero:AddComponentByName('{component}', true)");
        // Half of 67 is rounded down to 33, so the second wait is 33 + 3 = 36 and the sum, 69, is
        // still past the end.
        world.Frames(frames / 2);
        var half = pictures.Take();
        Assert.NotEqual(whole, half);
        Assert.NotEqual(empty, half);
        world.Frames(frames / 2 + 3);
        Assert.Equal(comes ? whole : empty, pictures.Take());
        // A component that has done its work also has to take itself off the model.
        Assert.True(world.Get<bool>($"hero:GetModelNode():FindComponent('{component}') == nil"));
    });

    [Fact]
    public void A_blade_leaves_a_trail() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(240, 240, new(0.5f, 1.6f, -2.6f), new(0, 0.7f, 0));
        world.Run("hero, sword = spawn('hero'), spawn('sword', 7)");
        world.RunUntil("#ready == 2");
        world.Run("""
            local hand = EffectAttachInfo.New()
            hand:Set(0, 'bind_hand_r', Vector3.New(0, 0, 0))
            sword:AttachToBone(hand, hero)
            hero:SetMoveDirection(Vector3.New(0, 0, -1))
            hero:PlayAnimation('attack', 1, 0, 0)
            """);
        // The attack is played from its start before each picture and always for 16 frames, so the
        // pose is the same in all three and just the trail can differ.
        world.Frames(16);
        var without = pictures.Take();
        // Switched on twice on purpose: the single stop below has to be enough to end it.
        world.Run("hero:PlayAnimation('attack', 1, 0, 0) hero:EnableWeaponTrail() hero:EnableWeaponTrail()");
        world.Frames(16);
        Assert.NotEqual(without, pictures.Take());
        world.Run("hero:PlayAnimation('attack', 1, 0, 0) hero:StopWeaponTrail()");
        world.Frames(16);
        Assert.Equal(without, pictures.Take());
    });

    [Fact]
    public void The_trail_of_a_hidden_blade_is_hidden_too() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(240, 240, new(0.5f, 1.6f, -2.6f), new(0, 0.7f, 0));
        world.Run("hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        world.Run("hero:SetMoveDirection(Vector3.New(0, 0, -1)) hero:SetHidden(true)");
        world.Frames(1);
        // The hero is hidden already, so the picture shows the scene without him, and a trail
        // drawn on its own would stand out.
        var nobody = pictures.Take();
        world.Run("hero:PlayAnimation('attack', 1, 0, 0) hero:EnableWeaponTrail()");
        world.Frames(16);
        Assert.Equal(nobody, pictures.Take());
    });
}
