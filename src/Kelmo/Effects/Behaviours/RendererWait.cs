/*
 * Counts for each renderer the waits that hide it, in a weak table shared by the instances, so
 * that the last End restores it.
 */
using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Hides what draws an object while one part of its effect waits. The others may wait longer.</summary>
sealed class RendererWait
{
    static readonly ClientValue<ConditionalWeakTable<Renderer, Hidden>> known = new(static () => []);

    Renderer? renderer;

    public void Begin(SceneObject target)
    {
        if (renderer != null || target.FindComponent<Renderer>() is not { } found)
            return;
        renderer = found;
        var hidden = known.Value.GetOrCreateValue(found);
        // Only the first wait saves the state, since a second would read the false set here: two
        // waits count 1, 2, then 1, 0.
        if (hidden.Waiting++ == 0)
            (hidden.WasEnabled, found.Enabled) = (found.Enabled, false);
    }

    public void End()
    {
        if (renderer != null && known.Value.GetOrCreateValue(renderer) is var hidden && --hidden.Waiting == 0)
            renderer.Enabled = hidden.WasEnabled;
        // Lets Begin work again, and keeps a second End from counting down twice.
        renderer = null;
    }

    sealed class Hidden
    {
        public int Waiting { get; set; }

        public bool WasEnabled { get; set; }
    }
}
