using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// What effects share: one particle system for each template, and one source for each sound. Those of a scene end with it.
/// </summary>
public sealed class NsSharedManager : ScriptComponent
{
    /// <summary>By the numbers of their templates, which may go.</summary>
    readonly Dictionary<(int Id, int Layer), (WeakReference<SceneObject> Template, ParticleSystem System)> systems = [];

    readonly Dictionary<SoundStyle, (AudioSource Source, int Loops)> sounds = [];

    internal static NsSharedManager Of(SceneObject part) =>
        EffectTree.Use<NsSharedManager>(EffectTree.OutsideOf(part).SceneObject);

    /// <summary>Throws out particles as the template has them. False when it has none.</summary>
    internal bool Emit(SceneObject template, int layer, Vector3 place, int count)
    {
        var key = (template.InstanceId(), layer);
        var system = systems.GetValueOrDefault(key).System;
        if (system == null)
        {
            if (template.FindComponent<ParticleSystem>() == null)
                return false;
            ForgetTemplates();
            system = Make(template, layer);
            systems[key] = (new WeakReference<SceneObject>(template), system);
        }

        system.Transform.Position = place;
        system.Emit(count);
        return true;
    }

    /// <param name="goesOn">When it is heard already, it does not begin anew.</param>
    /// <param name="joins">Whoever joins a sound that repeats has to leave it, else it never ends.</param>
    internal void Play(in SoundStyle sound, bool goesOn, bool joins)
    {
        var (source, loops) = sounds.GetValueOrDefault(sound);
        if (source == null)
            source = TakeIdleSource().OrNull() ?? SoundStyle.MakeSource(Transform);
        sounds[sound] = (source, joins ? loops + 1 : loops);
        if (!goesOn || !source.IsPlaying)
            sound.Play(source);
    }

    internal void LeaveLoop(in SoundStyle sound)
    {
        if (!sounds.TryGetValue(sound, out var shared))
            return;
        sounds[sound] = shared with { Loops = shared.Loops - 1 };
        if (shared.Loops == 1 && shared.Source != null)
            shared.Source.Stop();
    }

    /// <summary>For a change of scene: ends what was thrown out, and lets go of sounds that nobody hears.</summary>
    internal void ForgetIdle()
    {
        foreach (var (_, system) in systems.Values)
            Destroy(system.OrNull()?.SceneObject);
        systems.Clear();
        while (TakeIdleSource() is { } source)
            Destroy(source.OrNull()?.SceneObject);
    }

    /// <summary>Of another sound, which may have gone with its effects: sources that nobody needs would hold it for ever.</summary>
    AudioSource? TakeIdleSource()
    {
        foreach (var (sound, (source, loops)) in sounds)
        {
            if (loops > 0 || source != null && source.IsPlaying)
                continue;
            sounds.Remove(sound);
            return source;
        }

        return null;
    }

    /// <summary>
    /// Particles stay where they came, since the next ones come elsewhere. It does nothing but throw them out: whatever else
    /// the template shows or begins would go on when the effects are gone.
    /// </summary>
    ParticleSystem Make(SceneObject template, int layer)
    {
        var made = (SceneObject)Copy(template, EffectManager.Current.ParkedRoot);
        var system = made.FindComponent<ParticleSystem>()!;
        for (var i = made.Transform.ChildCount; i > 0; i--)
            DestroyNow(made.Transform.GetChild(i - 1).SceneObject);
        foreach (var part in made.Components<Component>())
            if (part != system && part != made.Transform
                && part is not (ParticleRenderer or EffectMaterialScript or NcUvAnimation or NcTilingTexture))
                DestroyNow(part);
        SceneObjectUtil.SetLayerRecursive(made, layer, GameDefines.Current.LayerUI2);
        (system.Emitting, system.InWorldSpace) = (false, true);
        made.Transform.SetParent(Transform, keepWorld: false);
        made.SetActive(true);
        return system;
    }

    /// <summary>Effects that are loaded again have new ones.</summary>
    void ForgetTemplates()
    {
        foreach (var (key, (reference, system)) in systems)
        {
            if (reference.TryGetTarget(out var template) && template != null)
                continue;
            Destroy(system.OrNull()?.SceneObject);
            systems.Remove(key);
        }
    }
}
