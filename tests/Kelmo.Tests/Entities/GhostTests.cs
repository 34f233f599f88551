/*
 * Checks the fading copies that a moving or striking entity leaves behind: how many show, where
 * they stand, what they contain and that they go away. Each test runs its whole body through
 * EngineThread.Run, where Begin makes a world with a hero and a chest. Scripts then start one of
 * two effects, the motion ghost in Dash or the skill ghost in Strike, and frames are stepped. The
 * results are read from the children of the scene object named Ghosts, and some tests also take
 * pictures.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>
/// The world is made and disposed inside engine.Run, not kept in a field, so its whole life passes
/// where the engine runs.
/// </summary>
[Collection("Engine")]
public sealed class GhostTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    const string Dash = "hero:SetMotionGhost(true, Colour.New(0.3, 0.6, 1, 1), 0.08, 5, 1)";
    const string Strike = "hero:PlayAnimation('attack', 1, 0, 0) hero:StartSkillGhost(0.75, 3, 1, 0.4, 0.1, 0.9)";

    [Fact]
    public void A_dashing_hero_leaves_copies_that_fade() => engine.Run(() =>
    {
        using var world = Begin();
        var pictures = new EntityPictures(400, 200, new(1.5f, 1.8f, -6), new(1.5f, 0.7f, 0));
        world.Run("hero:SetMoveDirection(Vector3.New(1, 0, 0)) hero:PlayAnimation('run', 2, 0, 0) " + Dash);
        // Starting the effect makes no copy by itself. The first can come only with a frame.
        Assert.Equal(0, ShownGhosts);
        var most = 0;
        for (var i = 0; i < 40; i++)
        {
            world.Run("hero:MoveBy(Vector3.New(0.09, 0, 0))");
            world.Frames(1);
            most = Math.Max(most, ShownGhosts);
        }

        // Five is the fourth argument of SetMotionGhost in Dash. Reaching exactly this number
        // shows that the limit is both used and kept.
        Assert.Equal(5, most);
        pictures.Take(Path.Combine(AppContext.BaseDirectory, "dash.png"));
        world.Run("hero:StopMotionGhost()");
        // Stopping hides the copies at once, while their objects may take some frames more to
        // leave the parent.
        Assert.Equal(0, ShownGhosts);
        world.Frames(60);
        Assert.Equal(0, Ghosts.ChildCount);
    });

    [Fact]
    public void A_strike_lays_a_row_of_poses() => engine.Run(() =>
    {
        using var world = Begin();
        var pictures = new EntityPictures(400, 200, new(1.5f, 1.8f, -6), new(1.5f, 0.7f, 0));
        world.Run("hero:SetMoveDirection(Vector3.New(1, 0, 0)) " + Strike);
        world.Frames(1);
        // Five frames at 50 a second are 0.1 seconds, the fifth argument in Strike, so each pass
        // shows one copy more. The second 3 shows that the row ends there.
        foreach (var expected in (int[])[1, 2, 3, 3])
        {
            Assert.Equal(expected, ShownGhosts);
            world.Frames(5);
        }

        pictures.Take(Path.Combine(AppContext.BaseDirectory, "strike.png"));
        // The copies stand 0.9 apart, the last argument in Strike, along the direction of x. Poses
        // shift the centre of the bounds, but the tolerance of 0.4 is less than half a step, so no
        // copy can pass for its neighbour.
        Assert.Equal([0.9f, 1.8f, 2.7f], GhostPlaces(), (a, b) => MathF.Abs(a - b) < 0.4f);
        world.Frames(40);
        Assert.Equal(0, Ghosts.ChildCount);
    });

    [Theory]
    [InlineData(Dash)]
    [InlineData(Strike)]
    public void Ghosts_do_not_have_what_scripts_leave_out(string start) => engine.Run(() =>
    {
        using var world = Begin();
        // Without a cape on the hero the comparison below would mean nothing.
        Assert.Contains("m_hero_cape", world.ModelOf("hero").ComponentsBelow<SkinnedMeshRenderer>().Select(static skin => skin.Name));
        var counts = new List<int>();
        foreach (var names in (string[])["'bind_head'", "'bind_head', 'm_hero_cape'"])
        {
            // The odd braces put a plain { and } into the script, giving for example
            // AttachNodeNames = { 'bind_head' }.
            world.Run($"GameDefines.AttachNodeNames = {"{"} {names} {"}"} {start}");
            world.Frames(12);
            counts.Add(Ghosts.GetChild(Ghosts.ChildCount - 1).SceneObject.ComponentsBelow<SkinnedMeshRenderer>(true).Length);
            world.Run("hero:StopMotionGhost()");
            // Lets the old copies go, so that the next pass counts a copy made with the new names.
            world.Frames(60);
        }

        // The lists differ only by the cape, so the second copy must have exactly one renderer
        // fewer.
        Assert.Equal(counts[0] - 1, counts[1]);
    });

    [Theory]
    [InlineData(Dash)]
    [InlineData("hero:PlayAnimation('idle', 1, 0, 0) hero:StartSkillGhost(0.75, 1, 1, 0.4, 0, 0.9)")]
    public void Who_has_arms_and_head_of_their_own_leaves_them_too(string start) => engine.Run(() =>
    {
        using var world = Begin("knight");
        world.Run(start);
        world.Frames(12);
        Assert.Equal(5, Ghosts.GetChild(0).SceneObject.ComponentsBelow<SkinnedMeshRenderer>().Length);
    });

    /// <summary>Games let a character have all its hats, and switch on the one that it wears.</summary>
    [Theory]
    [InlineData(Dash)]
    [InlineData("hero:PlayAnimation('idle', 1, 0, 0) hero:StartSkillGhost(0.75, 3, 1, 0.4, 0, 0.9)")]
    public void What_a_body_lacks_its_ghosts_lack_too(string start) => engine.Run(() =>
    {
        var looks = new List<Colour32[]>();
        // The knight keeps his arm, has it switched off, or has it destroyed. Each pass begins a
        // new world, so nothing but the arm differs.
        foreach (var change in (string[])["", "arm:SetActive(false)", "Engine.EngineObject.DestroyNow(arm)"])
        {
            using var world = Begin("knight");
            var pictures = new EntityPictures(160, 80, new(1.5f, 1.8f, -6), new(1.5f, 0.7f, 0));
            world.Run($"arm = hero:FindBone('arm_l').SceneObject hero:SetMoveDirection(Vector3.New(0.8, 0, -0.6)) {change}");
            world.Run(start);
            for (var i = 0; i < 24; i++)
            {
                world.Run("hero:MoveBy(Vector3.New(0.05, 0, 0))");
                world.Frames(1);
            }

            looks.Add(pictures.Take(Path.Combine(AppContext.BaseDirectory, $"lacks{looks.Count}.png")));
        }

        // First makes sure that the arm can be seen in the picture at all, as otherwise the
        // equality below would prove nothing. Then a hidden arm must look the same, pixel for
        // pixel, as one that isn't there.
        Assert.NotEqual(looks[0], looks[1]);
        Assert.Equal(looks[1], looks[2]);
    });

    /// <summary>Whatever happens to the model, nothing of it stays behind; wrong numbers cost a log line.</summary>
    [Theory]
    [InlineData(Dash + Strike, "hero:Release()")]
    [InlineData(Dash + Strike, "hero:InitFromTemplate(hero:GetManagerId(), nil)")]
    [InlineData(Dash, "hero:SetHidden(true)")]
    [InlineData("hero:PlayAnimation('attack', 1, 0, 0) hero:StartSkillGhost(1, 3, 9, 1, 0, 1)", "hero:SetHidden(true)")]
    [InlineData("hero:SetMotionGhost(false, Colour.New(1, 1, 1, 1), 0.1, 0, 1) hero:StartSkillGhost(1, 0, 1, 1, 0, 1)", "")]
    [InlineData("hero:SetMotionGhost(false, Colour.New(1, 1, 1, 1), 0.1, -1, 1) hero:StartSkillGhost(1, -1, 1, 1, 0, 1)", "")]
    [InlineData("hero:SetMotionGhost(false, Colour.New(1, 1, 1, 1), 0, 10000, 0/0)", "hero:StopMotionGhost()")]
    [InlineData("hero:PlayAnimation('attack', 1, 0, 0) hero:StartSkillGhost(1, 10000, 0/0, 1, 0, 1)", "")]
    [InlineData("chest:SetMotionGhost(false, Colour.New(1, 1, 1, 1), 0.1, 3, 1) chest:StartSkillGhost(1, 3, 1, 1, 0, 1)", "")]
    [InlineData("Engine.EngineObject.DestroyNow(hero:FindBone('bind_hand_l').SceneObject)" + Dash + Strike, "hero:Release()")]
    public void No_copy_stays_behind(string start, string end) => engine.Run(() =>
    {
        using var world = Begin();
        // The cases include counts of 0, -1 and 10000, NaN, a chest instead of a character and a
        // hero who lacks a hand bone. Joined scripts need no space between them, since Lua ends a
        // statement at the closing bracket.
        world.Run(start);
        world.Frames(20);
        world.Run(end);
        // Where end is empty, the copies have to go by themselves within these 50 frames, one
        // second in all.
        world.Frames(30);
        Assert.Equal(0, ShownGhosts);
    });

    [Fact]
    public void Many_dashes_leave_nothing() => engine.Run(() =>
    {
        using var world = Begin();
        var level = 0;
        for (var i = 0; i < Endurance.Choose(100, 1000); i++)
        {
            world.Run(Dash + Strike);
            world.Frames(12);
            world.Run("hero:StopMotionGhost()");
            // The level is taken after eleven rounds, at the same point of a round as the final
            // count, so copies still on their way out weigh the same in both.
            if (i == 10)
                level = Runtime.Current.Objects.All(typeof(SceneObject)).Count;
        }

        Assert.InRange(Runtime.Current.Objects.All(typeof(SceneObject)).Count, 0, level);
    });

    static Transform Ghosts => SceneObject.Find("Ghosts")!.Transform;

    /// <summary>
    /// Copies that are switched off may still be children, so this can be lower than ChildCount.
    /// </summary>
    static int ShownGhosts => Enumerable.Range(0, Ghosts.ChildCount).Count(static i => Ghosts.GetChild(i).SceneObject.Active);

    static IEnumerable<float> GhostPlaces() => Enumerable.Range(0, Ghosts.ChildCount)
        .Select(static i => Ghosts.GetChild(i).SceneObject.FindComponentBelow<SkinnedMeshRenderer>()!.Bounds.Centre.X);

    EntityWorld Begin(string model = "hero")
    {
        var world = new EntityWorld(game);
        // Read only for its effect, before the tests look for the Ghosts object, which the
        // property above takes to exist.
        _ = ObjectParkingRoots.Current;
        world.Run($"hero, chest = spawn('{model}'), spawn('chest', 5)");
        world.RunUntil("#ready == 2");
        // Moves the chest far behind the hero, as both start in the same place.
        world.Run("chest:SetPositionXYZ(0, 0, 20)");
        return world;
    }
}
