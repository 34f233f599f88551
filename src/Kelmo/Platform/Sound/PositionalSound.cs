using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Endless sounds at places of the scene. They go with the scene, or all together.</summary>
internal static class PositionalSound
{
    static readonly ClientValue<SceneObject?> holder = new(default(SceneObject?));

    public static void Load(string? name, Vector3 position, float maxDistance, float minDistance) =>
        SoundManager.LoadClip(name, DownloadPriority.DownloadPRI_Common, clip =>
        {
            if (clip != null)
                Play(name!, clip, position, maxDistance, minDistance);
        });

    public static void DestroyAll()
    {
        if (holder.Value != null)
            EngineObject.Destroy(holder.Value);
        holder.Value = null;
    }

    static void Play(string name, AudioClip clip, Vector3 position, float maxDistance, float minDistance)
    {
        if (holder.Value == null)
            holder.Value = new SceneObject("PositionalSounds");
        var place = new SceneObject(name);
        place.Transform.SetParent(holder.Value.Transform, true);
        place.Transform.Position = position;
        var source = place.AddComponent<AudioSource>();
        (source.SpatialBlend, source.MaxDistance, source.MinDistance) = (1, maxDistance, minDistance);
        (source.Loop, source.DopplerLevel, source.RollOff) = (true, 0, AudioRollOff.Linear);
        source.Clip = clip;
        source.Play();
    }
}
