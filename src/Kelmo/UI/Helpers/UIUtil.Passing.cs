using Kelmo.Engine;

namespace Kelmo;

// Events that an object hands on to what lies beneath it.
public static partial class UIUtil
{
    /// <summary>Events under way, the outermost first, each with everybody who has heard it.</summary>
    static readonly ClientValue<List<(PointerEvent Pointer, List<(PassedEvent Kind, SceneObject Receiver)> Heard)>> passages =
        new(static () => []);

    /// <summary>
    /// Hands an event to the objects under the pointer, front to back, except the one that it has hit. One of them may
    /// hand it on in turn: nobody hears the same event twice.
    /// </summary>
    /// <param name="from">The object that hands it on.</param>
    /// <param name="once">To the first object only, whether it cares or not.</param>
    /// <param name="kinds">Each goes its whole way before the next one.</param>
    internal static void PassEventBeneath(
        PointerEvent? pointer, SceneObject from, bool once, params ReadOnlySpan<PassedEvent> kinds)
    {
        ArgumentNullException.ThrowIfNull(pointer);
        var under = passages.Value;
        var passage = under.Find(passage => ReferenceEquals(passage.Pointer, pointer));
        var isOutermost = passage.Pointer == null;
        if (isOutermost)
            under.Add(passage = (pointer, UIListPool<(PassedEvent, SceneObject)>.Get()));
        var hits = UIListPool<UiRaycastHit>.Get();
        try
        {
            if (EventSystem.Current is { } events)
                events.RayCastAll(pointer, hits);
            foreach (var kind in kinds)
            {
                passage.Heard.Add((kind, from));
                foreach (var hit in hits)
                {
                    if (hit.SceneObject is not { } target || target == pointer.CurrentHit.SceneObject
                        || passage.Heard.Contains((kind, target)))
                        continue;
                    passage.Heard.Add((kind, target));
                    kind.Send(target, pointer);
                    if (once)
                        break;
                }
            }
        }
        finally
        {
            UIListPool<UiRaycastHit>.Release(hits);
            if (isOutermost)
            {
                under.RemoveAll(entry => ReferenceEquals(entry.Pointer, pointer));
                UIListPool<(PassedEvent, SceneObject)>.Release(passage.Heard);
            }
        }
    }
}
