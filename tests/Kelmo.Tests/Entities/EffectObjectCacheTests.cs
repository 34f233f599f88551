/*
 * Checks how a cache of idle objects makes room and lets go of them. Objects go in under a name
 * with Put and come back with Take; those the cache gives up reach the release callback, which
 * notes their names in released. The tests read order and number from that list, so the order of
 * the Puts decides what they expect.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class EffectObjectCacheTests
{
    readonly List<string> released = [];

    EffectObjectCache Cache(int capacity, params (string Name, int Count)[] groups)
    {
        var cache = new EffectObjectCache(target => released.Add(target.Name), capacity);
        foreach (var (name, count) in groups)
            for (var i = 0; i < count; i++)
                Assert.True(cache.Put(name, new SceneObject(name + i)));
        return cache;
    }

    [Fact]
    public void A_full_cache_gives_up_a_third_of_every_name()
    {
        var cache = Cache(80, ("a", 3), ("b", 6), ("c", 71));
        var next = new SceneObject("d");
        Assert.True(cache.Put("d", next) && !cache.Put("d", next) && !cache.Put("", next) && !cache.Put("d", null));
        Assert.Equal(["a0", "b0", "b1", "c0"], released[..4]);
        // A third is rounded down for each name: 3/3 + 6/3 + 71/3 = 1 + 2 + 23 = 26 go, and with
        // the new object 80 - 26 + 1 = 55 remain.
        Assert.Equal((26, 55, 48), (released.Count, cache.TotalCount, cache.Count("c")));
        Assert.Equal("a1", cache.Take("a")!.Name);
        Assert.Null(cache.Take("nothing"));
        cache.Clear();
        Assert.Equal((80, 0), (released.Count, cache.TotalCount));
    }

    [Fact]
    public void Where_every_name_has_few_objects_the_oldest_gives_way()
    {
        var cache = Cache(3, ("a", 1), ("b", 1), ("c", 1), ("d", 1));
        // A third of one object is none, so the oldest of all has to make room for the fourth.
        Assert.Equal(["a0"], released);
        Assert.Equal(3, cache.TotalCount);
    }

    [Fact]
    public void Idle_objects_go_a_few_at_a_time()
    {
        var cache = Cache(80, ("big", 11), ("small", 2));
        cache.ExpireIdle();
        Assert.Empty(released);

        var profile = GraphicsQuality.Current.CurrentProfile();
        // Profile and defines are shared through Current, so the finally block has to put them
        // back for later tests.
        var usual = (profile.cacheExpireInterval, profile.cacheIdleTime);
        (profile.cacheExpireInterval, profile.cacheIdleTime) = (0, 0);
        try
        {
            cache.ExpireIdle();
            Assert.Equal(4, released.Count);
            cache.SetReleaseQuota("big", 7);
            cache.ExpireIdle();
            Assert.Equal(["big4", "small0"], released[4..]);

            GameDefines.Current.EffectCacheReleaseStep = 0;
            cache.SetReleaseQuota("big", 7);
            cache.ExpireIdle();
            Assert.Equal(6, released.Count);
        }
        finally
        {
            (profile.cacheExpireInterval, profile.cacheIdleTime) = usual;
            GameDefines.Current.EffectCacheReleaseStep = 4;
        }
    }
}
