/*
 * Keeps a record of each watcher and marker and finds, on each Update, which markers enter or
 * leave a range. Update first settles the near pairs of earlier runs, then lets go of markers
 * beyond the leave radius, then sorts the records into moved and still ones and compares those of
 * which one side has moved. What it finds gathers in a list of events, raised last, to script
 * functions before delegates. HasMoved links the steps: changes from outside set it, and Classify
 * clears it once the earlier steps have read it.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Tells scripts which markers come into the range of a watcher and which leave it. A marker is seen by one watcher
/// at a time. Only what has moved far enough is compared anew; markers just out of range are tested every time.
/// </summary>
public sealed class AoiManager : Singleton<AoiManager>
{
    const int IdsPerType = 10_000_000;
    const float DefaultEnterRadius = 39;
    const float DefaultLeaveRadius = 45;
    const float NearFactor = 2.5f;
    const float MoveFactor = 0.25f;

    /// <summary>
    /// Indexed by type. The constructor fills from slot 1, so slot 0 has radii of zero, within
    /// which nothing can enter, until SetTypeRadius sets it.
    /// </summary>
    readonly Radii[] radii = new Radii[(int)AoiType.AoiCount + 1];
    readonly Dictionary<int, AoiRecord> records = [];
    readonly Dictionary<AoiType, aoiDelegate> enterFunctions = [];
    readonly Dictionary<AoiType, aoiDelegate> leaveFunctions = [];
    readonly Dictionary<AoiType, aoiDelegate> enterDelegates = [];
    readonly Dictionary<AoiType, aoiDelegate> leaveDelegates = [];
    readonly List<(AoiRecord Watcher, AoiRecord Marker)> nearPairs = [];
    readonly List<AoiRecord> movedWatchers = [];
    readonly List<AoiRecord> stillWatchers = [];
    readonly List<Spot> movedMarkers = [];
    readonly List<Spot> stillMarkers = [];
    readonly List<(AoiRecord Marker, bool HasEntered)> events = [];
    float smallestEnterRadius = DefaultEnterRadius;
    /// <summary>
    /// A quarter of the squared radius is half the radius: 39 * 39 * 0.25 = 380.25, so a move
    /// counts beyond 19.5.
    /// </summary>
    float moveThresholdSquared = DefaultEnterRadius * DefaultEnterRadius * MoveFactor;
    bool isEnabled;
    /// <summary>
    /// Stops a callback that calls Update from starting a second run while the events are being
    /// read.
    /// </summary>
    bool isUpdating;

    public AoiManager() => radii.AsSpan(1).Fill(new Radii(DefaultEnterRadius, DefaultLeaveRadius));

    public delegate void aoiDelegate(AoiType type, int typeid);

    public void SetEnabled(bool enabled) => isEnabled = enabled;

    /// <summary>Ignored for a negative radius and for a type that does not exist.</summary>
    public void SetTypeRadius(AoiType type, float enter, float leave)
    {
        // The negated test also turns away NaN, and the cast makes a negative type a huge number,
        // so one comparison covers both ends of the array.
        if (!(enter >= 0 && leave >= 0) || (uint)type >= radii.Length)
            return;
        radii[(int)type] = new Radii(enter, leave);
        // The threshold follows the smallest enter radius set so far and never grows again. An
        // enter radius of 20 lowers it to 100, a way of 10.
        if (enter < smallestEnterRadius)
        {
            smallestEnterRadius = enter;
            moveThresholdSquared = enter * enter * MoveFactor;
        }

        // Watchers count as moved so that the next Update applies the new radii to markers that
        // stand still.
        foreach (var record in records.Values)
            record.HasMoved |= record.IsWatcher;
    }

    /// <summary>Gives the object's key. One that is already there stays as it is.</summary>
    public int AddObject(bool watcher, AoiType type, int typeid, Vector2 position)
    {
        var key = MakeKey(type, typeid);
        if (!records.ContainsKey(key))
            records.Add(key, new AoiRecord(type, typeid, position, watcher));
        return key;
    }

    /// <summary>Raises no leave event.</summary>
    public void RemoveObject(AoiType type, int typeid)
    {
        if (!records.Remove(MakeKey(type, typeid), out var record))
            return;
        // Near pairs and waiting events may still hold the record; this flag makes them pass over
        // it.
        record.IsRemoved = true;
        record.SeenBy?.Seen.Remove(record);
        ReleaseSeen(record);
    }

    /// <summary>A short way does not count as a move until it adds up.</summary>
    public void UpdatePosition(int key, Vector2 position)
    {
        if (!records.TryGetValue(key, out var record))
            return;
        // Position is stored even for a short way, since distances are measured from it.
        // CountedPosition stays behind: with the default threshold, two steps of 10 in one
        // direction count at the second, as 400 exceeds 380.25.
        record.Position = position;
        if (Vector2.DistanceSquared(record.CountedPosition, position) <= moveThresholdSquared)
            return;
        record.CountedPosition = position;
        record.HasMoved = true;
    }

    public void SetWatcher(int key, bool watcher)
    {
        if (!records.TryGetValue(key, out var record) || record.IsWatcher == watcher)
            return;
        record.IsWatcher = watcher;
        record.HasMoved = true;
        // The markers are let go without leave events and count as moved, so the next Update
        // offers them to all watchers.
        ReleaseSeen(record);
    }

    /// <summary>Forgets all objects without events; radii and callbacks stay.</summary>
    public void Clear()
    {
        // A callback may clear everything while events are being raised; the flag silences those
        // that remain for these records.
        foreach (var record in records.Values)
            record.IsRemoved = true;
        records.Clear();
        nearPairs.Clear();
    }

    public void SetEnterLuaCallback(AoiType type, LuaFunctionRef? callback) =>
        Set(enterFunctions, type, ToDelegate(callback));

    public void SetLeaveLuaCallback(AoiType type, LuaFunctionRef? callback) =>
        Set(leaveFunctions, type, ToDelegate(callback));

    public void SetEnterDelegate(AoiType type, aoiDelegate? callback) => Set(enterDelegates, type, callback);

    public void SetLeaveDelegate(AoiType type, aoiDelegate? callback) => Set(leaveDelegates, type, callback);

    /// <summary>Callbacks run at the end, when they may change anything here.</summary>
    public void Update()
    {
        if (!isEnabled || isUpdating)
            return;
        isUpdating = true;
        CheckNearPairs();
        CheckLeavers();
        Classify();
        // A moved watcher needs all unseen markers, a still one just those that moved. Two still
        // sides need no comparison here, because CheckNearPairs has tested the close ones.
        foreach (var watcher in movedWatchers)
        {
            Compare(watcher, movedMarkers);
            Compare(watcher, stillMarkers);
        }

        foreach (var watcher in stillWatchers)
            Compare(watcher, movedMarkers);
        // Callbacks may add or remove records, which would break the loops over them above, so
        // they wait until the comparisons are done.
        RaiseEvents();
        isUpdating = false;
    }

    /// <summary>
    /// Type 2 with id 345 gives 20,000,345. Ids of one type must stay below 10,000,000 to have keys
    /// of their own.
    /// </summary>
    static int MakeKey(AoiType type, int typeid) => typeid % IdsPerType + (int)type * IdsPerType;

    static void Set(Dictionary<AoiType, aoiDelegate> delegates, AoiType type, aoiDelegate? callback)
    {
        if (callback == null)
            delegates.Remove(type);
        else
            delegates[type] = callback;
    }

    static aoiDelegate? ToDelegate(LuaFunctionRef? function) => function is null ? null : (type, typeid) =>
    {
        // Tested at each call, since the function may have died after it was set.
        if (!function.IsAlive)
            return;
        using var call = new LuaCall(function);
        LuaStackOps.PushNumber(call.L, (int)type);
        LuaStackOps.PushNumber(call.L, typeid);
        call.Run();
    };

    // What a watcher lets go is compared with all others again, as if it had just come.
    static void Release(AoiRecord marker)
    {
        marker.SeenBy = null;
        marker.HasMoved = true;
    }

    static void ReleaseSeen(AoiRecord watcher)
    {
        foreach (var marker in watcher.Seen)
            Release(marker);
        watcher.Seen.Clear();
    }

    Radii RadiiOf(AoiType type) =>
        (uint)type < radii.Length ? radii[(int)type] : new Radii(DefaultEnterRadius, DefaultLeaveRadius);

    void CheckNearPairs()
    {
        // Kept pairs move to the front of the same list. The write index never passes the read
        // index, and Enter leaves this list alone, so the span stays valid.
        var kept = 0;
        foreach (var pair in CollectionsMarshal.AsSpan(nearPairs))
        {
            var (watcher, marker) = pair;
            var isOver = watcher.IsRemoved || marker.IsRemoved || !watcher.IsWatcher || marker.IsWatcher
                || marker.SeenBy != null;

            // A pair of which one side counts as moved is found again by the comparison that follows.
            if (isOver || watcher.HasMoved || marker.HasMoved)
                continue;
            var distance = Vector2.DistanceSquared(watcher.Position, marker.Position);
            var limits = RadiiOf(marker.Type);
            // With the default radii, a marker at 38 enters, a pair at 50 stays for the next
            // Update, and one at 62 is dropped until a side counts as moved.
            if (distance < limits.EnterSquared)
                Enter(watcher, marker);
            else if (distance <= limits.NearSquared)
                nearPairs[kept++] = pair;
        }

        nearPairs.RemoveRange(kept, nearPairs.Count - kept);
    }

    void CheckLeavers()
    {
        foreach (var watcher in records.Values)
        {
            if (!watcher.HasMoved)
                continue;
            var kept = 0;
            foreach (var marker in CollectionsMarshal.AsSpan(watcher.Seen))
            {
                // The leave radius lies beyond the enter radius by default, so a marker at 42
                // keeps its state whichever it is, and small steps around 39 raise no stream of
                // events.
                if (Vector2.DistanceSquared(watcher.Position, marker.Position) > RadiiOf(marker.Type).LeaveSquared)
                {
                    // Done before Classify, so that the marker joins the moved ones and another
                    // watcher can take it in the same Update, after its leave event.
                    Release(marker);
                    events.Add((marker, false));
                }
                else
                {
                    watcher.Seen[kept++] = marker;
                }
            }

            watcher.Seen.RemoveRange(kept, watcher.Seen.Count - kept);
        }
    }

    void Classify()
    {
        movedWatchers.Clear();
        stillWatchers.Clear();
        movedMarkers.Clear();
        stillMarkers.Clear();
        foreach (var record in records.Values)
        {
            // Markers that are already seen go into neither list, which keeps them with their
            // watcher.
            if (record.IsWatcher)
                (record.HasMoved ? movedWatchers : stillWatchers).Add(record);
            else if (record.SeenBy == null)
                (record.HasMoved ? movedMarkers : stillMarkers).Add(new Spot(record, RadiiOf(record.Type).NearSquared));
            // Cleared before any callback runs, so a move made by a callback counts for the next
            // Update.
            record.HasMoved = false;
        }
    }

    void Compare(AoiRecord watcher, List<Spot> markers)
    {
        var position = watcher.Position;
        foreach (ref readonly var spot in CollectionsMarshal.AsSpan(markers))
        {
            var distance = Vector2.DistanceSquared(position, spot.Position);
            // SeenBy is read afresh because an earlier watcher may have taken the marker in this
            // same Update: the first one compared keeps it.
            if (!(distance < spot.NearSquared) || spot.Marker.SeenBy != null)
                continue;
            if (distance < RadiiOf(spot.Marker.Type).EnterSquared)
                Enter(watcher, spot.Marker);
            else
                nearPairs.Add((watcher, spot.Marker));
        }
    }

    void Enter(AoiRecord watcher, AoiRecord marker)
    {
        // Both sides must agree: RemoveObject finds the watcher through SeenBy, and CheckLeavers
        // finds the markers through Seen.
        marker.SeenBy = watcher;
        watcher.Seen.Add(marker);
        events.Add((marker, true));
    }

    void RaiseEvents()
    {
        foreach (var (marker, hasEntered) in events)
        {
            Raise(hasEntered ? enterFunctions : leaveFunctions, marker);
            Raise(hasEntered ? enterDelegates : leaveDelegates, marker);
        }

        events.Clear();
    }

    static void Raise(Dictionary<AoiType, aoiDelegate> callbacks, AoiRecord marker)
    {
        // Tested before each call, so when the script function removes the object, the delegate is
        // no longer called for it.
        if (marker.IsRemoved || !callbacks.TryGetValue(marker.Type, out var callback))
            return;
        // An exception that got out would lose the remaining events and leave isUpdating set,
        // after which Update would do nothing.
        try
        {
            callback(marker.Type, marker.Id);
        }
        catch (Exception e)
        {
            ClientLog.Error("Area of interest: the callback for {0} {1} failed: {2}", marker.Type, marker.Id, e);
        }
    }

    readonly struct Radii(float enter, float leave)
    {
        public readonly float EnterSquared = enter * enter;
        public readonly float LeaveSquared = leave * leave;
        /// <summary>
        /// The factor applies to the square: 39 * 39 * 2.5 = 3802.5, a distance of about 61.7.
        /// </summary>
        public readonly float NearSquared = enter * enter * NearFactor;
    }

    /// <summary>What a comparison reads of a marker, side by side in memory.</summary>
    readonly struct Spot(AoiRecord marker, float nearSquared)
    {
        public readonly Vector2 Position = marker.Position;
        public readonly float NearSquared = nearSquared;
        public readonly AoiRecord Marker = marker;
    }
}
