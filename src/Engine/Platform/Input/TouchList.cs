/*
 * Keeps the touches of the current frame, each tied to the source that made it: a system finger or
 * the left mouse button. BeginFrame must run before the frame's events; it drops touches that
 * ended and resets the rest. Change then begins, moves or ends touches, and HasChanged tells
 * InputState when a further event of the same source has to wait. The last ended touch outlives
 * its entry so that repeated taps can be counted.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>The touches of a frame. One that ended is still listed in that frame.</summary>
internal sealed class TouchList
{
    const double TapSeconds = 0.3;
    const float TapDistance = 30;

    readonly List<Entry> entries = [];
    /// <summary>
    /// Infinitely long ago, so the first touch cannot pass for a repeated tap.
    /// </summary>
    Entry lastEnded = new() { ChangedAt = double.NegativeInfinity };

    public int Count => entries.Count;

    /// <summary>Switched off, only one finger at a time counts.</summary>
    public bool MultiTouch { get; set; } = true;

    public Touch this[int index] => entries[index].Touch;

    /// <summary>Whether the left mouse button stands behind the touch, and no finger.</summary>
    public bool IsMouse(int index) => entries[index].Source == InputState.MouseFinger;

    public bool HasFinger(int id) =>
        entries.Exists(entry => entry.Touch.FingerId == id && entry.Source != InputState.MouseFinger);

    public void BeginFrame()
    {
        // Backwards, so that a removal does not shift entries still to be visited.
        for (var i = entries.Count - 1; i >= 0; i--)
            if (entries[i].IsOver)
                entries.RemoveAt(i);
        // Entry is a struct: the span gives references into the list, where a plain loop would
        // change copies. Nothing may be added or removed while it is in use.
        foreach (ref var entry in CollectionsMarshal.AsSpan(entries))
        {
            entry.IsChanged = false;
            entry.Touch.Phase = TouchPhase.Stationary;
            entry.Touch.Delta = Vector2.Zero;
            entry.Touch.DeltaTime = (float)(Now - entry.ChangedAt);
        }
    }

    /// <summary>Whether the finger went down or up in this frame: the next event of it would hide that.</summary>
    public bool HasChanged(int source)
    {
        foreach (ref var entry in CollectionsMarshal.AsSpan(entries))
            if (entry.Source == source && entry.IsChanged)
                return true;
        return false;
    }

    public void Change(int source, TouchPhase phase, Vector2 position)
    {
        // An ended entry stays listed until the next BeginFrame but no longer takes events.
        var index = entries.FindIndex(entry => entry.Source == source && !entry.IsOver);
        if (phase == TouchPhase.Began)
        {
            // A second Began of a source already down is ignored. With MultiTouch off, any listed
            // touch blocks a new one, even one that ended in this frame.
            if (index < 0 && (MultiTouch || entries.Count == 0))
                Begin(source, position);
            return;
        }

        // Covers the later events of a finger whose Began was refused.
        if (index < 0)
            return;
        ref var touch = ref CollectionsMarshal.AsSpan(entries)[index];
        // Must come before Position is overwritten. Several moves in a frame add up: from 100 to
        // 104 to 110 gives 4 + 6 = 10.
        touch.Touch.Delta += position - touch.Touch.Position;
        touch.Touch.Position = touch.Touch.RawPosition = position;
        touch.Touch.Phase = phase;
        touch.Touch.DeltaTime = (float)(Now - touch.ChangedAt);
        touch.ChangedAt = Now;
        // Only going down or up counts as a change, so any number of moves can share a frame.
        touch.IsChanged = touch.IsOver;
        if (touch.IsOver)
            lastEnded = touch;
    }

    static double Now => Runtime.Current.Clock.UnscaledTime;

    void Begin(int source, Vector2 position)
    {
        // Measured from the end of the previous touch, whatever its source. One that ended at 5.0
        // s and is followed within 30 pixels at 5.25 s raises TapCount from 1 to 2.
        var isRepeated = Now - lastEnded.ChangedAt <= TapSeconds
            && Vector2.Distance(position, lastEnded.Touch.Position) <= TapDistance;
        entries.Add(new Entry
        {
            Source = source,
            ChangedAt = Now,
            IsChanged = true,
            Touch = new Touch
            {
                FingerId = FreeId(),
                Position = position,
                RawPosition = position,
                TapCount = isRepeated ? lastEnded.Touch.TapCount + 1 : 1,
            },
        });
    }

    /// <summary>Small numbers that count up: the system's own are arbitrary.</summary>
    int FreeId()
    {
        // Takes the lowest free number: with 0 and 2 listed, it gives 1. An ended touch keeps its
        // number until it is removed.
        var id = 0;
        while (entries.Exists(entry => entry.Touch.FingerId == id))
            id++;
        return id;
    }

    struct Entry
    {
        public int Source;
        public Touch Touch;
        public double ChangedAt;
        public bool IsChanged;

        public readonly bool IsOver => Touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled;
    }
}
