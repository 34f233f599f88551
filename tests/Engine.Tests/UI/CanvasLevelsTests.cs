/*
 * Checks `CanvasLevels` on 200 seeded random layouts of 1 to 120 rectangles: `Sorted` must return
 * each index once, keep overlapping items in the order they were added, and need no more look
 * changes than that order.
 */
namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class CanvasLevelsTests : UiWorld
{
    [Fact]
    public void What_overlaps_keeps_its_order_and_looks_come_together()
    {
        var random = new Random(11);
        var levels = new CanvasLevels();
        for (var round = 0; round < 200; round++)
        {
            levels.Clear();
            var added = new List<(Rect Area, int Look)>();
            for (var i = random.Next(120); i >= 0; i--)
            {
                var area = new Rect(random.Next(100), random.Next(100), random.Next(1, 30), random.Next(1, 30));
                added.Add((area, random.Next(4)));
                levels.Add(area, added[^1].Look);
            }

            var sorted = levels.Sorted.ToArray().Select(static entry => entry.Item).ToArray();
            Assert.Equal(Enumerable.Range(0, added.Count), sorted.Order());
            // Compares pairs, not just neighbours: a later item may move ahead of an earlier one
            // only if their areas don't overlap.
            for (var i = 0; i < sorted.Length; i++)
                for (var j = i + 1; j < sorted.Length; j++)
                    Assert.True(sorted[i] < sorted[j] || !added[sorted[i]].Area.Overlaps(added[sorted[j]].Area));
            Assert.True(Draws(sorted) <= Draws(Enumerable.Range(0, added.Count)));

            // Counts neighbours whose looks differ; looks 0, 0, 1, 0 give 2.
            int Draws(IEnumerable<int> order) =>
                order.Zip(order.Skip(1)).Count(pair => added[pair.First].Look != added[pair.Second].Look);
        }
    }
}
