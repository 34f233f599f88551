/*
 * Checks what physics queries report: rays, lines, moving shapes, overlaps, penetration and flat
 * outlines. Each test builds a small scene from the shared helpers and asks at once, without
 * stepping the world, so queries have to see transforms, layers and switches as they stand at the
 * call. Expected numbers follow from the geometry of the scene. Several tests also change global
 * query settings, such as whether triggers or the backs of triangles count, and ask the same
 * question again.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class QueryTests : PhysicsWorld
{
    [Fact]
    public void Rays_find_colliders_where_they_stand_now_nearest_first()
    {
        var far = Box(new Vector3(0, 0, 20));
        var near = Box(new Vector3(5, 0, 10));
        // The direction is three long, yet the distance below comes out as 9.5 metres: length of
        // direction does not scale the result.
        Assert.True(Physics.RayCast(Vector3.Zero, Vector3.UnitZ * 3, out var hit));
        Assert.Same(far, hit.Collider);
        // No step follows the move, so the next ray only finds the box if the query takes in the
        // new transform itself.
        near.Transform.Position = new Vector3(0.2f, 0, 10);
        Assert.True(Physics.RayCast(Vector3.Zero, Vector3.UnitZ * 3, out hit));
        Assert.Same(near, hit.Collider);
        Assert.Same(near.Transform, hit.Transform);
        Assert.Equal(9.5f, hit.Distance);
        Near(new Vector3(0, 0, 9.5f), hit.Point);
        Near(-Vector3.UnitZ, hit.Normal);
        Assert.Equal(
            [near, far], Physics.RayCastAll(new Ray(Vector3.Zero, Vector3.UnitZ)).Select(found => found.Collider));

        // Two colliders lie on the ray but the buffer holds one. The count stops at the buffer's
        // length, and the nearer collider is the one kept.
        var room = new RayHit[1];
        Assert.Equal(1, Physics.RayCastInto(new Ray(Vector3.Zero, Vector3.UnitZ), room));
        Assert.Same(near, room[0].Collider);
        // The near face is at 10 - 0.5 = 9.5, so a reach of 9.4 falls short and the line to 9.6
        // touches. A miss also clears the hit of the ray before.
        Assert.False(Physics.RayCast(Vector3.Zero, Vector3.UnitZ, out hit, 9.4f));
        Assert.Null(hit.Collider);
        Assert.True(Physics.LineCast(Vector3.Zero, new Vector3(0, 0, 9.6f)));
    }

    [Fact]
    public void A_turned_and_stretched_box_below_others_is_hit_on_its_surface()
    {
        var parent = new SceneObject("parent").Transform;
        parent.LocalScale = new Vector3(2);
        parent.Rotate(0, 90, 0);
        var box = Box(default, new Vector3(1, 1, 3));
        box.Centre = new Vector3(0, 1, 0);
        // Without keeping the world place, the box takes on the parent's doubled scale and quarter
        // turn.
        box.Transform.SetParent(parent, keepWorld: false);
        box.Transform.Rotate(0, 0, 45);

        // Six metres along x, two wide, standing on an edge whose middle was pushed two metres along the turned up.
        Assert.True(Physics.RayCast(new Vector3(2.5f, 10, MathF.Sqrt(2)), -Vector3.UnitY, out var hit));
        // The centre offset (0, 1, 0), turned by 45 degrees and doubled, puts the middle at height
        // √2 and z = √2. A square of side 2 on its edge reaches another √2 up, which makes 2√2.
        // Along x the box ends at 3, so 2.5 hits and 3.1 misses.
        Near(new Vector3(2.5f, 2 * MathF.Sqrt(2), MathF.Sqrt(2)), hit.Point, 0.01f);
        Assert.False(Physics.RayCast(new Vector3(3.1f, 10, MathF.Sqrt(2)), -Vector3.UnitY));
    }

    [Fact]
    public void Layers_triggers_and_switches_decide_what_is_seen()
    {
        var box = Box(new Vector3(0, 0, 5), layer: 4);
        bool Sees(int mask = Physics.DefaultLayers, QueryTriggers triggers = QueryTriggers.Default) =>
            Physics.RayCast(Vector3.Zero, Vector3.UnitZ, float.PositiveInfinity, mask, triggers);

        Assert.True(Sees() && Sees(1 << 4));
        Assert.False(Sees(1 << 5));
        box.IsTrigger = true;
        // With the default choice a trigger is seen or not as the global switch says; the explicit
        // choices below override that switch.
        Assert.True(Sees());
        Assert.False(Sees(triggers: QueryTriggers.Ignore));
        Physics.QueriesHitTriggers = false;
        Assert.False(Sees());
        Assert.True(Sees(triggers: QueryTriggers.Hit));
        box.IsTrigger = false;
        // Layer 2 is left out of the default mask, so only a query for all layers still finds the
        // box.
        box.SceneObject.Layer = 2;
        Assert.False(Sees());
        Assert.True(Sees(Physics.AllLayers));
        box.Enabled = false;
        Assert.False(Sees(Physics.AllLayers));
        box.Enabled = true;
        Assert.True(Sees(Physics.AllLayers));
        EngineObject.DestroyNow(box.SceneObject);
        Assert.False(Sees(Physics.AllLayers));
    }

    [Fact]
    public void Lines_straight_down_on_the_edges_of_a_field_never_slip_through()
    {
        var field = Field(40, static (x, z) => MathF.Sin(x) + MathF.Cos(z * 0.7f));
        // Whole metres fall on the corners of the grid, where several triangles meet and rounding
        // could let a line pass between them. Stopping at 19 keeps clear of the outer rim at 20.
        for (var x = -19; x < 20; x++)
        {
            for (var z = -19; z < 20; z++)
            {
                Assert.True(Physics.LineCast(
                    new Vector3(x, 500, z), new Vector3(x, -500, z), out var hit), $"{x}, {z}");
                Assert.Equal(MathF.Sin(x) + MathF.Cos(z * 0.7f), hit.Point.Y, 0.001f);
                Assert.True(hit.Normal.Y > 0);
            }
        }

        // From below, a ray meets only the backs of the triangles, which count only while the
        // switch is on.
        Assert.False(Physics.RayCast(new Vector3(0.3f, -100, 0.3f), Vector3.UnitY));
        Physics.QueriesHitBackfaces = true;
        Assert.True(Physics.RayCast(new Vector3(0.3f, -100, 0.3f), Vector3.UnitY));
        Physics.QueriesHitBackfaces = false;

        // Mirrored and moved, its front still looks up.
        field.Transform.LocalScale = new Vector3(-2, 1, 2);
        field.Transform.Position = new Vector3(0, 7, 0);
        // World (-2, 6) is local (1, 3) under the scale of -2 and 2, so the height is sin(1) +
        // cos(0.7 * 3) plus the 7 of the move. The negative scale flips the winding of the
        // triangles, which must not turn the front downwards.
        Assert.True(Physics.RayCast(new Vector3(-2, 50, 6), -Vector3.UnitY, out var mirrored));
        Assert.Equal(7 + MathF.Sin(1) + MathF.Cos(2.1f), mirrored.Point.Y, 0.001f);
    }

    [Fact]
    public void A_line_down_along_walls_hits_them_no_higher_than_they_stand()
    {
        // Walls in a star, three metres high at their far ends: rounding takes them a little out of the upright.
        var ways = Enumerable.Range(0, 1000).Select(static i => new Vector3(MathF.Cos(i), 0, MathF.Sin(i))).ToArray();
        // Each wall has three vertices of its own, so the indices simply count up.
        new SceneObject("walls").AddComponent<MeshCollider>().Mesh = new Mesh
        {
            Vertices = [.. ways.SelectMany(static way => new[] { default, way * 2.9f, way * 3 + 3 * Vector3.UnitY })],
            Triangles = [.. Enumerable.Range(0, ways.Length * 3)],
        };
        // A ray along a wall may meet either side of it, so backs have to count.
        Physics.QueriesHitBackfaces = true;
        // The rays come down one metre from the centre, where a wall's upper edge, rising from 0
        // to 3 over three metres, is one metre high. Starting 244 metres up makes rounding matter.
        var hits = ways.SelectMany(static way => Physics.RayCastAll(way + 244 * Vector3.UnitY, -Vector3.UnitY)).ToList();
        // The check of all hits would also pass on an empty list.
        Assert.NotEmpty(hits);
        Assert.All(hits, static hit => Assert.InRange(hit.Point.Y, -0.001f, 1.001f));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Moving_shapes_stop_where_they_touch(bool onMesh)
    {
        // Both floors have their top at height 1, so the same numbers hold for a box and a mesh.
        if (onMesh)
            Field(8, static (_, _) => 1);
        else
            Box(new Vector3(0, 0.5f, 0), new Vector3(8, 1, 8));
        var start = new Vector3(0.3f, 10, 0.2f);
        Assert.True(Physics.SphereCast(start, 0.5f, -Vector3.UnitY, out var sphere));
        // From 10 down to the surface at 1 are 9 metres, less the radius of 0.5.
        Assert.Equal(8.5f, sphere.Distance, 0.01f);
        Near(new Vector3(0.3f, 1, 0.2f), sphere.Point, 0.02f);
        Near(Vector3.UnitY, sphere.Normal, 0.02f);
        Assert.True(Physics.CapsuleCast(start, start + Vector3.UnitY * 2, 0.5f, -Vector3.UnitY, out var capsule));
        Assert.Equal(8.5f, capsule.Distance, 0.01f);
        // Lying down, the capsule reaches only its radius below its axis, as the upright one does
        // below its lower end: again 8.5.
        Assert.True(Physics.CapsuleCast(
            start - Vector3.UnitX, start + Vector3.UnitX, 0.5f, -Vector3.UnitY, out capsule));
        Assert.Equal(8.5f, capsule.Distance, 0.01f);
        var turned = Maths.FromEuler(new Vector3(0, 0, 45));
        Assert.True(Physics.BoxCast(start, new Vector3(0.5f), -Vector3.UnitY, out var box, turned));
        // The cube stands on its edge and reaches half a diagonal, √0.5 or about 0.707, below its
        // centre.
        Assert.Equal(9 - MathF.Sqrt(0.5f), box.Distance, 0.01f);

        // Beside it, too short, and touching at the start.
        Assert.False(Physics.SphereCast(start + Vector3.UnitX * 10, 0.5f, -Vector3.UnitY, out _));
        // A reach of 8 ends before the 8.5 needed. The next sphere reaches down to 0.7, already
        // inside the floor, and a cast reports no hit for what it overlaps at the start.
        Assert.False(Physics.SphereCast(start, 0.5f, -Vector3.UnitY, out _, 8));
        Assert.False(Physics.SphereCast(new Vector3(0, 1.2f, 0), 0.5f, -Vector3.UnitY, out var inside));
        Assert.Null(inside.Collider);
    }

    [Fact]
    public void Shapes_in_place_tell_what_they_touch()
    {
        var (left, right, field) =
            (Box(new Vector3(-1, 3, 0)), Box(new Vector3(1, 3, 0)), Field(10, static (_, _) => 0));
        Assert.Equal([left], Physics.OverlapSphere(new Vector3(-1.9f, 3, 0), 0.5f));
        // The boxes end at x = -0.5 and 0.5, so a radius of 0.45 touches neither.
        Assert.Empty(Physics.OverlapSphere(new Vector3(0, 3, 0), 0.45f));
        // The second vector holds half sizes: 0.6 to each side reaches both boxes, while a full
        // width of 0.6 would reach none.
        Assert.Equal(2, Physics.OverlapBox(new Vector3(0, 3, 0), new Vector3(0.6f)).Length);
        // The capsule runs from the field up into the right box and passes clear of the left one.
        Assert.Equal(2, Physics.OverlapCapsule(new Vector3(-1, 0, 0), new Vector3(1, 3, 0), 0.2f).Length);
        Assert.Equal([field], Physics.OverlapSphere(new Vector3(4, 0.3f, 4), 0.4f));
        Assert.False(Physics.CheckSphere(new Vector3(4, 0.5f, 4), 0.4f));
        var room = new Collider[1];
        // The box covers both boxes and the field, but the count is held to the one place in the
        // buffer.
        Assert.Equal(1, Physics.OverlapBoxInto(new Vector3(0, 3, 0), new Vector3(9), room));
        Assert.NotNull(room[0]);
        right.SceneObject.Layer = 2;
        // Layer 2, which a ray skips by default, does not hide a collider from this check.
        Assert.True(Physics.CheckBox(new Vector3(1, 3, 0), new Vector3(0.1f)));
    }

    [Fact]
    public void Two_colliders_can_be_tried_at_other_places()
    {
        var (first, second) = (Box(default), Box(new Vector3(50, 0, 0), new Vector3(2)));
        // The places passed in replace the real ones, 50 metres apart. Half sizes of 0.5 and 1
        // touch up to 1.5, so at 1.3 the overlap is 0.2, and the way out points from the second
        // collider towards the first.
        Assert.True(Physics.Penetration(
            first, new Vector3(1.3f, 0.1f, 0), Quaternion.Identity, second, default, Quaternion.Identity,
            out var way, out var depth));
        Near(Vector3.UnitX, way);
        Assert.Equal(0.2f, depth, 0.001f);
        Assert.False(Physics.Penetration(
            first, new Vector3(1.6f, 0, 0), Quaternion.Identity, second, default, Quaternion.Identity,
            out way, out depth));
        Assert.Equal((default, 0), (way, depth));
        // Tried at x = 10 with a half size of 1, the second box has its face at 11. Below, a point
        // already inside a box comes back as it is.
        Near(new Vector3(11, 0.5f, 0), Physics.ClosestPoint(
            new Vector3(20, 0.5f, 0), second, new Vector3(10, 0, 0), Quaternion.Identity));
        Near(new Vector3(0.2f, 0, 0), first.ClosestPoint(new Vector3(0.2f, 0, 0)));
    }

    [Fact]
    public void A_convex_mesh_is_its_skin_and_a_hollow_one_its_triangles()
    {
        // A valley: rays into it meet the skin only where the mesh is convex.
        var valley = Field(4, static (x, _) => MathF.Abs(x));
        var down = new Ray(new Vector3(0.5f, 10, 0), -Vector3.UnitY);
        Assert.True(valley.RayCast(down, out var hit, 100));
        Assert.Equal(0.5f, hit.Point.Y, 0.001f);
        valley.IsConvex = true;
        Assert.True(valley.RayCast(down, out hit, 100));
        // The skin spans the valley between its rims at x = -2 and 2, which are 2 high. It lies 8
        // metres below the start of the ray, so a reach of 7 misses it.
        Assert.Equal(2, hit.Point.Y, 0.001f);
        Assert.False(valley.RayCast(down, out _, 7));
    }

    [Fact]
    public void Numbers_that_are_none_hit_nothing_and_leave_the_world_whole()
    {
        var box = Box(new Vector3(0, 0, 5));
        var lost = Box(new Vector3(float.NaN, 0, 5));
        var remote = Box(new Vector3(0, float.PositiveInfinity, 5));
        Assert.False(Physics.RayCast(new Vector3(float.NaN), Vector3.UnitZ));
        Assert.False(Physics.RayCast(Vector3.Zero, new Vector3(0, 0, float.PositiveInfinity)));
        Assert.False(Physics.RayCast(Vector3.Zero, Vector3.Zero));
        Assert.Throws<ArgumentOutOfRangeException>(() => Physics.CheckSphere(Vector3.Zero, float.NaN));
        Assert.Empty(Physics.OverlapBox(new Vector3(float.NegativeInfinity), Vector3.One));
        Assert.Equal([box], Physics.RayCastAll(Vector3.Zero, Vector3.UnitZ).Select(hit => hit.Collider));
        // One line for each of the two colliders without a finite place, although several queries
        // ran in between.
        Assert.Equal(2, Lines.Count(line => line.Text.Contains("takes no part in physics")));
        // A finite position brings the collider back into queries; it need not be made anew.
        lost.Transform.Position = new Vector3(0, 0, 7);
        EngineObject.DestroyNow(remote);
        Assert.Equal([box, lost], Physics.RayCastAll(Vector3.Zero, Vector3.UnitZ).Select(hit => hit.Collider));
        // Layers run from 0 to 31, so 32 is the first number refused.
        Assert.Throws<ArgumentOutOfRangeException>(() => Physics.IgnoreLayerCollision(0, 32));
        Assert.Throws<ArgumentOutOfRangeException>(() => Physics.RebuildRegions(default, int.MaxValue));
        Assert.Throws<ArgumentOutOfRangeException>(() => Physics.Simulate(float.PositiveInfinity));
    }

    [Fact]
    public void A_flat_outline_tells_which_points_lie_inside()
    {
        var outline = new SceneObject("outline").AddComponent<PolygonCollider2D>();
        // A square with a notch cut from the top down to (2, 1).
        outline.Points = [new(0, 0), new(4, 0), new(4, 4), new(2, 1), new(0, 4)];
        (outline.Transform.Position, outline.Transform.LocalScale) = (new Vector3(10, 0, 5), new Vector3(2));
        // A world point becomes local by taking off the position and halving: (14, 1) is (2, 0.5),
        // below the notch, and (14, 4) is (2, 2), inside it. The point (3, 1) would lie inside if
        // the transform were left out.
        Assert.True(outline.Contains(new Vector2(14, 1)));
        Assert.True(outline.Contains(new Vector2(10.5f, 6)));
        Assert.False(outline.Contains(new Vector2(14, 4)));
        Assert.False(outline.Contains(new Vector2(3, 1)));
        outline.Enabled = false;
        Assert.False(outline.Contains(new Vector2(14, 1)));
    }
}
