/*
 * Covers the cache of loaded model assets with its reference counts and idle times, and the
 * helpers around it: parking roots for hidden objects, a bounded cache of objects by name, and
 * records that describe a model. Most tests share one fresh cache per test. Destroyed assets are
 * recognised by comparing equal to null, so the tests keep their own references and watch those.
 */
using System.Numerics;
using Kelmo.Engine;
using static Kelmo.ModelResourceType;

namespace Kelmo.Tests;

public sealed class ModelResourceTests
{
    readonly ModelResourceManager cache = new();

    (TextAsset Asset, ResKey Key) Add(
        string name, float idle, EntityKind kind = EntityKind.NPC, ModelResourceType type = ObjectType)
    {
        var asset = new TextAsset(name);
        cache.AddAsset(asset, type, name, kind);
        // Moving the release time back makes the entry look idle for that long, so no test has to
        // wait for it.
        cache.Entries[new ResKey(type, name)].ReleaseTime -= idle;
        return (asset, new ResKey(type, name));
    }

    /// <summary>
    /// Five entries begin: one in use, three idle for 61 and one for 50. Only the three are over
    /// their time, and the one in use is kept however old it is.
    /// </summary>
    [Fact]
    public void Unused_assets_go_one_at_a_time_when_their_time_is_over()
    {
        var (used, key) = Add("used", 100);
        Assert.True(cache.AddRef(key));
        var old = new[] { Add("a", 61).Asset, Add("b", 61).Asset, Add("c", 61, type: AnimationType).Asset };
        var young = Add("young", 50).Asset;

        Runtime.Current.Clock.CaptureFrameRate = 1;
        // The first round runs frames until an entry goes, as the first removal may take several.
        // Each later round is a single frame and must remove exactly one more, so the old assets
        // left are 2, 1, 0 and 0.
        for (var left = 3; left >= 0; left--)
        {
            do
            {
                Runtime.Current.Step();
                cache.Tick();
            }
            while (left == 3 && cache.Entries.Count == 5);
            Assert.Equal(left == 3 ? 2 : Math.Max(left - 1, 0), old.Count(static asset => asset != null));
        }

        Runtime.Current.Clock.CaptureFrameRate = 0;
        Assert.True(used != null && young != null);
        // This ignores the idle time, so the young asset goes as well, but a reference still
        // protects the used one.
        cache.UnloadAllUnused();
        Assert.True(used != null && young == null);
        cache.ReleaseRef(key);
        // One release too many must not push the count below zero, or the next reference would not
        // bring it to 1.
        cache.ReleaseRef(key);
        Assert.True(cache.AddRef(key));
        Assert.Equal(1, cache.Entries[key].RefCount);
        Assert.False(cache.AddRef(new ResKey(ObjectType, "young")));
    }

    /// <summary>
    /// The limit depends on the kind: for an NPC it lies between 54 and 56, for the main role
    /// between 100 and 176. Animations stay even at 500. Ageing has to come before unloading, and a
    /// forgotten entry does not destroy its asset.
    /// </summary>
    [Theory]
    [InlineData(EntityKind.MainRole, ObjectType, 100, true)]
    [InlineData(EntityKind.MainRole, ObjectType, 176, false)]
    [InlineData(EntityKind.NPC, ObjectType, 54, true)]
    [InlineData(EntityKind.NPC, ObjectType, 56, false)]
    [InlineData(EntityKind.NPC, AnimationType, 500, true)]
    public void A_change_of_scene_forgets_idle_models_but_leaves_their_assets(
        EntityKind kind, ModelResourceType type, float idle, bool stays)
    {
        var (asset, key) = Add("model", idle, kind, type);
        cache.AgeIdleEntries();
        cache.UnloadExpiredObjects();
        Assert.Equal(stays, cache.Entries.ContainsKey(key));
        Assert.True(asset != null);
    }

    [Fact]
    public void The_first_asset_of_a_name_stays_until_it_is_destroyed()
    {
        var (first, _) = Add("a", 0);
        // A second asset under a taken name is ignored, and null does not create an entry at all.
        cache.AddAsset(new TextAsset(), ObjectType, "a", EntityKind.NPC);
        cache.AddAsset(null, ObjectType, "b", EntityKind.NPC);
        Assert.Same(first, cache.GetObject("a"));
        Assert.Null(cache.GetObject("b"));
        Assert.Null(cache.GetAssets("a"));

        var textures = new[] { new Texture2D(1, 1), new Texture2D(1, 1), new Texture2D(1, 1) };
        cache.AddBundleTexture("t", textures[0]);
        cache.AddBundleTexture("t", textures[1]);
        cache.AddImageTexture("t", textures[2]);
        Assert.Same(textures[0], cache.GetBundleTexture("t"));
        cache.ClearTextureCache();
        // Clearing destroys the bundle texture the cache holds and leaves image textures alone.
        // The second texture was refused earlier, so it is not destroyed either and can be used
        // below.
        Assert.True(textures[0] == null && cache.GetBundleTexture("t") == null && textures[2] != null);
        // Once the image texture is destroyed its name is free again, and another one is accepted.
        EngineObject.DestroyNow(textures[2], assets: true);
        cache.AddImageTexture("t", textures[1]);
        Assert.Same(textures[1], cache.GetImageTexture("t"));
    }

    [Fact]
    public void What_is_not_shown_waits_far_away()
    {
        var roots = ObjectParkingRoots.Current;
        var (shown, parked, cached) = (new SceneObject("shown"), new SceneObject("parked"), new SceneObject("cached"));
        // An entity model stays active under its root, whereas a template is switched off and
        // moved to -10000 on all three axes. Parking null does nothing.
        roots.ParkEntityModel(shown);
        roots.ParkEntityModel(null);
        roots.ParkTemplate(parked);
        Assert.True(shown.Active && shown.Transform.Parent == roots.EntityModelRoot);
        Assert.False(parked.Active);
        Assert.Equal(new Vector3(-10000), parked.Transform.LocalPosition);

        cache.AddAsset(cached, NodeAssetType, "name", EntityKind.NPC);
        // The cache renames the object to its key and switches it off. Copies made from it are
        // active.
        Assert.Equal(("name", false), (cached.Name, cached.Active));
        var copy = cache.InstantiateCachedObject("name")!;
        Assert.True(copy.Active && copy != cached);
        ClientLog.DebugEnabled = true;
        roots.DumpRootA();
        ClientLog.DebugEnabled = false;
    }

    /// <summary>
    /// With room for 3, the fourth object makes each name give up a third of its own: one of the
    /// three under "a", and none of the single one under "b". An object that was taken out belongs
    /// to the caller, so Clear does not release a1.
    /// </summary>
    [Fact]
    public void A_full_object_cache_gives_up_the_oldest_third_of_each_name()
    {
        var released = new List<string>();
        var objects = new NamedObjectCache(target => released.Add(target.Name), 3);
        var first = new SceneObject("a0");
        Assert.True(objects.Put("a", first) && !objects.Put("a", first) && !objects.Put("", first) && !objects.Put("a", null));
        objects.Put("a", new SceneObject("a1"));
        objects.Put("a", new SceneObject("a2"));
        objects.Put("b", new SceneObject("b0"));
        Assert.Equal(["a0"], released);
        Assert.Equal(("a1", 2), (objects.Take("a")!.Name, objects.TotalCount));
        Assert.Null(objects.Take("c"));
        objects.Clear();
        Assert.Equal(["a0", "a2", "b0"], released);
    }

    [Fact]
    public void Records_of_one_model_have_one_id()
    {
        static ModelDescRecord Record(string texture)
        {
            var record = new ModelDescRecord { First = "hero" };
            record.AddEntry("body", "steel", texture, "");
            return record;
        }

        var (old, repaired) = (Record("red"), new ModelDescRecord { First = "", Second = "worn" });
        repaired.AddEntry("body", "gold", "blue", "");
        // The texture does not count towards the id, so red and blue give the same one.
        Assert.Equal(Record("blue").GetId(), old.GetId());
        old.Merge(repaired);
        // An empty field in the merged record does not wipe out a filled one, while a filled one
        // is taken over.
        Assert.Equal(("hero", "worn"), (old.First, old.Second));
        Assert.NotEqual(Record("red").GetId(), old.GetId());
        Assert.NotEqual(new VersionNumber("/res/a"), new VersionNumber("/res/A"));
        Assert.Equal(new VersionNumber("/res/a"), new VersionNumber("/res/a"));
    }
}
