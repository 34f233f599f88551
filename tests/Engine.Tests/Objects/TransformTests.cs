/*
 * Tests the transform: parenting, conversion between local and world space, moving, turning, the
 * order of children and the mark for changes. xUnit makes a new instance for each test, so each
 * starts with a fresh parent and child. The parent stands at (1, 2, 3), is turned by 90 degrees
 * about Y and doubles its children, and the expected numbers follow from that.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class TransformTests : EmptyWorld
{
    readonly Transform parent = new SceneObject("parent").Transform;
    readonly Transform child = new SceneObject("child").Transform;

    public TransformTests()
    {
        // This turn takes the local Z axis to world X and local X to world -Z.
        parent.SetPositionAndRotation(new Vector3(1, 2, 3), Maths.FromEuler(new Vector3(0, 90, 0)));
        parent.LocalScale = new Vector3(2, 2, 2);
    }

    [Fact]
    public void A_new_parent_keeps_the_place_in_the_world_or_under_the_parent()
    {
        child.SetPositionAndRotation(new Vector3(5, 5, 5), Maths.FromEuler(new Vector3(10, 20, 30)));
        child.Parent = parent;
        Near(new Vector3(5, 5, 5), child.Position);
        Near(new Vector3(10, 20, 30), child.EulerAngles);
        Near(Vector3.One, child.LossyScale);
        // The world scale stays 1 under a parent of scale 2, so the local scale has to become a
        // half.
        Near(Vector3.One / 2, child.LocalScale);

        child.SetParent(null);
        child.LocalPosition = Vector3.UnitZ;
        // The local place (0, 0, 1) is kept: doubled and turned it is (2, 0, 0), and with the
        // parent's place added (3, 2, 3).
        child.SetParent(parent, keepWorld: false);
        Near(new Vector3(3, 2, 3), child.Position);
        child.Position = Vector3.Zero;
        Near(Vector3.Zero, child.Position);
        parent.DetachChildren();
        Assert.Null(child.Parent);
    }

    [Fact]
    public void A_tree_too_deep_for_the_stack_does_not_grow()
    {
        const int tooMany = 5000;
        var bottom = parent;
        // When the limit is hit, the setter throws before the assignment, so bottom stays the last
        // object that was accepted.
        Assert.Throws<InvalidOperationException>(() =>
        {
            for (var i = 0; i < tooMany; i++)
                bottom = new SceneObject("below") { Transform = { Parent = bottom } }.Transform;
        });
        // The tree now grows at the top, which pushes everything in it one level deeper.
        Assert.Throws<InvalidOperationException>(() =>
        {
            for (var i = 0; i < tooMany; i++)
                child.Root.Parent = new SceneObject("above").Transform;
        });
        // Neither tree is too deep alone, but joined they would be.
        Assert.Throws<InvalidOperationException>(() => child.Root.Parent = bottom);
        // Copying, switching off and destroying all have to get through the deepest tree that is
        // allowed.
        var copy = EngineObject.Copy(parent.SceneObject);
        parent.SceneObject.SetActive(false);
        EngineObject.DestroyNow(copy);
        EngineObject.DestroyNow(parent.SceneObject);
        Assert.True(bottom == null);
    }

    [Fact]
    public void Directions_vectors_and_points_go_to_the_world_and_back()
    {
        // A direction is only turned, a vector is scaled as well, and a point is moved on top of
        // that. The way back undoes the same parts.
        Near(Vector3.UnitX, parent.DirectionToWorld(0, 0, 1));
        Near(Vector3.UnitX * 2, parent.VectorToWorld(0, 0, 1));
        Near(new Vector3(3, 2, 3), parent.PointToWorld(0, 0, 1));
        Near(Vector3.UnitZ, parent.DirectionToLocal(1, 0, 0));
        Near(Vector3.UnitZ / 2, parent.VectorToLocal(1, 0, 0));
        Near(Vector3.UnitZ, parent.PointToLocal(3, 2, 3));
    }

    [Fact]
    public void Moving_and_turning_use_the_own_axes_unless_told_otherwise()
    {
        // Relative to another transform only its rotation counts: the third move has length 1
        // although the parent's scale is 2. Null stands for the world.
        var moves = new (Action<Transform> Move, Vector3 By)[]
        {
            (target => target.Translate(0, 0, 1), Vector3.UnitX),
            (target => target.Translate(Vector3.UnitZ, Space.World), Vector3.UnitZ),
            (target => target.Translate(Vector3.UnitZ, parent), Vector3.UnitX),
            (target => target.Translate(Vector3.UnitZ, null), Vector3.UnitZ),
        };
        foreach (var (move, by) in moves)
        {
            // Start again each time, or the moves would add up. The child's own Z is now world X.
            child.SetPositionAndRotation(Vector3.Zero, parent.Rotation);
            move(child);
            Near(by, child.Position);
        }

        // The own Z axis is world X here, so Right goes from -Z to +Y. The turn about world Z then
        // takes it to -X.
        child.Rotate(0, 0, 90);
        Near(Vector3.UnitY, child.Right);
        child.Rotate(0, 0, 90, Space.World);
        Near(-Vector3.UnitX, child.Right);
        child.Position = Vector3.UnitX;
        child.RotateAround(Vector3.Zero, Vector3.UnitY, 90);
        Near(-Vector3.UnitZ, child.Position);
    }

    [Fact]
    public void An_axis_or_a_target_turns_the_object()
    {
        foreach (var direction in new[] { Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ,
            -Vector3.UnitZ })
        {
            // The length of the direction must not matter.
            child.Forward = direction * 3;
            Near(direction, child.Forward);
            child.Up = direction;
            Near(direction, child.Up);
            child.Right = direction;
            Near(direction, child.Right);
            // The child stands at the origin, so the point to look at equals the direction.
            // Straight up and down are among the cases.
            child.LookAt(direction);
            Near(direction, child.Forward);
        }

        child.LookAt(parent);
        var looked = child.Rotation;
        // Neither null nor the own position gives a direction, so the rotation must stay exactly
        // as it was.
        child.LookAt(null);
        child.LookAt(child.Position);
        Assert.Equal(looked, child.Rotation);
    }

    [Fact]
    public void Children_have_an_order_names_and_a_live_enumerator()
    {
        foreach (var name in new[] { "a", "b", "c" })
            new SceneObject(name).Transform.Parent = parent;
        // From a, b, c this makes b, c, a; moving c to the front then gives c, b, a.
        parent.GetChild(0).MoveToLastSibling();
        parent.GetChild(1).MoveToFirstSibling();
        Assert.Equal(["c", "b", "a"], Names());
        // An index below zero counts as the first.
        parent.GetChild(2).SetSiblingIndex(-5);
        Assert.Equal(["a", "c", "b"], Names());
        child.Parent = parent.GetChild(1);
        Assert.Same(child, parent.Find("c/child"));
        Assert.Null(parent.Find("child"));
        Assert.True(child.IsChildOf(parent));
        // The whole tree is counted from its root: the parent, its three children and the child
        // below one of them.
        Assert.Equal((5, parent), (child.HierarchyCount, child.Root));
        Assert.Throws<ArgumentException>(() => parent.Parent = child);
        Assert.Throws<ArgumentOutOfRangeException>(() => parent.GetChild(3));

        var children = parent.Children();
        var steps = 0;
        // The third child goes during the first step, so the enumerator must look at the present
        // children and stop after two.
        while (children.MoveNext())
            if (steps++ == 0)
                EngineObject.DestroyNow(parent.GetChild(2).SceneObject);
        Assert.Equal(2, steps);

        // Detached children become roots side by side and keep their order.
        var (first, second) = (parent.GetChild(0), parent.GetChild(1));
        parent.DetachChildren();
        Assert.Equal((0, 1), (parent.ChildCount, second.GetSiblingIndex() - first.GetSiblingIndex()));
    }

    [Fact]
    public void The_changed_mark_comes_back_with_every_move()
    {
        child.Parent = parent;
        // Several rounds, because clearing the mark must let the next move set it again. It is the
        // parent that moves, not the child.
        for (var i = 1; i < 4; i++)
        {
            child.Changed = false;
            Assert.False(child.Changed);
            parent.LocalPosition = new Vector3(i, 0, 0);
            Assert.True(child.Changed);
        }
    }

    static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"expected {expected}, not {actual}");

    IEnumerable<string> Names() => Enumerable.Range(0, parent.ChildCount).Select(i => parent.GetChild(i).Name);
}
