/*
 * Raises the mark in a monster's veil from 0 to 1 over the seconds given to Grow, a step each
 * frame; a finished mark stays at 1 until the next Grow.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A mark that grows on a monster whose shader shows one.</summary>
sealed class GrowingMark : EntityPart
{
    const string MarkedShader = "Marked";

    float duration;
    float elapsed;

    /// <summary>In seconds; 0 takes the mark away.</summary>
    public void Grow(float seconds)
    {
        (elapsed, duration) = (0, MathF.Max(seconds, 0));
        if (duration == 0)
            Set(0);
        else if (Entity.GetKind() == EntityKind.Monster && Entity.Skin == null)
            Entity.Warn("its model has no skin to mark");
    }

    public override void OnFrame()
    {
        // Without a model no time is counted, so growth later goes on from the same point.
        if (duration <= 0 || Model.IsEmpty)
            return;
        elapsed += GameClock.FrameTime;
        Set(MathF.Min(elapsed / duration, 1));
        if (elapsed > duration)
            duration = 0;
    }

    void Set(float value)
    {
        if (Entity.GetKind() != EntityKind.Monster || Entity.Skin is not { } skin)
            return;
        var look = Entity.Use<EntityLooks>().Of(skin);
        // Zero is written as null, which leaves the value to the material.
        if (look.OnlyMaterial is { Shader: { } shader } && shader.Name.Contains(MarkedShader, StringComparison.Ordinal))
            look.Veil = look.Veil with { Mark = value > 0 ? value : null };
    }
}
