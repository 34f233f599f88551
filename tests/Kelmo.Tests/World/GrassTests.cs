/*
 * Checks the scattered grass through the scripts that use it and through the meshes it leaves in
 * the engine. Scripts spawn tufts and set targets for cells, world.Frames lets time pass, and
 * Strengths reads the outcome back from the vertices of the patches. The test bodies run inside
 * engine.Run, and the patches are counted across the whole runtime, so tufts of a second scatter
 * count too.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class GrassTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    [Fact]
    public void A_cell_bends_quickly_and_comes_slowly_to_rest() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        world.Run("""
            grass = CellQuadScatter.Instance()
            grass:Clear()
            grass:Spawn(Vector3.New(2.5, 0, -3.5))
            grass:Spawn(Vector3.New(9, 0, -3.5))
            """);
        world.Frames(1);
        // Untouched tufts stand at 0.99, which is the value the second one must keep throughout.
        Assert.Equal([0.99f, 0.99f], Strengths());
        // The first tuft, at x 2.5 and z -3.5, answers to cell 2, 4. The other two targets name
        // cells without a tuft, one of them negative, and must change nothing.
        world.Run("grass:SetCellTarget(2, 4, 1) grass:SetCellTarget(-70, 4, 1) grass:SetCellTarget(9, 5, 1)");
        // Bending adds 0.4 a frame for three frames, 0.99 to 2.19, then the tuft falls back by
        // 0.04 a frame.
        foreach (var expected in new[] { 1.39f, 1.79f, 2.19f, 2.15f, 2.11f })
        {
            world.Frames(1);
            Assert.Equal([expected, 0.99f], Strengths());
        }

        // A script's own step is one more.
        world.Run("grass:SetCellTarget(2, 4, 0.5) grass:Update()");
        world.Frames(1);
        // Two steps of 0.04 from 2.11, one by the script and one by the frame. The weaker target
        // of 0.5 does not lift the tuft again.
        Assert.Equal(2.03f, Strengths()[0]);
        world.Frames(40);
        var rest = Strengths()[0];
        // Falling on at 0.04, forty frames would lead to 0.43, so the tuft must have stopped near
        // its start value.
        Assert.InRange(rest, 0.95f, 1);
        world.Frames(5);
        Assert.Equal(rest, Strengths()[0]);
        // Patches at rest switch themselves off.
        Assert.All(Runtime.Current.Objects.All<QuadPatch>(), static patch => Assert.False(patch.Enabled));
    });

    [Fact]
    public void Tufts_stand_near_their_places_until_they_are_cleared() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        world.Run("""
            grass, other = CellQuadScatter.Instance(), CellQuadScatter.New()
            other:Spawn(Vector3.New(100, 5, 100))
            grass:Clear()
            """);
        var pictures = new EntityPictures(160, 90, new(50, 8, -35), new(50, 5, -20));
        var bare = pictures.Take();
        world.Run("for x = 0, 99 do grass:Spawn(Vector3.New(x, 5, -20)) end");
        world.Frames(1);
        Assert.True(pictures.Take().Zip(bare).Count(static pixel => pixel.First != pixel.Second) > 200);
        // One hundred tufts of this scatter and the one that the other scatter still holds.
        Assert.Equal(101, Strengths().Length);
        Assert.All(Runtime.Current.Objects.All<QuadPatch>(), static patch =>
        {
            var bounds = patch.FindComponent<Renderer>()!.Bounds;
            Assert.True(bounds.Min.Y > 3.5f && bounds.Max.Y < 8 && bounds.Size.X < 16 + 5);
        });
        // Not a number, endless and far too large coordinates must raise a script error instead of
        // leaving a tuft.
        foreach (var place in new[] { "0 / 0, 0, 0", "0, 0 / 0, 0", "3e9, 0, 0", "0, 0, -1 / 0" })
            world.Run($"assert(not pcall(grass.Spawn, grass, Vector3.New({place})))");
        world.Run("grass:Clear()");
        Assert.Single(Strengths());
        Assert.Equal(bare, pictures.Take());
        world.Run("other:Clear() other:Spawn(Vector3.New(0, 0, 0))");
        // Destroys the patch behind the scatter's back. Setting a target, updating and spawning
        // must all cope with that, and the new tuft must be the only one.
        EngineObject.DestroyNow(Runtime.Current.Objects.All<QuadPatch>().Single().SceneObject);
        world.Run("other:SetCellTarget(0, 0, 1) other:Update() other:Spawn(Vector3.New(0, 0, 0))");
        world.Frames(1);
        Assert.Single(Strengths());
        CellQuadScatter.Current.Dispose();
        Assert.Empty(Runtime.Current.Objects.All<QuadPatch>());
    });

    /// <summary>As the shader sees them, one a tuft, oldest first.</summary>
    static float[] Strengths() => [.. Runtime.Current.Objects.All<QuadPatch>()
        .Select(static patch => patch.FindComponent<MeshFilter>()!.SharedMesh!)
        .SelectMany(static mesh => mesh.GetUvs(2).Where(static (_, corner) => corner % 4 == 3))
        .Select(static uv => MathF.Round(uv.X, 3))];
}
