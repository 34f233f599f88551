/*
 * Covers the pools that reuse objects: ObjectPool for plain classes, ComponentPool for script
 * components and UIListPool for scratch lists, together with Singleton, which keeps one shared
 * instance. Objects are taken with Get and given back by hash code, and the tests watch the idle
 * and total counts along with the flags that the helper classes set on reset and disposal. The
 * hard cases are objects given back twice, calls into the pool during a reset, and idle objects
 * beyond the shrink point.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

public class PoolTests
{
    sealed class Pooled : IPoolable, IDisposable
    {
        public bool WasReset;
        public bool WasDisposed;
        /// <summary>
        /// Runs in the middle of a reset, so that a test can call the pool while an object is
        /// between use and idleness.
        /// </summary>
        public Action? Resetting;

        public void ResetForPool()
        {
            Resetting?.Invoke();
            WasReset = true;
        }

        public void Dispose() => WasDisposed = true;
    }

    sealed class Broken
    {
        public Broken() => throw new InvalidOperationException();
    }

    /// <summary>
    /// The pool tells its objects apart by hash code, so two of these collide.
    /// </summary>
    sealed class Alike
    {
        public override int GetHashCode() => 1;
    }

    static ObjectPool<T> PoolOf<T>(int initCount, int shrinkPoint) where T : class, new()
    {
        var pool = new ObjectPool<T>();
        Assert.True(pool.Init(initCount, shrinkPoint));
        // A second Init must be refused; the tests rely on the numbers of the first.
        Assert.False(pool.Init(99, 99));
        return pool;
    }

    /// <summary>
    /// In the first case 20 objects are taken and 11 given back, one more than the shrink point of
    /// 10. Seven are disposed, which leaves 9 in use and 4 idle, 13 in total. With nothing in use,
    /// shrinking stops at the initial 5. A shrink point of 0 gives the same result as 1.
    /// </summary>
    [Theory]
    [InlineData(5, 10, 9, 4, 13)]
    [InlineData(5, 10, 0, 5, 5)]
    [InlineData(1, 1, 0, 1, 1)]
    [InlineData(0, 0, 0, 1, 1)]
    public void Too_many_idle_objects_are_let_go(int initCount, int shrinkPoint, int used, int idle, int total)
    {
        var pool = PoolOf<Pooled>(initCount, shrinkPoint);
        var taken = Enumerable.Range(0, Math.Max(shrinkPoint, 1) + 1 + used).Select(_ => pool.Get()!).ToArray();

        foreach (var item in taken[used..])
            pool.Release(item.GetHashCode());

        Assert.Equal((idle, total), (pool.IdleObjCount, pool.TotalObjCount));
        Assert.Equal(taken.Length - total, taken.Count(item => item.WasDisposed));
        // The objects still in use come first in the array and must not be reset; those given back
        // are reset even if they are then disposed.
        Assert.All(taken, (item, i) => Assert.Equal(i >= used, item.WasReset));
    }

    [Fact]
    public void An_object_given_back_twice_is_idle_once()
    {
        var pool = PoolOf<Pooled>(1, 5);
        var item = pool.Get()!;
        Assert.Equal((1, 0), (pool.TotalObjCount, pool.IdleObjCount));

        pool.Release(item.GetHashCode());
        pool.Release(item.GetHashCode());
        // A hash code the pool does not know is ignored, just like the second release.
        pool.Release(item.GetHashCode() + 1);

        Assert.Equal(1, pool.IdleObjCount);
        Assert.Same(item, pool.Get());
        Assert.NotSame(item, pool.Get());
        // Find also reaches objects that are in use, and Clear below disposes them too.
        Assert.Same(item, pool.Find(item.GetHashCode()));
        pool.Clear();
        Assert.Equal((0, true), (pool.TotalObjCount, item.WasDisposed));
    }

    [Fact]
    public void An_object_is_not_handed_out_before_it_is_cleared()
    {
        var pool = PoolOf<Pooled>(1, 5);
        var item = pool.Get()!;
        Pooled? next = null;
        // During its own reset the object is neither in use nor idle: the nested Release must do
        // nothing, and the nested Get must give another object.
        item.Resetting = () =>
        {
            pool.Release(item.GetHashCode());
            next = pool.Get();
        };

        pool.Release(item.GetHashCode());

        Assert.NotSame(item, next);
        Assert.Equal(1, pool.IdleObjCount);
        Assert.Same(item, pool.Get());
        // Clearing the pool during the reset must stick: the object may not slip back in as idle
        // once its reset ends.
        item.Resetting = pool.Clear;
        pool.Release(item.GetHashCode());
        Assert.Equal((0, 0), (pool.IdleObjCount, pool.TotalObjCount));
    }

    sealed class PooledScript : ScriptComponent, IPoolable
    {
        public bool WasReset;

        public void ResetForPool() => WasReset = true;
    }

    [Fact]
    public void Pooled_components_sleep_on_objects_of_their_own()
    {
        var pool = new ComponentPool();
        var parent = new SceneObject("parent");
        var shrinks = 0;
        pool.Shrunk += () => shrinks++;
        Assert.True(pool.Init(typeof(PooledScript), 2, 3, parent, "pooled"));

        var taken = Enumerable.Range(0, 4).Select(_ => (PooledScript)pool.Get()!).ToArray();
        Assert.All(taken, component => Assert.True(component.SceneObject.Active));
        Assert.Equal(("pooled", 4), (taken[0].SceneObject.Name, parent.Transform.ChildCount));
        // The fourth release makes 4 idle objects, more than the shrink point of 3, so the pool
        // falls back to 2 and raises Shrunk once. The repeated release in each round must change
        // nothing.
        foreach (var component in taken)
        {
            pool.Release(component.GetHashCode());
            pool.Release(component.GetHashCode());
            Assert.True(component.WasReset && !component.SceneObject.Active);
        }

        Assert.Equal((2, 2, 1), (pool.TotalObjCount, pool.IdleObjCount, shrinks));
        // The pooled objects die with their parent. Get must notice this, drop the dead ones and
        // make a new one, which is then the only one counted.
        EngineObject.DestroyNow(parent);
        Assert.True(pool.Get() != null);
        Assert.Equal(1, pool.TotalObjCount);
    }

    [Fact]
    public void What_cannot_be_made_gives_nothing()
    {
        Assert.Null(PoolOf<Broken>(2, 2).Get());
        // The tuple calls Get twice, left to right, and keeps the second result. The first object
        // already holds hash code 1, so the second cannot be registered and null comes back.
        Assert.Null(PoolOf<Alike>(1, 1) is var pool ? (pool.Get(), pool.Get()).Item2 : null);
    }

    [Fact]
    public void Taking_and_giving_back_allocates_nothing()
    {
        var pool = PoolOf<Pooled>(20, 50);
        // Puts a list into the pool before measuring, so that its creation is not counted. The
        // counter covers only the current thread, so other threads cannot disturb it.
        UIListPool<int>.Release(UIListPool<int>.Get());
        var taken = new Pooled[20];

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var round = 0; round < 100; round++)
        {
            for (var i = 0; i < taken.Length; i++)
                taken[i] = pool.Get()!;
            foreach (var item in taken)
                pool.Release(item.GetHashCode());
            UIListPool<int>.Release(UIListPool<int>.Get());
        }

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Scratch_lists_come_back_empty()
    {
        var list = UIListPool<PoolTests>.Get();
        list.Add(this);
        UIListPool<PoolTests>.Release(list);
        // The repeated release must not make the list idle twice, or two callers would share it;
        // the last assert checks that.
        UIListPool<PoolTests>.Release(list);

        Assert.Same(list, UIListPool<PoolTests>.Get());
        Assert.Empty(list);
        Assert.NotSame(list, UIListPool<PoolTests>.Get());
    }

    [Fact]
    public void A_singleton_is_made_on_first_use_and_forgotten_on_release()
    {
        Assert.Null(ClientParts.Find<PoolTests>());
        var first = Singleton<PoolTests>.Instance();
        // While an instance exists this must keep it rather than replace it.
        Singleton<PoolTests>.CreateInstance();

        Assert.Same(first, Singleton<PoolTests>.Current);
        Assert.Same(first, ClientParts.Find<PoolTests>());
        Assert.Null(Singleton<PoolTests>.Instance(1));
        Singleton<PoolTests>.ReleaseInstance();
        Assert.Null(ClientParts.Find<PoolTests>());
        Assert.NotSame(first, Singleton<PoolTests>.Instance());
    }
}
