/*
 * Measures the strip that an effect draws behind itself by the area and bounds of its mesh, which
 * hold however the strip is cut into triangles. Move shifts the effect by 0.1 a frame, and at 50
 * frames a second this gives the five metres a second. Renderer finds the strip by the name of its
 * object, and Ribbon and Area read the mesh from there.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class RibbonTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    /// <summary>One metre wide, it shows the last second of a way at five metres a second.</summary>
    [Fact]
    public void A_ribbon_lies_where_its_object_was()
    {
        world.Load("ribbon");
        var x = 0f;
        // The second round reuses the effect and must not show the way of the first.
        for (var round = 0; round < 2; round++)
        {
            world.Run("effect = play('ribbon', { PlayMode = 3 })");
            Move(100);
            Assert.Equal(5, Area(), 0.1f);
            Assert.Equal(new Vector3(5, 1, 0), Ribbon().Bounds.Size, new Near());
            Assert.Equal(x, Ribbon().Bounds.Max.X, 3);

            // Put elsewhere, it leaves no streak.
            x += 1000;
            // A strip across the jump would add up to 1000 to the area.
            Move(10);
            Assert.Equal(5, Area(), 0.2f);
            Move(60);
            Assert.Equal(5, Area(), 0.1f);

            // Standing still for 25 frames, half a second, leaves half of the way: 2.5. After 55
            // frames the whole second is over.
            world.Frames(25);
            Assert.Equal(2.5f, Area(), 0.2f);
            world.Frames(30);
            Assert.Equal(0, Area(), 0.01f);
            world.Run("effect:Release()");
            Assert.False(Renderer().Enabled);
            Assert.Equal(1, world.Effects.Cache.Count("ribbon#middle"));
        }

        void Move(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                x += 0.1f;
                world.Run($"effect:SetPositionXYZ({x}, 0, 0)");
                world.Frames(1);
            }
        }
    }

    static MeshRenderer Renderer() => SceneObject.Find("Ribbon")!.FindComponent<MeshRenderer>()!;

    static Mesh Ribbon() => Renderer().FindComponent<MeshFilter>()!.SharedMesh!;

    /// <summary>
    /// Adds up half the length of the cross product for each three indices. A mesh without
    /// triangles gives 0.
    /// </summary>
    static float Area()
    {
        var (places, triangles, area) = (Ribbon().Vertices, Ribbon().Triangles, 0f);
        for (var i = 0; i < triangles.Length; i += 3)
        {
            var corner = places[triangles[i]];
            area += Vector3.Cross(places[triangles[i + 1]] - corner, places[triangles[i + 2]] - corner).Length() / 2;
        }

        return area;
    }

    sealed class Near : IEqualityComparer<Vector3>
    {
        public bool Equals(Vector3 x, Vector3 y) => Vector3.Distance(x, y) < 0.1f;

        /// <summary>
        /// Places that differ slightly count as equal, so they must share one hash.
        /// </summary>
        public int GetHashCode(Vector3 value) => 0;
    }
}
