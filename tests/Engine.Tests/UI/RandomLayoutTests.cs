/*
 * Checks layout that is kept up in small steps against layout done afresh. The test builds eight
 * nested lists, then repeats a round: a few random changes, an update, a snapshot, a rebuild of
 * everything and a second snapshot. Both snapshots must be equal. Lists are never destroyed and
 * rows never get children, so both fields hold live rectangles only.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>Changes nested lists at random: everything lies where a layout of the whole puts it.</summary>
[Collection("Engine")]
public sealed class RandomLayoutTests : UiWorld
{
    static readonly int Steps = Endurance.Choose(1000, 50_000);

    /// <summary>
    /// The fixed seed repeats the same changes in each run, so a failure can be replayed.
    /// </summary>
    readonly Random random = new(5);
    readonly List<UiRect> lists = [];
    readonly List<UiRect> rows = [];

    [Fact]
    public void Lists_follow_every_change()
    {
        // The first three go under the root, which also keeps Any from an empty collection; later
        // ones may nest in any list made so far.
        for (var i = 0; i < 8; i++)
            lists.Add(Below(i < 3 ? Root : Any(lists), "list", 300, 300, ListKinds[i % 3], typeof(ContentSizeFitter)));
        for (var step = 0; step < Steps; step++)
        {
            // Runs one to four changes, so that several can meet in one update.
            for (var i = random.Next(4); i >= 0; i--)
                Change();
            Canvas.UpdateAll();
            var places = Places();
            foreach (var rect in lists.Concat(rows))
                UiLayout.MarkForRebuild(rect);
            Canvas.UpdateAll();
            // Compared without tolerance: the full rebuild is the expected side.
            Assert.Equal(Places(), places);
        }
    }

    static Type[] ListKinds => [typeof(VerticalLayoutGroup), typeof(HorizontalLayoutGroup), typeof(GridLayoutGroup)];

    void Change()
    {
        var list = Any(lists);
        switch (random.Next(7))
        {
            case 0 or 1 when rows.Count < 30:
                rows.Add(Below(list, "row", 20, 20, typeof(LayoutElement)));
                break;
            case 2 when rows.Count > 0:
                var row = Any(rows);
                // Leaves the collection before it is destroyed, so no later step picks a dead row.
                rows.Remove(row);
                EngineObject.DestroyNow(row.SceneObject);
                break;
            case 3 when rows.Count > 0:
                Get<LayoutElement>(Any(rows)).MinHeight = random.Next(50);
                break;
            case 4:
                var parent = random.Next(3) == 0 ? Root.Transform : Any(lists);
                // A list must not move below itself, which would close a loop in the tree.
                if (!parent.IsChildOf(list))
                    list.SetParent(parent, false);
                break;
            case 5:
                var group = Get<LayoutGroup>(list);
                group.Enabled = !group.Enabled;
                break;
            case 6:
                list.SceneObject.SetActive(!list.SceneObject.OwnActive);
                break;
        }
    }

    List<(Vector3, Vector2)> Places() => [.. lists.Concat(rows)
        .Where(static rect => rect.SceneObject.Active)
        .Select(static rect => (rect.LocalPosition, rect.Rect.Size))];

    UiRect Any(List<UiRect> from) => from[random.Next(from.Count)];
}
