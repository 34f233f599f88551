namespace Kelmo.Engine;

/// <summary>Two colliders that overlap, of which one is a trigger at least, and who has heard of it.</summary>
internal sealed class TriggerVisit(Collider trigger, Collider other)
{
    Side first = new(trigger);
    Side second = new(other);

    public enum Change
    {
        Enter,
        Stay,
        Exit,
    }

    /// <summary>The last step in which the two were found together.</summary>
    public int Step { get; set; }

    /// <summary>The same for both orders: either may stop to be a trigger.</summary>
    public (int, int) Key => KeyOf(first.Collider, second.Collider);

    public static (int, int) KeyOf(Collider one, Collider other)
    {
        var (low, high) = (one.InstanceId(), other.InstanceId());
        return low < high ? (low, high) : (high, low);
    }

    public void Tell(Change change)
    {
        first.Tell(second.Collider, change);
        second.Tell(first.Collider, change);
    }

    /// <summary>The scripts on the collider's object hear of the other, and those on the object of its rigid body.</summary>
    struct Side(Collider collider)
    {
        SceneObject? carrier;

        public readonly Collider Collider => collider;

        public void Tell(Collider other, Change change)
        {
            if (collider == null || other == null)
                return;
            TellScripts(collider.SceneObject, other, change);
            if (collider == null || other == null)
                return;
            var before = carrier;
            carrier = change == Change.Exit ? null : collider.Body.OrNull()?.SceneObject;
            if (ReferenceEquals(carrier, collider.SceneObject))
                carrier = null;
            if (ReferenceEquals(carrier, before))
            {
                TellScripts(carrier, other, change);
                return;
            }

            // Hung under another body, which has not heard of the visit yet.
            TellScripts(before, other, Change.Exit);
            TellScripts(carrier, other, Change.Enter);
        }

        static void TellScripts(SceneObject? owner, Collider other, Change change)
        {
            if (owner == null)
                return;
            var wanted = change switch
            {
                Change.Enter => ScriptCallbacks.OnTriggerEnter,
                Change.Stay => ScriptCallbacks.OnTriggerStay,
                _ => ScriptCallbacks.OnTriggerExit,
            };
            for (var i = 0; i < owner.Parts.Length; i++)
                if (owner.Parts[i] is ScriptComponent { IsRunning: true } script
                    && (script.OwnType.Callbacks & wanted) != 0)
                    Call(script, other, change);
        }

        /// <summary>A method of its own: what its callbacks capture costs nothing while nobody listens.</summary>
        static void Call(ScriptComponent script, Collider other, Change change) => Guard.Run(script, told =>
        {
            if (change == Change.Enter)
                told.OnTriggerEnter(other);
            else if (change == Change.Stay)
                told.OnTriggerStay(other);
            else
                told.OnTriggerExit(other);
        });
    }
}
