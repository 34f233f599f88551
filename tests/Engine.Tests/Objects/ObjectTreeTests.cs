/*
 * Puts a tree of objects through random changes and checks that activity, positions and the order
 * of callbacks stay consistent. Change picks one action on objects from the shared list, and the
 * callbacks of Meddler may call it again through Meddle, so changes also happen in the middle of
 * other changes. After a frame the ended objects leave the list and Check looks at the rest. A
 * separate test covers the upper limit on the number of objects.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>Random changes to a tree of objects, also from inside callbacks, with the rules checked after each frame.</summary>
public sealed class ObjectTreeTests : EmptyWorld
{
    const int ShortRun = 300;
    const int LongRun = 100_000;

    static readonly List<SceneObject> Objects = [];
    /// <summary>
    /// Set anew from the seed of the test, so that a failing run can be repeated. It is static
    /// because the callbacks draw from it too.
    /// </summary>
    static Random random = new(0);
    /// <summary>
    /// Counts how many changes made from callbacks are nested at the moment.
    /// </summary>
    static int depth;

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Rules_hold_whatever_callbacks_do(int seed)
    {
        var frames = Endurance.Choose(ShortRun, LongRun);
        random = new Random(seed);
        Objects.Clear();
        for (var frame = 0; frame < frames; frame++)
        {
            for (var i = 0; i < 5; i++)
                Change();
            Step();
            // Ended objects compare equal to null and stay in the list until here, so Change may
            // meet them during a frame.
            Objects.RemoveAll(static target => target == null);
            foreach (var target in Objects)
                Check(target);
        }

        Runtime.Current.Shutdown();
        Assert.Empty(Runtime.Current.Objects.All(typeof(EngineObject)));
    }

    static void Change()
    {
        var target = Objects.Count == 0 ? null : Objects[random.Next(Objects.Count)].OrNull();
        var other = Objects.Count == 0 ? null : Objects[random.Next(Objects.Count)].OrNull();
        // Without a usable target, or with fewer than 20 objects, the choice is 0 and a new object
        // is made. The other cases can therefore rely on a target. A case whose condition fails
        // does nothing.
        switch (target == null || target.IsEnding || Objects.Count < 20 ? 0 : random.Next(12))
        {
            case 0 when Objects.Count < 200:
                var types = Enumerable.Repeat(typeof(Meddler), random.Next(3)).ToArray();
                var created = new SceneObject($"{Objects.Count}", types);
                Objects.Add(created);
                // A callback that ran inside the constructor may have ended the new object or the
                // other one already.
                if (created != null && other != null && !other.IsEnding)
                    created.Transform.SetParent(other.Transform, random.Next(2) == 0);
                break;
            case 1:
                EngineObject.DestroyNow(target);
                break;
            case 2:
                // The delay is 0 or 1 second, so the end comes either with this frame or about ten
                // frames later.
                EngineObject.Destroy(target, random.Next(2));
                break;
            case 3 or 4:
                target!.SetActive(random.Next(2) == 0);
                break;
            // An object must not move below one of its own descendants, which the engine refuses
            // with an exception.
            case 5 or 6 when other != null && !other.IsEnding && !other.Transform.IsChildOf(target!.Transform):
                target.Transform.Parent = other.Transform;
                break;
            case 7:
                target!.Transform.Parent = null;
                break;
            case 8:
                target!.Transform.LocalPosition = new Vector3(random.Next(10), random.Next(10), random.Next(10));
                break;
            case 9 when target!.FindComponent<Meddler>() is { } meddler:
                meddler.Enabled = !meddler.Enabled;
                break;
            case 10 when target!.FindComponent<Meddler>() is { } victim:
                EngineObject.DestroyNow(victim);
                break;
            case 11 when Objects.Count < 200:
                // The list takes in the top object of the copy alone; what hangs below it is
                // reached through the tree.
                Objects.Add((SceneObject)EngineObject.Copy(target!));
                break;
        }
    }

    static void Check(SceneObject target)
    {
        var parent = target.Transform.Parent;
        // An object is active when it is switched on itself and its parent, if any, is active.
        Assert.Equal(target.OwnActive && (parent == null || parent.SceneObject.Active), target.Active);
        var expected = parent == null ? target.Transform.LocalPosition : parent.PointToWorld(target.Transform.LocalPosition);
        // The tolerance leaves room for rounding that adds up along a chain of parents.
        Assert.True(Vector3.Distance(expected, target.Transform.Position) < 0.01f);
        foreach (var part in target.Parts)
            if (part is Meddler meddler)
                meddler.Check();
    }

    sealed class Meddler : ScriptComponent
    {
        /// <summary>
        /// These flags follow the callbacks. A copy must start with them unset, or the check in
        /// OnCreated would fail.
        /// </summary>
        bool isCreated;
        bool isOn;
        bool isStarted;
        bool isDestroyed;

        public void Check()
        {
            Assert.Equal(Enabled && SceneObject.Active, isOn);
            Assert.Equal(isOn, IsActiveAndEnabled);
            Assert.False(isDestroyed);
        }

        protected internal override void OnCreated()
        {
            Expect(!isCreated && !isOn);
            isCreated = true;
            Meddle();
        }

        protected internal override void OnEnabled()
        {
            Expect(isCreated && !isOn && !isDestroyed);
            // The flag changes before Meddle, which may switch this same component off again. The
            // nested OnDisabled then has to find isOn true.
            isOn = true;
            Meddle();
        }

        protected internal override void OnStart()
        {
            // isStarted is never set back, so a second start after switching off and on would be
            // caught.
            Expect(isOn && !isStarted);
            isStarted = true;
            Meddle();
        }

        protected internal override void OnFrame()
        {
            Expect(isOn && isStarted);
            Meddle();
        }

        protected internal override void OnDisabled()
        {
            // Asks nothing about the start, as a component can be switched off before its first
            // frame.
            Expect(isOn);
            isOn = false;
            Meddle();
        }

        protected internal override void OnDestroyed()
        {
            // A component that is on must get OnDisabled before it is destroyed.
            Expect(isCreated && !isOn && !isDestroyed);
            isDestroyed = true;
            Meddle();
        }

        static void Expect(bool rule)
        {
            if (!rule)
                throw new InvalidOperationException("callbacks came in a wrong order");
        }

        static void Meddle()
        {
            // One callback in ten makes a change, and at most four are nested. Without these
            // limits changes could call each other without end.
            if (depth > 3 || random.Next(10) != 0)
                return;
            depth++;
            Change();
            depth--;
        }
    }

    [Fact]
    public void Who_makes_objects_without_end_gets_an_error_and_no_half_made_ones()
    {
        Runtime.Current.Objects.Most = 5;
        var made = new List<SceneObject>();
        Assert.Throws<InvalidOperationException>(() =>
        {
            for (var i = 0; i < 10; i++)
                made.Add(new SceneObject("one more"));
        });
        // Three fit although the limit is 5, since the parts of an object count as well. That is
        // also why the Camera is refused.
        Assert.Equal(3, made.Count);
        Assert.Throws<InvalidOperationException>(() => made[0].AddComponent<Camera>());
        Assert.Empty(made[0].Components(typeof(Camera)));
        // Ending one object makes room for another.
        EngineObject.DestroyNow(made[1]);
        _ = new SceneObject("again");
        Step();

        // Nobody could end what a copy leaves behind.
        Runtime.Current.Objects.Most = 20;
        for (var i = 0; i < 5; i++)
            new SceneObject("part").Transform.Parent = made[0].Transform;
        var count = Runtime.Current.Objects.All<EngineObject>().Count;
        Assert.Throws<InvalidOperationException>(() => EngineObject.Copy(made[0]));
        // The copy runs into the limit on its way and must take back what it had made by then.
        Assert.Equal(count, Runtime.Current.Objects.All<EngineObject>().Count);
    }
}
