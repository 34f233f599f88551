/*
 * Plays looping sounds at fixed positions, each on its own object under one shared holder. Load
 * creates the holder when there is none and starts loading the clip; Play builds the source once
 * the clip arrives. DestroyAll removes the holder and forgets it, so the next Load makes a new
 * one.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Endless sounds at places of the scene. They go with the scene, or all together.</summary>
internal static class PositionalSound
{
    static readonly ClientValue<SceneObject?> holder = new(default(SceneObject?));

    /// <summary>A sound whose scene is gone when it is loaded is not played.</summary>
    public static void Load(string? name, Vector3 position, float maxDistance, float minDistance)
    {
        var all = holder.Value.OrNull() ?? (holder.Value = new SceneObject("PositionalSounds"));
        // The callback tests the holder captured at the call, not the present one, so a late clip
        // does not move to a newer holder. LoadClip never calls back for a null or empty name,
        // hence name! inside.
        SoundManager.LoadClip(name, DownloadPriority.DownloadPRI_Common, clip =>
        {
            if (clip != null && all != null)
                Play(all, name!, clip, position, maxDistance, minDistance);
        });
    }

    public static void DestroyAll()
    {
        if (holder.Value != null)
            EngineObject.Destroy(holder.Value);
        holder.Value = null;
    }

    static void Play(
        SceneObject all, string name, AudioClip clip, Vector3 position, float maxDistance, float minDistance)
    {
        var place = new SceneObject(name);
        place.Transform.SetParent(all.Transform, true);
        place.Transform.Position = position;
        var source = place.AddComponent<AudioSource>();
        (source.SpatialBlend, source.MaxDistance, source.MinDistance) = (1, maxDistance, minDistance);
        (source.Loop, source.DopplerLevel, source.RollOff) = (true, 0, AudioRollOff.Linear);
        source.Clip = clip;
        source.Play();
    }
}
