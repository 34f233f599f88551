/*
 * Times two kinds of work on scene objects and prints the median of each. Run fills the shared
 * Runtime with objects and passes closures to Measure, which runs them round by round. Because
 * that Runtime is global, it is reset before, between and after the scenes, so that one scene's
 * objects don't weigh on the next.
 */
using System.Diagnostics;
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>A frame with 10,000 objects, and copies of a template.</summary>
internal static class ObjectBenchmark
{
    const int Count = 10_000;

    public static void Run()
    {
        Runtime.Reset();
        var targets = new Transform[Count];
        for (var i = 0; i < Count; i++)
            targets[i] = new SceneObject("idle", typeof(IdleScript)).Transform;
        Measure("frame, 10,000 scripts", 200, static () => Runtime.Current.Step());
        // Goes up by one each round, so that a round never writes the position that is already
        // there.
        var offset = 0f;
        Measure("all moved and placed anew", 200, () =>
        {
            offset++;
            foreach (var target in targets)
            {
                target.LocalPosition = new Vector3(offset, 0, 0);
                _ = target.Position;
            }
        });

        Runtime.Reset();
        var template = Tree(60, 10);
        Measure("copy and end of 60 objects with 10 components", 5000, () =>
        {
            EngineObject.DestroyNow(EngineObject.Copy(template));
            Runtime.Current.Scripts.StartNew();
        });
        Runtime.Reset();
    }

    static SceneObject Tree(int objects, int components)
    {
        var root = new SceneObject("root");
        // Starts at 1 because the root counts as well: 60 objects are the root and 59 parts.
        for (var i = 1; i < objects; i++)
            new SceneObject("part").Transform.SetParent(root.Transform);
        foreach (var target in root.ComponentsBelow(typeof(Transform)))
            for (var i = 0; i < components; i++)
                target.SceneObject.AddComponent(typeof(IdleScript));
        return root;
    }

    static void Measure(string name, int rounds, Action work)
    {
        var times = new double[rounds];
        for (var i = 0; i < rounds; i++)
        {
            var began = Stopwatch.GetTimestamp();
            work();
            times[i] = Stopwatch.GetElapsedTime(began).TotalMilliseconds;
        }

        // With 200 rounds this picks entry 100 of the sorted times, so a few rounds held up by
        // something else don't shift the result.
        Array.Sort(times);
        Console.WriteLine($"{name,-48} {times[rounds / 2],8:F3} ms");
    }
}
