/*
 * Packs each sample scene, loads its navigation mesh and measures path searches, straight tests
 * and the cost of changing obstacles. The mesh has to sit on a surface in the scene before Walk
 * and PutBoxes run, since they ask Navigation and not the mesh. Walk collects pairs of points and
 * has Report time both kinds of question on them. PutBoxes times each box as it is put down and
 * taken away, and passes the times to the given report. Print turns lists of microseconds into the
 * printed line.
 */
using System.Diagnostics;
using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;
using Kelmo.Packer;

/// <summary>
/// Walking in the scenes of the sample game. Of the ways whose ends lie over 70 metres apart, 95 of 100 take under 100
/// microseconds, straight tests under 10; a box costs no frame more than 2 milliseconds.
/// </summary>
static class NavigationBenchmark
{
    /// <summary>
    /// The fixed seed gives the same points and boxes in each run. Place and PutBoxes draw from the
    /// same sequence, so one more draw shifts all that come later.
    /// </summary>
    static readonly Random Dice = new(5);

    public static void Run()
    {
        foreach (var scene in (string[])["village", "glade"])
        {
            var sources = new SourceReader(new SourceFolder(
                Path.Combine(AppContext.BaseDirectory, "Defaults"), Path.Combine(SourceFolder(), "../game")));
            Bundle? packed = null;
            var time = ThreadClock.Time(() =>
                packed = Bundle.Open(new BundleBuilder("scene/" + scene, sources).Build([$"scene/{scene}.json"])));
            var bundle = packed!;
            var mesh = bundle.Load<NavigationMesh>(scene)!;
            Console.WriteLine(
                $"{scene}: packed in {time:F0} ms, {mesh.Pieces.Length} pieces, {mesh.ToArray().Length / 1024} KB");
            var holder = new SceneObject(scene);
            holder.AddComponent<NavigationSurface>().Mesh = mesh;
            Walk(mesh);
            // Clears away what packing and walking left behind, so that it weighs less on the box
            // times.
            GC.Collect();
            PutBoxes(static (_, _) => { });
            PutBoxes(Print);
            EngineObject.DestroyNow(holder);
            bundle.Unload(true);
        }
    }

    static void Walk(NavigationMesh mesh)
    {
        var way = new NavigationWay();
        var pairs = new List<(Vector3 From, Vector3 To)>();
        // Pairs are drawn until 1,000 have a complete way, so the scene must contain such pairs or
        // the loop does not end. The square that Place draws from has a diagonal of about 90, so
        // the ends lie towards opposite corners.
        while (pairs.Count < 1000)
            if ((Place(mesh), Place(mesh)) is var pair && Vector3.Distance(pair.Item1, pair.Item2) > 70
                && Navigation.FindWay(pair.Item1, pair.Item2, way) && way.Status == WayStatus.Complete)
                pairs.Add(pair);
        Report("ways over 70 m", pairs, pair => Navigation.FindWay(pair.From, pair.To, way));
        Report("straight tests", pairs, static pair => Navigation.IsStraightWayFree(pair.From, pair.To));
    }

    /// <summary>
    /// A question after each change: that is when its price is paid. In the first round code is still being compiled.
    /// </summary>
    static void PutBoxes(Action<string, List<double>> report)
    {
        // The columns are name, count, spread and size. A spread of 60 moves a box by up to 30
        // from (32, 0, -32), so x stays between 2 and 62; a spread of 0 keeps it in the middle.
        foreach (var (name, count, spread, size) in ((string, int, float, float)[])[
            ("a box", 1, 0, 1), ("a thousand on one spot", 1000, 1, 1), ("a thousand everywhere", 1000, 60, 1),
            ("a kilometre", 1, 0, 1000)])
        {
            var boxes = new List<SceneObject>();
            // ToList puts all boxes down before the first is taken away; a lazy sequence would
            // leave the list of boxes empty for the removals below.
            var times = Enumerable.Range(0, count).Select(_ => Time(() =>
            {
                var box = new SceneObject("box");
                box.Transform.Position = new Vector3(32, 0, -32)
                    + new Vector3(Dice.NextSingle() - 0.5f, 0, Dice.NextSingle() - 0.5f) * spread;
                box.AddComponent<NavigationObstacle>().Size = new Vector3(size * (0.5f + Dice.NextSingle()), 50, size);
                boxes.Add(box);
                Navigation.FindNearest(default, 1, out var _);
            })).ToList();
            times.AddRange(boxes.Select(static box => Time(() =>
            {
                EngineObject.DestroyNow(box);
                Navigation.FindNearest(default, 1, out var _);
            })));
            report(name + ", put down and taken away", times);
        }
    }

    /// <summary>
    /// The best of several runs each: asking for processor time would take longer than a straight test.
    /// </summary>
    static void Report<T>(string name, List<T> items, Action<T> work)
    {
        // Each item keeps its own best of 20 runs, so the median and worst compare items with each
        // other and not chance delays.
        var times = Enumerable.Repeat(double.MaxValue, items.Count).ToList();
        for (var run = 0; run < 20; run++)
        {
            for (var i = 0; i < items.Count; i++)
            {
                var start = Stopwatch.GetTimestamp();
                work(items[i]);
                times[i] = Math.Min(times[i], Stopwatch.GetElapsedTime(start).TotalMicroseconds);
            }
        }

        Print(name, times);
    }

    static double Time(Action work) => ThreadClock.Time(work) * 1000;

    /// <summary>
    /// Sorts the given list in place. Of 1,000 times it prints those at 500, 950 and 999; of the
    /// two times of a single box, all three figures are the larger one.
    /// </summary>
    static void Print(string name, List<double> times)
    {
        times.Sort();
        Console.WriteLine($"  {name}: median {times[times.Count / 2]:F1}, "
            + $"95 of 100 under {times[times.Count * 95 / 100]:F1}, worst {times[^1]:F1} us");
    }

    /// <summary>
    /// Draws from x 0 to 64 and z 0 to -64 until the point lies inside an area seen from above;
    /// height is left at 0.
    /// </summary>
    static Vector3 Place(NavigationMesh mesh)
    {
        while (true)
        {
            var point = new Vector3(Dice.NextSingle() * 64, 0, Dice.NextSingle() * -64);
            if (mesh.Graph.Areas.ToArray().Any(area => PlanOutline.Contains(area.Corners, new Vector2(point.X, point.Z), 0)))
                return point;
        }
    }

    /// <summary>
    /// The compiler fills in the path of this source file, so the sample game must still lie beside
    /// that folder when the benchmark runs.
    /// </summary>
    static string SourceFolder([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;
}
