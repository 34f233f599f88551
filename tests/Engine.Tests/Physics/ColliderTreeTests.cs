/*
 * Drives the physics with long random sequences and checks that the colliders' parts keep up with
 * the transforms. After each change the test drops dead objects, brings strays back, and in about
 * a third of the rounds compares each collider with its part. The seed fixes all draws, so a
 * failure can be repeated; an added or removed draw changes everything that follows it.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>Random changes to a tree of colliders and bodies: each must be searched for where its object is.</summary>
public sealed class ColliderTreeTests : PhysicsWorld
{
    const int ShortRun = 3000;
    const int LongRun = 100_000;

    readonly List<SceneObject> objects = [];
    /// <summary>
    /// The height u * v bends the grid, so its bounds have some thickness.
    /// </summary>
    readonly Mesh mesh = new MeshBuilder().AddGrid(2, 2, (u, v) => (new Vector3(u, u * v, v), Vector3.UnitY)).Build("leaf");
    Random random = new(0);

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Colliders_are_where_their_objects_are(int seed)
    {
        random = new Random(seed);
        Physics.Gravity = -Vector3.UnitY;
        var changes = Endurance.Choose(ShortRun, LongRun);
        for (var i = 0; i < changes; i++)
        {
            Change();
            // Destroying an object takes its children along, so several entries can be dead after
            // one change. They must go before their transforms are used.
            objects.RemoveAll(static target => target == null);
            foreach (var target in objects)
                KeepNear(target.Transform);
            // Checking only now and then lets several changes pile up before one sync.
            if (random.Next(3) == 0)
                Check();
        }
    }

    static void KeepNear(Transform target)
    {
        // Written so that a place or scale that is not a number fails the test and is reset too. X
        // is enough, as the scales are kept even.
        if (target.LossyScale.X is > 0.2f and < 5 && target.Position.Length() < 300)
            return;
        // Without a parent the local values set next are also the world values.
        target.Parent = null;
        (target.LocalScale, target.Position) = (Vector3.One, Vector3.Zero);
    }

    static void Check()
    {
        Physics.SyncTransforms();
        foreach (var collider in Runtime.Current.Objects.All<Collider>())
        {
            // A part exists exactly as long as the collider is enabled and its object active.
            Assert.Equal(collider.Enabled && collider.SceneObject.Active, collider.Part != null);
            if (collider.Part is not { } part)
                continue;
            // The part must hang on the body the collider now belongs to, also after bodies come
            // and go or parents change.
            Assert.Same(collider.Body, collider.Holder);
            var (expected, found) = (collider.Bounds, part.WorldBoundingBox);
            var size = expected.Extents.Length();
            // The tolerance grows with the size: extents of length 3 allow 0.04.
            Near(expected.Min, found.Min, 0.01f + 0.01f * size);
            Near(expected.Max, found.Max, 0.01f + 0.01f * size);
        }
    }

    void Change()
    {
        // Below 30 objects a new one comes in about 16 of 100 rounds, above that in one of 16. A
        // case whose condition fails changes nothing.
        var number = objects.Count < 30 && random.Next(10) == 0 ? 0 : random.Next(16);
        if (number == 0 || objects.Count == 0)
        {
            Create();
            return;
        }

        var (target, other) = (objects[random.Next(objects.Count)], objects[random.Next(objects.Count)]);
        switch (number)
        {
            case 1:
                target.Transform.Position = Place(20);
                break;
            case 2:
                target.Transform.LocalPosition = Place(5);
                break;
            case 3:
                target.Transform.Rotation = new Quaternion(Place(1), random.NextSingle());
                break;
            case 4:
                // Sets the world scale to between 0.5 and 1.5: with a world scale of 2 and a draw
                // of 0.5, the factor is 0.5 and the result 1.
                target.Transform.LocalScale *= (0.5f + random.NextSingle()) / target.Transform.LossyScale.X;
                break;
            // An object must not go below its own descendant, which the transform would refuse
            // with an exception.
            case 5 or 6 when !other.Transform.IsChildOf(target.Transform):
                target.Transform.SetParent(other.Transform, Coin);
                // Rounding would grow into shear, which colliders do not take part in.
                target.Transform.LocalScale = new Vector3(target.Transform.LocalScale.X);
                break;
            case 7:
                target.Transform.Parent = null;
                target.Transform.LocalScale = new Vector3(target.Transform.LocalScale.X);
                break;
            case 8:
                target.SetActive(Coin);
                break;
            // The pattern alone would accept a destroyed component, as it looks only at the
            // reference; hence the question whether it is alive.
            case 9 when target.FindComponent<Collider>() is { IsAlive: true } collider:
                (collider.Enabled, collider.IsTrigger) = (Coin, Coin);
                break;
            case 10 when target.FindComponent<BoxCollider>() is { IsAlive: true } box:
                (box.Centre, box.Size) = (Place(1), Place(2) + new Vector3(3));
                break;
            case 11 when target.FindComponent<Rigidbody>() is { IsAlive: true } body:
                EngineObject.DestroyNow(body);
                break;
            case 12 when target.FindComponent<Rigidbody>() == null:
                target.AddComponent<Rigidbody>().IsKinematic = Coin;
                break;
            case 13 when objects.Count < 40:
                // Only the top of the copy goes on the list. Its children are still checked, as
                // Check asks the runtime for all colliders.
                objects.Add((SceneObject)EngineObject.Copy(target));
                break;
            case 14 when random.Next(3) == 0:
                EngineObject.DestroyNow(target);
                break;
            case 15:
                Step();
                break;
        }
    }

    void Create()
    {
        if (objects.Count >= 40)
            return;
        var created = new SceneObject($"{objects.Count}");
        created.Transform.Position = Place(20);
        if (Coin)
            created.AddComponent<BoxCollider>();
        else
            created.AddComponent<MeshCollider>().Mesh = mesh;
        if (Coin)
            created.AddComponent<Rigidbody>().IsKinematic = Coin;
        objects.Add(created);
    }

    /// <summary>
    /// Draws anew each time it is read, so two reads side by side can differ.
    /// </summary>
    bool Coin => random.Next(2) == 0;

    /// <summary>
    /// A point in a cube, not a ball: each axis lies between -reach and reach. A draw of 0.75 with
    /// a reach of 20 gives 10.
    /// </summary>
    Vector3 Place(float reach) =>
        (new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * 2 - Vector3.One) * reach;
}
