/*
 * Floats crates, an entity and a walker in a box of water and checks how they dive, come to rest,
 * swim and splash. Tests with a scene run on the engine thread through engine.Run; those that step
 * it call Begin first, which sets up the client and the clock, then fill the scene and move time
 * on with Step. At the default 50 frames a second, 50 steps are one second, and the counts below
 * rest on that. How a body is cut and joined into floating points is also checked directly.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class WaterTests(EngineThread engine)
{
    /// <summary>
    /// Height of the water's top. AddWater puts its object here and hangs the box below it, centre
    /// 5 down and 10 high, so the water reaches from -10.3 to -0.3.
    /// </summary>
    const float Surface = -0.3f;

    /// <summary>The crate that the documents show, which takes five seconds.</summary>
    [Theory]
    [InlineData(20)]
    [InlineData(60)]
    [InlineData(200)]
    public void A_crate_dives_comes_up_and_floats_level(int frameRate) => engine.Run(() =>
    {
        Begin(frameRate);
        AddWater();
        // Whole-number division makes two rows of four: crate 5 gets x = 5 % 4 * 4 - 6 = -2 and z
        // = 5 / 4 * 4 - 6 = -2.
        var crates = Enumerable.Range(0, 8).Select(i => AddCrate(new Vector3(i % 4 * 4 - 6, 3, i / 4 * 4 - 6))).ToArray();
        var ashore = AddCrate(new Vector3(30, 0, 0));
        foreach (var crate in crates)
            crate.EulerAngles = new Vector3(12, 30, 8);

        // The water's strength is a matter of chance, and with it how deep a single crate dives, and how soon it comes to rest.
        var lowest = new float[crates.Length];
        var highest = new float[crates.Length];
        // A crate that never dives a metre deep keeps this value, which drags the average far out
        // of its range.
        Array.Fill(highest, float.MinValue);
        for (var frame = 0; frame < 5 * frameRate; frame++)
        {
            Step(1);
            for (var i = 0; i < crates.Length; i++)
            {
                lowest[i] = Math.Min(lowest[i], crates[i].Position.Y);
                // Heights count only once the crate has been below -1.3; otherwise its start at 3
                // would pass for the height to which it comes up.
                if (lowest[i] < Surface - 1)
                    highest[i] = Math.Max(highest[i], crates[i].Position.Y);
            }
        }

        Assert.InRange(lowest.Average(), Surface - 4, Surface - 1);
        Assert.InRange(highest.Average(), Surface - 0.5f, Surface + 1);
        Assert.InRange(crates.Average(static crate => crate.Position.Y), Surface - 0.8f, Surface + 0.5f);
        Step(10 * frameRate);

        // At one moment or another a crate lies deeper, and seldom one dives again.
        var heights = new float[crates.Length];
        for (var frame = 0; frame < 4 * frameRate; frame++)
        {
            Step(1);
            for (var i = 0; i < crates.Length; i++)
            {
                // Adds each frame's share, so the sum is a mean over four seconds: at 20 frames a
                // second, 80 shares of one eightieth.
                heights[i] += crates[i].Position.Y / (4 * frameRate);
                Assert.InRange(crates[i].Position.Y, Surface - 1.5f, Surface + 0.8f);
            }
        }

        Assert.InRange(heights.Average(), Surface - 0.2f, Surface + 0.1f);
        Assert.All(crates, static crate => Assert.True(crate.Up.Y > 0.99f, $"{crate.Up}"));
        Assert.True(ashore.Position.Y < -100);
    });

    [Fact]
    public void Physics_takes_short_steps_only_while_something_floats() => engine.Run(() =>
    {
        Begin();
        AddWater();
        var watch = new SceneObject("Watch").AddComponent<StepWatch>();
        ExpectSteps(5);
        var crate = AddCrate(new Vector3(0, 1, 0));
        // Falls beside the water, which ends at 10. When the first crate is gone, this one with
        // its Buoyancy must not keep the steps short.
        AddCrate(new Vector3(30, 1, 0));
        Step(20);
        ExpectSteps(50);

        // An update in place sets the client's step anew, and scripts may set theirs.
        GameClock.FixedStep = SettingsScripts.FixedStep;
        ExpectSteps(50);
        // While a crate floats, 50 steps a second go on, yet the property must still read 0.1.
        // Once the crate is gone that value takes effect, as 10 steps a second.
        GameClock.FixedStep = 0.1f;
        ExpectSteps(50);
        Assert.Equal(0.1f, GameClock.FixedStep);
        EngineObject.Destroy(crate.SceneObject);
        Step(5);
        ExpectSteps(10);

        // Of a second. Lengths are rounded.
        void ExpectSteps(int count)
        {
            // Fifty frames are one second here, so the count is one divided by the step: 0.02
            // gives 50, and 49 to 51 pass.
            watch.Count = 0;
            Step(50);
            Assert.InRange(watch.Count, count - 1, count + 1);
        }
    });

    [Fact]
    public void Entities_fall_and_are_pushed_only_in_the_water() => engine.Run(() =>
    {
        Begin();
        AddWater();
        var entities = EntityManager.Current;
        entities.CreateEntityFromTemplate(null);
        var node = entities.GetEntities().Values.Single().Model.Node!;
        var body = node.AddComponent<Rigidbody>();
        body.IsKinematic = true;
        node.AddComponent<BoxCollider>();
        node.AddComponent<Buoyancy>();
        foreach (var (height, isSwimming) in new[] { (5f, false), (-1, true), (5, false) })
        {
            node.Transform.Position = new Vector3(0, height, 0);
            Step(10);
            Assert.Equal(isSwimming, !body.IsKinematic && body.UseGravity);
        }

        // From one water to the next, which is drained then.
        AddWater().Transform.Position = new Vector3(19, Surface, 0);
        // The second water spans 9 to 29 and the first ends at 10, so 9.5 lies in both. Leaving
        // one while still in the other must not end the swimming.
        foreach (var place in new[] { 0f, 9.5f, 19 })
        {
            node.Transform.Position = new Vector3(place, -1, 0);
            Step(3);
            Assert.True(body.UseGravity, $"{place}");
        }

        // Copied to an array first, since the loop destroys objects of the kind it searches. The
        // body is in the second water then and never crosses its edge.
        foreach (var water in Runtime.Current.Objects.All<SceneObject>().Where(static found => found.Name == "Water").ToArray())
            EngineObject.DestroyNow(water);
        Step(3);
        Assert.True(body.IsKinematic && !body.UseGravity);
    });

    [Fact]
    public void Who_enters_the_water_leaves_a_splash_for_two_seconds() => engine.Run(() =>
    {
        Begin();
        AddWater();
        var splash = new SceneObject("Splash");
        // Splashes counts active objects only, so the inactive pattern is left out although its
        // name fits.
        splash.SetActive(false);
        var walker = new SceneObject("Walker", typeof(BoxCollider), typeof(Rigidbody), typeof(RippleCreator));
        walker.FindComponent<Rigidbody>()!.IsKinematic = true;
        walker.FindComponent<RippleCreator>()!.SplashEffect = splash;
        var gate = new SceneObject("Gate").AddComponent<BoxCollider>();
        (gate.IsTrigger, gate.Transform.Position) = (true, new Vector3(40, 0, 0));
        foreach (var (place, count) in new[] { (40, 0), (14, 0), (4, 1) })
        {
            walker.Transform.Position = new Vector3(place, -1, 2);
            Step(5);
            Assert.Equal(count, Splashes().Length);
        }

        Assert.True(Vector3.Distance(new Vector3(4, Surface, 2), Splashes()[0].Transform.Position) < 0.001f);
        // With the five frames before, 95 make 1.9 seconds; ten more make 2.1, so the two checks
        // lie on either side of two seconds.
        Step(90);
        Assert.Single(Splashes());
        Step(10);
        Assert.Empty(Splashes());

        SceneObject[] Splashes() => [.. Runtime.Current.Objects.All<SceneObject>()
            .Where(found => found.Active && found.Name.StartsWith("Splash", StringComparison.Ordinal))];
    });

    /// <summary>
    /// Cuts run along three axes: 2 slices give 8 parts, 3 give 27 and 10 give 1000. Eight are
    /// below the limit of 16 and stay; a limit of 1 is expected to join nothing.
    /// </summary>
    [Theory]
    [InlineData(2, 16, 8)]
    [InlineData(3, 16, 16)]
    [InlineData(3, 1, 27)]
    [InlineData(10, 2, 2)]
    public void Parts_are_joined_to_the_limit(int slices, int limit, int expected)
    {
        var parts = FloatingParts.Slice(new Bounds(Vector3.Zero, new Vector3(2)), slices);
        FloatingParts.Weld(parts, limit);
        Assert.Equal(expected, parts.Count);
        Assert.All(parts, static part => Assert.True(Vector3.Abs(part) is { X: < 1, Y: < 1, Z: < 1 }));
    }

    [Fact]
    public void Only_what_lies_within_a_concave_mesh_floats() => engine.Run(() =>
    {
        // A ring: its middle is empty.
        var ring = new SceneObject("Ring").AddComponent<MeshCollider>();
        ring.Mesh = new MeshBuilder()
            .AddLathe(default, 24, new(1, -0.5f), new(2, -0.5f), new(2, 0.5f), new(1, 0.5f), new(1, -0.5f)).Build("Ring");
        // Set so that the end can show that KeepInside leaves the flag as it was. Taken as a
        // convex hull, the ring would have its hole filled.
        ring.IsConvex = true;
        var parts = FloatingParts.Slice(ring.Bounds, 5);
        FloatingParts.KeepInside(parts, ring, default);
        Assert.True(ring.IsConvex);
        Assert.InRange(parts.Count, 20, 100);
        Assert.All(parts, static part => Assert.InRange(new Vector2(part.X, part.Z).Length(), 1, 2));
    });

    [Fact]
    public void What_cannot_float_does_no_harm() => engine.Run(() =>
    {
        Begin();
        AddWater();
        _ = new SceneObject("Nothing", typeof(Buoyancy));
        var thing = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        thing.AddComponent<Buoyancy>().SlicesPerAxis = 0;
        AddCrate(default).FindComponent<Buoyancy>()!.Density = 0;
        // That many slices on three axes could never be held in memory, so the number has to be
        // limited before parts are made.
        AddCrate(default).FindComponent<Buoyancy>()!.SlicesPerAxis = int.MaxValue;
        Step(20);
        Assert.DoesNotContain(EngineEar.Lines, static line => line.Kind == LogKind.Error);
        Assert.NotNull(thing.FindComponent<Rigidbody>());
    });

    static void Begin(int frameRate = 50)
    {
        // The fixed step is set for each test, since the one on short steps leaves it at 0.1.
        _ = new Client();
        ProjectLayers.Fill();
        (GameClock.CaptureFrameRate, GameClock.FixedStep) = (frameRate, SettingsScripts.FixedStep);
    }

    static void Step(int frames)
    {
        for (var i = 0; i < frames; i++)
            Runtime.Current.Step();
    }

    static SceneObject AddWater()
    {
        var water = new SceneObject("Water") { Layer = GameDefines.Current.LayerWater };
        water.Transform.Position = new Vector3(0, Surface, 0);
        var room = water.AddComponent<BoxCollider>();
        (room.IsTrigger, room.Size, room.Centre) = (true, new Vector3(20, 10, 20), new Vector3(0, -5, 0));
        return water;
    }

    static Transform AddCrate(Vector3 place)
    {
        var crate = new SceneObject("Crate", typeof(BoxCollider), typeof(Rigidbody), typeof(Buoyancy));
        crate.Transform.Position = place;
        crate.FindComponent<BoxCollider>()!.Size = new Vector3(0.9f, 0.5f, 0.9f);
        var body = crate.FindComponent<Rigidbody>()!;
        (body.Mass, body.Drag, body.AngularDrag) = (40, 0.5f, 1);
        crate.FindComponent<Buoyancy>()!.Density = 500;
        return crate.Transform;
    }

    sealed class StepWatch : ScriptComponent
    {
        public int Count { get; set; }

        protected internal override void OnFixed() => Count++;
    }
}
