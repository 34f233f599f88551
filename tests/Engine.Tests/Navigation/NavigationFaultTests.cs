/*
 * Feeds the navigation odd boxes, missing or empty ground and damaged mesh data, and expects plain
 * answers or a known kind of refusal. The grounds and boxes come from DrawnGround, and the
 * questions go to the shared Engine.Navigation on the engine's thread. The random tests use fixed
 * seeds, so a failure can be repeated. The last test asks the same questions again and again and
 * expects no allocations.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class NavigationFaultTests(EngineThread engine)
{
    [Fact]
    public void Odd_boxes_neither_stop_nor_slow_anybody() => engine.Run(() =>
    {
        DrawnGround.Enter([.. Enumerable.Repeat(new string('.', 20), 20)]);
        // No size, NaN, an infinite depth and a place far away: none of these may block the
        // straight way through (10, 10).
        var boxes = new List<SceneObject>
        {
            DrawnGround.PutBox(new(10, 0, 10), default),
            DrawnGround.PutBox(new(10, 0, 10), new(float.NaN)),
            DrawnGround.PutBox(new(10, 0, 10), new(1, 1, float.PositiveInfinity)),
            DrawnGround.PutBox(new(1e30f, 0, 10), new(1)),
        };
        Assert.Equal("Complete: 1 10, 19 10", Way());

        var random = new Random(1);
        // Centres lie between 10 and 11 and sizes between 1 and 2, so the heap stays within 9 to
        // 12 on both axes, and the way round it is little longer than the straight 18 m.
        for (var i = 0; i < 1000; i++)
            boxes.Add(DrawnGround.PutBox(
                new(10 + random.NextSingle(), 0, 10 + random.NextSingle()),
                new(1 + random.NextSingle(), 1, 1 + random.NextSingle())));
        Assert.InRange(DrawnGround.Length(new(1, 0, 10), new(19, 0, 10)), 18, 19);
        // This one covers the whole ground. No place is left to start from, so the answer is none
        // and not a partial way.
        var large = DrawnGround.PutBox(new(10, 0, 10), new(1000));
        Assert.Equal("none", Way());
        EngineObject.DestroyNow(large);
        // The odd boxes are in this list too, so the ground is bare again for the last question.
        boxes.ForEach(static box => EngineObject.DestroyNow(box));
        Assert.Equal("Complete: 1 10, 19 10", Way());

        static string Way() => DrawnGround.Way(new(1, 0, 10), new(19, 0, 10));
    });

    [Fact]
    public void Without_ground_there_is_an_answer_too() => engine.Run(() =>
    {
        Assert.Equal("none", DrawnGround.Way(default, default));
        Assert.False(Engine.Navigation.IsStraightWayFree(default, default));
        Assert.False(Engine.Navigation.FindNearest(default, 1, out _));
        // A mesh without pieces must answer like no mesh at all, even with a box in it.
        new SceneObject("empty").AddComponent<NavigationSurface>().Mesh = new NavigationMesh([], []);
        DrawnGround.PutBox(default, Vector3.One);
        Assert.Equal("none", DrawnGround.Way(default, default));
    });

    /// <summary>Whatever changes in the file, it is refused as damaged or gives answers.</summary>
    [Fact]
    public void A_damaged_mesh_is_refused_or_answers() => engine.Run(() =>
    {
        var bytes = DrawnGround.Make("..#..", "..#..", ".....", "#.#.#").ToArray();
        var random = new Random(3);
        var way = new NavigationWay();
        var refused = 0;
        for (var i = 0; i < 4000; i++)
        {
            // Taking a range of an array copies it, so bytes stays whole for the next round.
            // Between half and all of it is kept.
            var damaged = bytes[..random.Next(bytes.Length / 2, bytes.Length + 1)];
            // Next(4) gives 0 to 3 and the loop still runs at 0, so one to four bytes are
            // overwritten.
            for (var count = random.Next(4); count >= 0; count--)
                damaged[random.Next(damaged.Length)] = (byte)random.Next(256);
            try
            {
                var holder = new SceneObject("damaged");
                holder.AddComponent<NavigationSurface>().Mesh =
                    NavigationMesh.Read(new BinaryReader(new MemoryStream(damaged)));
                DrawnGround.PutBox(new(1.5f, 0, 2.5f), Vector3.One);
                Engine.Navigation.FindWay(new(0.5f, 0, 0.5f), new(4.5f, 0, 0.5f), way);
                Engine.Navigation.IsStraightWayFree(new(0.5f, 0, 0.5f), new(4.5f, 0, 0.5f));
                EngineObject.DestroyNow(holder);
            }
            catch (Exception exception) when (exception is AssetFormatException or ArgumentException or IOException)
            {
                // Exceptions of other kinds pass the filter by and fail the test.
                refused++;
            }
        }

        // Both outcomes have to occur: 1000 refusals show that damage is noticed, and at least one
        // mesh must get through to the questions.
        Assert.InRange(refused, 1000, 3999);
    });

    [Fact]
    public void Questions_leave_no_garbage() => engine.Run(() =>
    {
        DrawnGround.Enter("..#..", "..#..", ".....", "#.#.#");
        DrawnGround.PutBox(new(1.5f, 0, 2.5f), new(0.2f));
        Engine.Navigation.AddLink(new NavigationLink(new(1.5f, 0, 0.5f), new(3.5f, 0, 0.5f), 0, true, 1));
        var way = new NavigationWay();
        // What the first round sets up is not measured. The same way is handed in again each time,
        // so its storage can be used again.
        Ask();
        Assert.Equal(0, Allocations.OfTenFrames(Ask));

        void Ask()
        {
            Engine.Navigation.FindWay(new(0.5f, 0, 0.5f), new(4.5f, 0, 0.5f), way);
            Engine.Navigation.IsStraightWayFree(new(0.5f, 0, 0.5f), new(4.5f, 0, 2.5f));
            Engine.Navigation.FindNearest(new(2.5f, 0, 0.5f), 1, out _);
        }
    });
}
