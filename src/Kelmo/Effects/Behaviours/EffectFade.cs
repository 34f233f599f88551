using Kelmo.Engine;

namespace Kelmo;

/// <summary>The last moments of a part of an effect: nothing new comes out of it, and it grows faint.</summary>
sealed class EffectFade
{
    readonly EffectColours colours = new();

    /// <summary>They throw particles again when the effect begins anew.</summary>
    readonly List<ParticleSystem> stopped = [];

    EffectInstance? effect;
    float start;
    float length;
    bool growsFaint;

    public bool IsRunning { get; private set; }

    /// <param name="time">As the clock of the part says.</param>
    /// <param name="ofMeshes">The vertices lose their colour, not the materials.</param>
    public void Begin(NcEffectBehaviour part, float time, float seconds, bool stopsEmitting, bool isSeen, bool ofMeshes)
    {
        (IsRunning, start, length, growsFaint, effect) = (true, time, seconds, isSeen, part.Effect);
        if (stopsEmitting)
            StopEmitting(part.SceneObject);
        if (isSeen)
            colours.Take(part.SceneObject, below: true, ofMeshes);
    }

    /// <summary>False when it is over.</summary>
    public bool Continue(float time)
    {
        var rest = length > 0 ? 1 - (time - start) / length : 0;
        if (growsFaint)
            colours.SetAlpha(Math.Max(rest, 0), onlyLower: true);
        return rest > 0;
    }

    public void End()
    {
        IsRunning = false;
        colours.GiveBack();
        foreach (var system in stopped)
            if (system != null)
                system.Emitting = effect is not { IsQuiet: true };
        stopped.Clear();
    }

    void StopEmitting(SceneObject part) => EffectTree.Each<Component>(part, component =>
    {
        if (component is ParticleSystem { Emitting: true } system)
        {
            system.Emitting = false;
            stopped.Add(system);
        }
        else if (component is NcEffectBehaviour behaviour)
        {
            behaviour.StopEmitting();
        }
    });
}
