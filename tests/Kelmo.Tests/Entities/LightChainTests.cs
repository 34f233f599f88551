/*
 * Checks a chain of lamps that a Lua call hangs on the bones of a hero, with lines between them.
 * Begin makes a fresh world with the effects, the hero and a Lua helper named chain; a test then
 * runs Lua, lets frames pass and looks at the scene. Lamps and DrawnLines read the result from the
 * live particle systems and line renderers, not from the hero, so leftovers show up as well.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class LightChainTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    /// <summary>
    /// Has no state of its own: it needs the global function chain that Begin defines. Two of them
    /// may be joined without a space, as Lua ends the first call at its bracket.
    /// </summary>
    const string Start = "chain('foot_l#hand_l#head#hand_r#foot_r', 1)";

    [Fact]
    public void Lights_are_lit_one_after_the_other_and_joined() => engine.Run(() =>
    {
        using var world = Begin();
        world.Run(Start);
        world.Frames(40);
        Assert.Equal("lamp_lit lamp_next lamp_dark lamp_dark lamp_dark", Lamps());
        Assert.Equal(1, DrawnLines());

        // Three steps within one frame; the last one counts. Step 3 lights three lamps, the fourth
        // is next, and the three lines reach as far as that one.
        world.Run("hero:SetGenGuLightStep(0) hero:SetGenGuLightStep(1) hero:SetGenGuLightStep(3)");
        world.Frames(10);
        Assert.Equal("lamp_lit lamp_lit lamp_lit lamp_next lamp_dark", Lamps());
        Assert.Equal(3, DrawnLines());

        // Far more than the five lamps there are, so all are lit and none is next.
        world.Run("hero:SetGenGuLightStep(10000)");
        world.Frames(40);
        Assert.Equal("lamp_lit lamp_lit lamp_lit lamp_lit lamp_lit", Lamps());
        world.Run("hero:PlayAnimation('wave', 2, 0, 0.4) hero:SetPositionXYZ(0.3, 0, 0)");
        world.Frames(1);
        // The hero has moved and is in the middle of a wave, so a line that kept its old points
        // would no longer start at its parent.
        foreach (var line in Lines())
            Assert.Equal(line.Transform.Parent!.Position, line.GetPoint(0));
    });

    [Theory]
    [InlineData(Start, "hero:DestroyGenGuLight() hero:SetGenGuLightStep(2)")]
    [InlineData(Start, "hero:RemoveAllEffects()")]
    [InlineData(Start, "hero:Release()")]
    [InlineData(Start, "hero:InitFromTemplate(hero:GetManagerId(), nil)")]
    [InlineData(Start + Start, "hero:DestroyGenGuLight()")]
    [InlineData("chain('head', -3) hero:SetGenGuLightStep(-2)", "hero:DestroyGenGuLight()")]
    [InlineData("chain('', 0) chain('nowhere#nobody', 0) chain('head', -1)", "")]
    [InlineData("hero:StartGenGuLight('head', 'lamp_dark', '', 'lamp_next', 'brief', 'thread', 1, 0, 1)", "")]
    public void Nothing_of_a_chain_stays_behind(string start, string end) => engine.Run(() =>
    {
        // The rows end a chain in different ways, or start one that has nothing to show, in which
        // case the second script is empty. All have to come to the same empty scene.
        using var world = Begin();
        world.Run(start);
        world.Frames(20);
        world.Run(end);
        world.Frames(2);
        Assert.Equal("", Lamps());
        Assert.Equal(0, DrawnLines());
        Assert.Null(SceneObject.Find("Lines of a chain"));
    });

    /// <summary>A bone that is missing, or named twice, and links without a line.</summary>
    [Theory]
    [InlineData("chain('foot_l#nobody#head#head#hand_r', 5)", "lamp_lit lamp_lit lamp_lit lamp_lit", 2)]
    [InlineData("chain('foot_l#head#hand_r', 3, 'brief')", "lamp_lit lamp_lit lamp_lit", 0)]
    public void What_is_wrong_does_not_stop_the_rest(string start, string lamps, int lines) => engine.Run(() =>
    {
        using var world = Begin();
        world.Run(start);
        world.Frames(40);
        Assert.Equal(lamps, Lamps());
        Assert.Equal(lines, DrawnLines());
    });

    /// <summary>
    /// A line counts when it is active and has exactly two points, so a renderer that exists
    /// without being drawn is left out.
    /// </summary>
    static IEnumerable<LineRenderer> Lines() =>
        Runtime.Current.Objects.All<LineRenderer>().Where(static line => line.SceneObject.Active && line.PointCount == 2);

    static int DrawnLines() => Lines().Count();

    /// <summary>In the order in which the steps got them at last.</summary>
    static string Lamps() => string.Join(' ', Runtime.Current.Objects.All<ParticleSystem>()
        .Where(static lamp => lamp.SceneObject.Active && lamp.Name.Contains("lamp"))
        .OrderBy(static lamp => Array.IndexOf(["foot_l", "hand_l", "head", "hand_r", "foot_r"], lamp.Transform.Parent!.Name))
        .Select(static lamp => lamp.Name));

    /// <summary>
    /// Hero and chain are Lua globals, because the scripts that the tests run later have to see
    /// them. The hero is waited for, as the chain hangs on bones of its model.
    /// </summary>
    EffectWorld Begin()
    {
        var world = new EffectWorld(game);
        world.Load("lamp_dark", "lamp_lit", "lamp_next", "brief", "thread");
        world.Run("""
            hero = spawn('hero')
            function chain(bones, step, link)
                hero:StartGenGuLight(bones, 'lamp_dark', 'lamp_lit', 'lamp_next', 'brief', link or 'thread', 0.03, step, 9)
            end
            """);
        world.RunUntil("#ready == 1");
        world.Run("hero:SetMoveDirection(Vector3.New(0, 0, -1))");
        return world;
    }
}
