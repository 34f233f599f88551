/*
 * Checks how pictures behave while shaders are still new: on the screen they appear one by one
 * over several frames, whereas a texture target gets them at once. Show places three quads in a
 * row and Paint gives each a shader text of its own; FramesUntilComplete then steps the engine and
 * records how many quads CountIn finds after each frame. The time allowance in FirstSight.Current
 * is set to zero so that the steps are as small as possible.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class FirstSightTests(EngineThread engine)
{
    [Fact]
    public void On_the_screen_new_shaders_come_one_after_another_and_in_other_pictures_at_once() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (32, 32);
        FirstSight.Current.Milliseconds = 0;
        var camera = Scenery.Camera();
        Show("screen");
        // Distinct drops repeated counts and the prepended 0 covers a first frame that already
        // shows one quad. Counts such as 0, 1, 1, 2, 3 pass, but a jump from 1 to 3 fails.
        Assert.Equal([0, 1, 2, 3], FramesUntilComplete().Prepend(0).Distinct());

        Show("texture");
        camera.TargetTexture = Scenery.Target();
        Runtime.Current.Step();
        Assert.Equal((3, true), (CountIn(camera.TargetTexture), FirstSight.Current.IsComplete));
    });

    [Fact]
    public void What_the_screen_shows_stays_there_when_its_shader_changes() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (32, 32);
        FirstSight.Current.Milliseconds = 0;
        Scenery.Camera();
        var quads = Show("seen");
        Assert.Equal(3, FramesUntilComplete()[^1]);
        for (var change = 0; change < 3; change++)
        {
            Paint(quads, $"changed {change}");
            Runtime.Current.Step();
            // One frame after the change all three must still show, with no gap while the new
            // shaders wait.
            Assert.Equal(3, CountIn(null));
        }

        // What comes back into the picture is as good as new.
        MoveBy(100);
        // The quads get their new shaders out of view, so on return they have no earlier picture
        // to keep and must appear one by one again.
        Paint(quads, "away");
        Runtime.Current.Step();
        MoveBy(-100);
        Assert.Equal([0, 1, 2, 3], FramesUntilComplete().Prepend(0).Distinct());

        void MoveBy(float distance) => Array.ForEach(quads, quad => quad.Transform.Position += new Vector3(distance, 0, 0));
    });

    [Fact]
    public void What_is_new_while_nobody_looks_is_ready_when_somebody_does() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (32, 32);
        FirstSight.Current.Milliseconds = 0;
        Scenery.Camera();
        Runtime.Current.Step();
        Runtime.Current.Rendering.IsLookedAt = false;
        Show("hidden");
        // Preparation has to go on at the same pace although IsLookedAt is false.
        Assert.Equal([0, 1, 2, 3], FramesUntilComplete().Prepend(0).Distinct());
        Assert.Equal(3, CountIn(null));
    });

    static MeshRenderer[] Show(string name)
    {
        MeshRenderer[] quads = [.. Enumerable.Range(-1, 3).Select(static x => Scenery.Quad(Colour.White, new Vector3(x, 0, 0)))];
        Paint(quads, name);
        return quads;
    }

    static void Paint(MeshRenderer[] quads, string name)
    {
        // Name and index go into a comment inside the shader, which makes each text different and
        // therefore new.
        for (var i = 0; i < quads.Length; i++)
            quads[i].SharedMaterial = new Material(Shader.Read($$"""
                [shader Test/New]
                [pass 0]
                [vertex]
                void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
                [fragment]
                void main() { oColour = vec4(1); } // {{name}} {{i}}
                """, "new"));
    }

    /// <summary>How many are on the screen in each.</summary>
    static List<int> FramesUntilComplete()
    {
        // At least one frame is run, and after 20 the loop gives up, so a stall fails the
        // assertion instead of hanging.
        var seen = new List<int>();
        do
        {
            Runtime.Current.Step();
            seen.Add(CountIn(null));
        }
        while (!FirstSight.Current.IsComplete && seen.Count < 20);
        return seen;
    }

    /// <summary>
    /// With 8 pixels to the unit and the middle at 16, quads at x = -1, 0 and 1 are centred on
    /// columns 8, 16 and 24.
    /// </summary>
    static int CountIn(RenderTexture? picture) =>
        Enumerable.Range(1, 3).Count(place => Scenery.PixelOf(picture, place * 8, 16).R > 0);
}
