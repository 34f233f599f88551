/*
 * Checks which enter and leave events AoiManager raises as watchers and markers are added, moved
 * and removed. The constructor lets all types write to one log, with + for enter and - for leave.
 * Most steps change the tracker and then call Expect, which runs one Update and compares what that
 * raised. The two tests with random places keep a model of their own beside the tracker instead.
 */
using System.Numerics;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests.Entities;

public class AoiManagerTests
{
    const float Enter = 39;
    /// <summary>
    /// Wider than Enter, so that a marker on the border doesn't flicker: at distance 42 one that is
    /// seen stays seen, and one that isn't stays unseen.
    /// </summary>
    const float Leave = 45;
    readonly AoiManager tracker = new();
    readonly List<string> log = [];

    public AoiManagerTests()
    {
        tracker.SetEnabled(true);
        for (var type = AoiType.MainRole; type < AoiType.AoiCount; type++)
        {
            tracker.SetEnterDelegate(type, (kind, id) => log.Add($"+{kind} {id}"));
            tracker.SetLeaveDelegate(type, (kind, id) => log.Add($"-{kind} {id}"));
        }
    }

    [Fact]
    public void Walk_past_many_markers_gives_the_events_that_the_radii_predict()
    {
        // Fixed seeds give the same places in each run, so a failure can be repeated.
        var random = new Random(3);
        var markers = Enumerable.Range(0, 2000)
            .Select(_ => new Vector2(random.NextSingle() * 2000 - 1000, random.NextSingle() * 400 - 200)).ToArray();
        for (var i = 0; i < markers.Length; i++)
            tracker.AddObject(false, AoiType.NPC, i, markers[i]);
        var position = new Vector2(-1000, 0);
        var hero = tracker.AddObject(true, AoiType.MainRole, 1, position);

        var seen = new bool[markers.Length];
        var counted = position;
        var expected = new List<string>();
        for (var step = 0; step < 2000; step++)
        {
            // A watcher lets go of markers only when it has gone half the enter radius since it last did.
            var hasMoved = step == 0 || Vector2.Distance(counted, position) > Enter / 2;
            if (hasMoved)
                counted = position;
            for (var i = 0; i < markers.Length; i++)
            {
                var distance = Vector2.Distance(position, markers[i]);
                // Entering is tested at each step, leaving only when hasMoved. The hero goes 1 to
                // 1.42 a step, so the 19.5 are passed after 14 to 20 steps, and a marker may stay
                // seen beyond 45 until then.
                if (seen[i] ? hasMoved && distance > Leave : distance < Enter)
                {
                    expected.Add($"{step} {(seen[i] ? '-' : '+')}NPC {i}");
                    seen[i] = !seen[i];
                }
            }

            log.Clear();
            tracker.Update();
            // Both sides are sorted, since the order within one Update is left open; the step
            // number shows where a mismatch began.
            Assert.Equal(expected.Order(), log.Select(line => $"{step} {line}").Order());
            expected.Clear();
            position += new Vector2(1, MathF.Sin(step * 0.01f));
            tracker.UpdatePosition(hero, position);
        }
    }

    [Fact]
    public void Every_marker_near_any_watcher_is_seen()
    {
        var random = new Random(5);
        var positions = new Dictionary<int, Vector2>();
        // ToArray makes Add run once for each id; left lazy, each later pass over the sequence
        // would add the objects again.
        var watchers = Enumerable.Range(0, 10).Select(i => Add(AoiType.MainRole, i)).ToArray();
        var markers = Enumerable.Range(0, 200).Select(i => Add(AoiType.Door, i)).ToArray();
        var seen = new HashSet<int>();
        // These take the place of the logging callbacks. Add and Remove return false on a repeat,
        // so a door must enter once and leave once, however many watchers are near.
        tracker.SetEnterDelegate(AoiType.Door, (_, id) => Assert.True(seen.Add(id)));
        tracker.SetLeaveDelegate(AoiType.Door, (_, id) => Assert.True(seen.Remove(id)));

        for (var step = 0; step < 300; step++)
        {
            tracker.Update();
            for (var i = 0; i < markers.Length; i++)
            {
                var nearest = watchers.Min(watcher => Vector2.Distance(positions[watcher], positions[markers[i]]));
                // Only this direction is checked, because a door may rightly stay seen for a while
                // after it is out of reach.
                if (nearest < Enter)
                    Assert.Contains(i, seen);
            }

            foreach (var key in watchers.Concat(markers).Where(_ => random.Next(4) == 0))
                tracker.UpdatePosition(key, positions[key] = Anywhere());
        }

        // Once all have moved, nobody sees what is out of reach.
        foreach (var key in watchers)
            tracker.UpdatePosition(key, positions[key] = new Vector2(5000, 5000));
        tracker.Update();
        Assert.Empty(seen);

        Vector2 Anywhere() => new(random.NextSingle() * 600, random.NextSingle() * 600);

        int Add(AoiType type, int id)
        {
            var position = Anywhere();
            var key = tracker.AddObject(type == AoiType.MainRole, type, id, position);
            positions.Add(key, position);
            return key;
        }
    }

    [Fact]
    public void Marker_of_one_watcher_is_free_when_that_watcher_goes()
    {
        tracker.AddObject(true, AoiType.MainRole, 1, Vector2.Zero);
        var second = tracker.AddObject(true, AoiType.MainRole, 2, new Vector2(20, 0));
        tracker.AddObject(false, AoiType.NPC, 1, new Vector2(10, 0));
        tracker.AddObject(false, AoiType.NPC, 2, new Vector2(-50, 0));
        // Both watchers are 10 away from NPC 1, yet it enters once. They are 20 apart and don't
        // report each other.
        Expect("+NPC 1");

        tracker.RemoveObject(AoiType.MainRole, 1);
        // The remaining watcher finds the marker anew, so it enters a second time.
        Expect("+NPC 1");
        tracker.SetWatcher(second, false);
        Expect();
        tracker.AddObject(true, AoiType.MainRole, 1, new Vector2(-15, 0));
        // No longer a watcher, MainRole 2 is now a marker itself, 35 away from the new one; NPC 1
        // is 25 away and NPC 2 is 35.
        Expect("+MainRole 2", "+NPC 1", "+NPC 2");
        tracker.RemoveObject(AoiType.NPC, 1);
        tracker.Clear();
        Expect();
    }

    [Fact]
    public void Keys_radii_and_switches()
    {
        tracker.SetEnabled(false);
        Assert.Equal(42_345_678, tracker.AddObject(false, AoiType.SceneEffect, 12_345_678, Vector2.Zero));
        // Ids that differ only above their last seven digits share a key. The first object stays
        // as it was: below, it enters under its own id and at its own place.
        Assert.Equal(42_345_678, tracker.AddObject(true, AoiType.SceneEffect, 2_345_678, new Vector2(500, 0)));
        Assert.Equal(19_999_995, tracker.AddObject(false, AoiType.NPC, -5, new Vector2(0, 30)));
        var hero = tracker.AddObject(true, AoiType.MainRole, 1, Vector2.Zero);
        Expect();
        tracker.SetEnabled(true);
        // What was added while the tracker was off is kept and reported by the first Update after
        // it is on.
        Expect("+NPC -5", "+SceneEffect 12345678");

        // A negative radius, an unknown type and NaN are each ignored: had the 10 been taken, NPC
        // -5 at distance 30 would leave.
        tracker.SetTypeRadius(AoiType.NPC, 10, -1);
        tracker.SetTypeRadius((AoiType)24, 10, 12);
        tracker.SetTypeRadius(AoiType.SceneEffect, float.NaN, 1);
        Expect();
        tracker.SetTypeRadius(AoiType.NPC, 10, 12);
        Expect("-NPC -5");

        // The smallest radius decides what counts as a move: now more than 5.
        tracker.UpdatePosition(hero, new Vector2(0, -5));
        // From here the NPC at 30 is 11 away, inside the leave radius but not within 10, so it
        // doesn't come back; from 21 it is 9 away and does.
        tracker.UpdatePosition(hero, new Vector2(0, 19));
        Expect();
        tracker.UpdatePosition(hero, new Vector2(0, 21));
        Expect("+NPC -5");
    }

    [Fact]
    public void Callbacks_may_change_everything()
    {
        EngineEar.Expect("A script failed.");
        for (var i = 0; i < 10; i++)
            tracker.AddObject(false, AoiType.NPC, i, new Vector2(i, 0));
        tracker.AddObject(true, AoiType.MainRole, 1, Vector2.Zero);
        tracker.SetEnterDelegate(AoiType.NPC, (_, id) =>
        {
            log.Add($"{id}");
            tracker.Update();
            tracker.RemoveObject(AoiType.NPC, id + 1);
            tracker.AddObject(false, AoiType.Door, id, Vector2.Zero);
            if (id == 4)
                throw new InvalidOperationException("A script failed.");
            if (id == 6)
                tracker.Clear();
        });

        // Each callback removes the next NPC, so the odd ones never enter. The inner Update raises
        // nothing, the exception at 4 doesn't stop 6, and Clear at 6 drops 8 and 9 together with
        // the new doors.
        Expect("0", "2", "4", "6");
        Expect();
    }

    /// <summary>
    /// Events must be given in ordinal order, + before -; no arguments mean that nothing may
    /// happen. The log is cleared first, so only what this Update raises counts.
    /// </summary>
    void Expect(params string[] events)
    {
        log.Clear();
        tracker.Update();
        Assert.Equal(events, log.Order(StringComparer.Ordinal));
    }
}
