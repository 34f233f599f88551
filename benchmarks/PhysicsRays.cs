/*
 * Times physics queries against a wavy terrain mesh, then moving boxes and falling bodies above
 * it. Run sets up the terrain once and gives each kind of query to Measure, which calls it with
 * random places on the plane y = 0. Movers removes its boxes again before Bodies adds its own; the
 * last reset clears the rest.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>
/// A million rays a second against a terrain of 100,000 triangles, on one thread; shapes and bodies beside it.
/// </summary>
internal static class PhysicsRays
{
    /// <summary>
    /// Two triangles a cell make 224 * 224 * 2 = 100,352.
    /// </summary>
    const int Side = 224;
    const int Rays = 1_000_000;

    public static void Run()
    {
        Runtime.Reset();
        var terrain = new SceneObject("terrain").AddComponent<MeshCollider>();
        terrain.Mesh = Land();
        Measure("first query, with a tree to build", 1, static _ => Physics.RayCast(Vector3.Zero, Vector3.UnitY));
        // A new mesh needs a tree of its own, but by now the code has run once, so this figure
        // holds less of the start-up cost.
        terrain.Mesh = Land();
        Measure("the same for the next terrain", 1, static _ => Physics.RayCast(Vector3.Zero, Vector3.UnitY));
        Measure("rays straight down", Rays, static at => Physics.RayCast(at + 50 * Vector3.UnitY, -Vector3.UnitY));
        Measure("rays aslant", Rays, static at => Physics.RayCast(
            at + 50 * Vector3.UnitY, new Vector3(at.Z, -60, at.X)));
        // The ground rises to 4 at most and the lines end at a height of 10, so none of them
        // touches it.
        Measure("lines that end above the ground", Rays, static at =>
            Physics.LineCast(at + 50 * Vector3.UnitY, at + 10 * Vector3.UnitY));
        Measure("spheres straight down", 20_000, static at => Physics.SphereCast(
            at + 50 * Vector3.UnitY, 0.5f, -Vector3.UnitY, out _));
        Movers();
        Bodies();
        Runtime.Reset();
    }

    static void Movers()
    {
        var boxes = new Transform[1000];
        for (var i = 0; i < boxes.Length; i++)
            boxes[i] = new SceneObject("box").AddComponent<BoxCollider>().Transform;
        Measure("1,000 boxes moved, and a ray after them", 200, at =>
        {
            // Rows of 32 boxes, 3 apart: box 33 stands at (-45, 30, -45). The random place adds at
            // most 1 each way, enough to move the boxes from one call to the next.
            for (var i = 0; i < boxes.Length; i++)
                boxes[i].Position = new Vector3(i % 32 * 3 - 48, 30, i / 32 * 3 - 48) + at * 0.01f;
            Physics.RayCast(at + 50 * Vector3.UnitY, -Vector3.UnitY);
        });
        foreach (var box in boxes)
            EngineObject.DestroyNow(box.SceneObject);
    }

    static void Bodies()
    {
        for (var i = 0; i < 200; i++)
        {
            var body = new SceneObject("box").AddComponent<BoxCollider>();
            // Twenty a row and 2 apart, at a height of 12, so they have some way to fall to the
            // ground.
            body.Transform.Position = new Vector3(i % 20 * 2 - 20, 12, i / 20 * 2 - 10);
            body.SceneObject.AddComponent<Rigidbody>();
        }

        Measure("fixed steps of 0.02 s with 200 bodies falling on it", 100, static _ => Physics.Simulate(0.02f));
    }

    /// <summary>
    /// With u and v from 0 to 1 the land reaches 112 from the middle each way, so the places in
    /// Measure, within 100, lie above it.
    /// </summary>
    static Mesh Land() => new MeshBuilder().AddGrid(Side, Side, static (u, v) =>
    {
        var (x, z) = ((u - 0.5f) * Side, (v - 0.5f) * Side);
        return (new Vector3(x, 4 * MathF.Sin(x / 9) * MathF.Cos(z / 7), z), Vector3.UnitY);
    }).Build("land");

    static void Measure(string name, int count, Action<Vector3> work)
    {
        // The places are drawn before the clock starts, and the fixed seed gives the same ones in
        // each run.
        var random = new Random(5);
        var places = new Vector3[count];
        for (var i = 0; i < count; i++)
            places[i] = new Vector3(
                random.Next(-100, 100) + random.NextSingle(), 0, random.Next(-100, 100) + random.NextSingle());
        var best = double.MaxValue;
        // A single call gets one round only: a second would find the tree already built and hide
        // the very cost being measured.
        for (var round = 0; round < (count == 1 ? 1 : 3); round++)
        {
            var begin = ThreadClock.Milliseconds;
            foreach (var place in places)
                work(place);
            best = Math.Min(best, ThreadClock.Milliseconds - begin);
        }

        // The best time is in milliseconds for the whole round: 1,000,000 calls in 500 ms are 0.5
        // us each and 2,000,000 a second.
        Console.WriteLine($"{name,-52} {best * 1000 / count,9:F2} us each, {count / best * 1000,10:N0} a second");
    }
}
