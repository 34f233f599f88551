/*
 * Checks what a camera draws, in which order and at what cost. The drawing tests set up quads
 * through Scenery, step the engine and judge by the pixels: which of two overlapping quads is on
 * top, whether equal quads share a draw, and what layers and distances hide. Two further tests
 * look behind the picture, at the memory used per frame and at the sort by key, which needs no
 * engine thread.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class OrderTests(EngineThread engine)
{
    static readonly Colour32 Red = new(255, 0, 0), Green = new(0, 255, 0);

    /// <summary>
    /// Each case lets a stronger rule overrule a weaker one: distance alone puts near on top, queue
    /// 3001 lifts far, order 5 lifts near in spite of that queue, and the layer Front lifts far in
    /// spite of that order.
    /// </summary>
    [Theory]
    [InlineData("far first", true)]
    [InlineData("queue before distance", false)]
    [InlineData("order before queue", true)]
    [InlineData("layer before order", false)]
    public void Transparent_things_cover_each_other_by_layer_order_queue_and_distance(string rule, bool isNearOnTop) =>
        engine.Run(() =>
        {
            SortingLayers.SetNames("Front");
            var target = Scenery.Target();
            Scenery.Camera(target);
            var near = Scenery.Quad(Red, new Vector3(0, 0, -1), "Unlit Transparent");
            var far = Scenery.Quad(Green, new Vector3(0, 0, 1), "Unlit Transparent");
            far.SharedMaterial!.RenderQueue = rule == "far first" ? -1 : 3001;
            near.SortingOrder = rule is "far first" or "queue before distance" ? 0 : 5;
            far.SortingLayerName = rule == "layer before order" ? "Front" : "";

            // Depth would hide the far one in any order.
            far.SharedMaterial.Shader = near.SharedMaterial!.Shader = Shader.Read("""
                [shader Test/Flat]
                queue = 3000
                _Color = colour 1 1 1 1
                [pass 0]
                depth = always   write = off
                [vertex]
                void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
                [fragment]
                void main() { oColour = _Color; }
                """, "flat");
            Runtime.Current.Step();

            Assert.Equal(isNearOnTop ? Red : Green, Scenery.PixelOf(target, 16, 16));
        });

    [Fact]
    public void Equal_neighbours_become_one_draw_each_in_its_place() => engine.Run(() =>
    {
        var target = Scenery.Target();
        Scenery.Camera(target);
        var material = Scenery.Quad(Red, new Vector3(-1, 0, 0)).SharedMaterial;
        for (var i = 0; i < 20; i++)
            Scenery.Quad(Green, new Vector3(1, i % 2, i)).SharedMaterial = material;
        var mirrored = Scenery.Quad(Green, new Vector3(-1, -1, 0));
        mirrored.SharedMaterial = material;
        // A negative scale flips the winding of the triangles, so this quad cannot share a draw
        // with the others.
        mirrored.Transform.LocalScale = new Vector3(-1, 1, 1);
        Runtime.Current.Step();
        // DrawCount keeps rising, so one settled frame is measured by difference: one draw for the
        // 21 plain quads and one for the mirrored one.
        var before = GraphicsDevice.Current!.DrawCount;
        Runtime.Current.Step();

        Assert.Equal(2, GraphicsDevice.Current.DrawCount - before);
        // At 8 pixels to the unit around 16, (-1, -1) lands on (8, 8) and (1, 1) on (24, 24). All
        // are red because they share the first quad's material.
        foreach (var (x, y) in new[] { (8, 16), (24, 16), (24, 24), (8, 8) })
            Assert.Equal(Red, Scenery.PixelOf(target, x, y));
    });

    [Fact]
    public void Layers_and_distances_hide_what_the_camera_should_not_see() => engine.Run(() =>
    {
        var target = Scenery.Target();
        var camera = Scenery.Camera(target);
        var quad = Scenery.Quad(Red);
        // Only layer 5 is let through, and the quad is not in it yet.
        camera.CullingMask = 1 << 5;
        Assert.False(IsDrawn());
        quad.SceneObject.Layer = 5;
        Assert.True(IsDrawn());
        Assert.True(quad.IsVisible);

        // One entry per layer. With 9 for layer 5 the quad is too far away at z = 0 and near
        // enough once moved to z = -2.
        var distances = new float[32];
        distances[5] = 9;
        camera.LayerCullDistances = distances;
        Assert.False(IsDrawn());
        quad.Transform.Position = new Vector3(0, 0, -2);
        Assert.True(IsDrawn());
        quad.Enabled = false;
        Assert.False(IsDrawn());

        bool IsDrawn()
        {
            Runtime.Current.Step();
            return Scenery.PixelOf(target, 16, 16) == Red;
        }
    });

    [Fact]
    public void Drawing_a_steady_scene_allocates_nothing() => engine.Run(() =>
    {
        Scenery.Camera(Scenery.Target());
        Scenery.Camera(Scenery.Target(), depth: 1).Orthographic = false;
        for (var i = 0; i < 50; i++)
            Scenery.Quad(i % 2 == 0 ? Red : Green, new Vector3(0, 0, i), i % 3 == 0 ? "Unlit" : "Standard Transparent");
        // The first frames may allocate while buffers grow to the size of the scene; only the ten
        // after them must not.
        for (var i = 0; i < 5; i++)
            Runtime.Current.Step();
        Assert.Equal(0, Allocations.OfTenFrames(Runtime.Current.Step));
    });

    [Fact]
    public void Radix_sort_orders_by_key_and_keeps_equal_ones_in_place()
    {
        var random = new Random(1);
        // The mask leaves so few varying bits that 5000 keys are bound to repeat often, and whole
        // bytes are the same in all of them. The index in each entry tells equal keys apart.
        var entries = Enumerable.Range(0, 5000)
            .Select(i => new SortEntry((ulong)random.NextInt64() & 0xFF00_0000_0000_0F0F, i)).ToArray();
        // LINQ's OrderBy is stable, which makes it a fit reference for the order of equal keys.
        var expected = entries.OrderBy(entry => entry.Key).ToArray();
        new RadixSort().Sort(ref entries, 5000);
        // The array is passed by ref and may come back as another, possibly longer one, so only
        // the first 5000 entries count.
        Assert.Equal(expected, entries[..5000]);
    }
}
