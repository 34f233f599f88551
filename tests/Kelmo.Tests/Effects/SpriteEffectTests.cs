/*
 * Plays three effects through scripts and checks, look by look, which picture each one shows.
 * CaptureFrameRate is set before loading, so that a frame stands for a fixed stretch of time and
 * the tests can count frames instead of waiting. The tile of a sheet is read from the renderer's
 * property block by Window, a single sprite from the first texture coordinate of the mesh.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class SpriteEffectTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(20, 1)]
    [InlineData(60, 1)]
    [InlineData(60, 2)]
    public void Sheets_show_the_tile_that_the_time_says(int rate, int speed)
    {
        GameClock.CaptureFrameRate = rate;
        world.Load("tiles");
        SceneObject? first = null;
        for (var round = 0; round < 2; round++)
        {
            // The nested strings put plain braces into the script, as the text itself is
            // interpolated.
            world.Run($"effect = play('tiles', {"{"} PlayMode = 3 {"}"}) effect:SetSpeed({speed})");
            world.Frames(1);
            var node = world.NodeOf("effect");
            // After Release the second round must get the same node back, so the checks below also
            // cover a node that was used before.
            Assert.True(first == null || first == node);
            first = node;
            var renderer = node.FindComponent<MeshRenderer>()!;
            Assert.False(renderer.Enabled);
            var now = 0f;
            // A tile is 0.25 wide and 0.5 high. Counted along the rows, the one at offset 0.5
            // first, these are tiles 0, 2, 5 and 7: one for each 0.1 from 0.5 on, so 1.05 falls
            // into tile 5.
            foreach (var (time, x, y) in new[] { (0.55f, 0, 0.5f), (0.75f, 0.5f, 0.5f), (1.05f, 0.25f, 0f), (1.25f, 0.75f, 0) })
            {
                // Only the time since the last check is stepped: from 0.55 to 0.75 takes 4 frames
                // at rate 20, but 6 at rate 60 with speed 2.
                world.Frames((int)MathF.Round((time - now) * rate / speed));
                now = time;
                Assert.True(renderer.Enabled);
                Assert.Equal(new Vector4(0.25f, 0.5f, x, y), Window(renderer));
            }

            world.Frames(rate);
            Assert.False(node.Active);
            world.Run("effect:Release()");
        }
    }

    [Fact]
    public void Sprites_follow_one_another_with_what_belongs_to_their_frames()
    {
        GameClock.CaptureFrameRate = 20;
        world.Load("sprites");
        for (var round = 0; round < 2; round++)
        {
            world.Run("effect = play('sprites', { PlayMode = 3 })");
            var seen = new List<string>();
            for (var i = 0; i < 10; i++)
            {
                // One frame first and then two each time keeps the looks 0.1 seconds apart and on
                // odd frames.
                world.Frames(i == 0 ? 1 : 2);
                var node = world.NodeOf("effect");
                var uvs = node.FindComponent<MeshFilter>()!.SharedMesh!.GetUvs(0);
                seen.Add($"{uvs[0].X}{(SceneObject.Find("glint") == null ? "" : "*")}");
            }

            // Two frames that appear, three that repeat; the second of these throws a spark once.
            Assert.Equal("0 0.1 0.2 0.3* 0.4* 0.2* 0.3* 0.4* 0.2* 0.3*", string.Join(' ', seen));
            Assert.Contains(Resources.FindAll(typeof(AudioSource)),
                static source => ((AudioSource)source).Clip.OrNull()?.Name == "click");
            world.Run("effect:Release()");
            // The next round expects its first look without a star, so the glint must be gone by
            // then.
            world.Frames(2);
        }
    }

    [Fact]
    public void A_sequence_repeats_its_sprites_and_itself()
    {
        GameClock.CaptureFrameRate = 20;
        world.Load("sequence");
        world.Run("effect = play('sequence', { PlayMode = 3 })");
        var seen = new List<float>();
        for (var i = 0; i < 14; i++)
        {
            world.Frames(i == 0 ? 1 : 2);
            seen.Add(world.NodeOf("effect").FindComponent<MeshFilter>()!.SharedMesh!.GetUvs(0)[0].X);
        }

        // Seven looks make one pass, in which 0.2 stays for three; the second seven show that the
        // whole starts over.
        Assert.Equal([0, 0.1f, 0.2f, 0.2f, 0.2f, 0.3f, 0.4f, 0, 0.1f, 0.2f, 0.2f, 0.2f, 0.3f, 0.4f], seen);
    }

    static Vector4 Window(Renderer renderer)
    {
        var block = new PropertyBlock();
        renderer.GetPropertyBlock(block);
        return block.GetVector("_Texture_ScaleOffset");
    }
}
