using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// What an effect is made of, and what scripts change about it.
sealed partial class EffectObject
{
    const string BoltShader = "Effect/Trail";

    static readonly List<Component> scratch = [];
    static readonly ClientValue<Material?> boltMaterial = new(default(Material?));

    readonly List<Particles> particles = [];
    readonly List<Animator> animators = [];
    readonly List<Animation> animations = [];
    Quaternion ownRotation;
    Vector3 ownScale;
    ChainLightingFx? link;

    /// <summary>Of bolts between effects that have no line of their own.</summary>
    static Material? BoltMaterial
    {
        get
        {
            if (boltMaterial.Value == null && ShaderRegistry.CurrentInstance.FindShader(BoltShader) is { } shader)
                boltMaterial.Value = new Material(shader);
            return boltMaterial.Value;
        }
    }

    /// <summary>Switches the details off that are left out, and others on.</summary>
    public static void HideDetails(SceneObject node, EffectHideLevel level)
    {
        var names = EffectManager.CurrentInstance;
        if (level > EffectHideLevel.HideMiddleLevel)
        {
            SwitchBelow(node, names.mHighDetailSuffix, on: true, deep: false);
            SwitchBelow(node, names.mMiddleDetailSuffix, on: true, deep: false);
            return;
        }

        SwitchBelow(node, names.mHighDetailSuffix, on: false);
        if (level == EffectHideLevel.HideMiddleLevel)
            SwitchBelow(node, names.mMiddleDetailSuffix, on: false);
    }

    public void SetMarkedChildrenActive(bool on)
    {
        if (!IsPlaceholder && Node is { } node)
            SwitchBelow(node, EffectManager.CurrentInstance.mMarkedChildSuffix, on);
    }

    public void SetEmission(bool on)
    {
        foreach (var part in particles)
            part.System.Emitting = on;
    }

    public void ScaleParticles(float factor)
    {
        foreach (var part in particles)
            part.System.StartSize *= factor;
        Spoil();
    }

    public void Pause()
    {
        foreach (var part in particles)
            part.System.Pause();
    }

    public void Resume()
    {
        foreach (var part in particles)
            part.System.Play();
    }

    public int CountPlayingSystems() => particles.Count(static part => part.System.IsPlaying);

    public int CountParticles() => particles.Sum(static part => part.System.IsPlaying ? part.System.Count : 0);

    /// <summary>Draws a bolt to a point, or to a transform and an offset from it. Without a style it looks as before.</summary>
    public void Link(Transform? target, Vector3 point, Vector3 offset, LinkStyle? style = null)
    {
        if (!IsLoaded || IsPlaceholder || Node is not { } node)
            return;
        if (link == null)
        {
            if (node.FindComponentBelow<LineRenderer>(inactive: true) == null)
                node.AddComponent<LineRenderer>().SharedMaterial = BoltMaterial;
            link = node.AddComponent<ChainLightingFx>();
        }

        Spoil();
        link.SetTarget(point, target, offset);
        if (style is { Segments: > 0 } look)
            link.SetStyle(look);
    }

    /// <summary>Distorts the picture around some parts of the effect.</summary>
    public void StartMaskedDistortion(string? childName, in MaskedDistortion distortion)
    {
        if (!IsLoaded || IsPlaceholder || Root is not { } root || GameDefines.Current.LayerDistortionMask < 0)
            return;
        var isFound = false;
        for (var i = 0; i < root.ChildCount; i++)
        {
            if (root.GetChild(i).SceneObject is not { } child || child.Name != childName)
                continue;
            (child.Layer, isFound) = (GameDefines.Current.LayerDistortionMask, true);
        }

        if (!isFound)
            return;
        Spoil();
        CameraEffectControl.StartMaskedDistortion(distortion);
    }

    static void SwitchBelow(SceneObject node, string? suffix, bool on, bool deep = true)
    {
        if (string.IsNullOrEmpty(suffix))
            return;
        for (var i = 0; i < node.Transform.ChildCount; i++)
        {
            var child = node.Transform.GetChild(i).SceneObject;
            if (child.Name.EndsWith(suffix, StringComparison.Ordinal))
                child.SetActive(on);
            if (deep)
                SwitchBelow(child, suffix, on);
        }
    }

    /// <summary>A used instance lacks the same details already.</summary>
    void Prepare(SceneObject node, bool isReused)
    {
        if (!isReused)
            HideDetails(node, HideLevel);
        SwitchBelow(node, EffectManager.CurrentInstance.mMarkedChildSuffix, on: false);
    }

    void CollectParts(SceneObject node)
    {
        (ownRotation, ownScale) = (node.Transform.LocalRotation, node.Transform.LocalScale);
        Collect(node, isShown: true);
    }

    /// <summary>The object itself is not active yet, but will be.</summary>
    void Collect(SceneObject target, bool isShown)
    {
        target.Components(typeof(Component), scratch);
        foreach (var component in scratch)
        {
            switch (component)
            {
                case ParticleSystem system when isShown:
                    particles.Add(new Particles(system, system.Loop, system.Emitting, system.Transform.LocalRotation));
                    break;
                case Animator animator:
                    animators.Add(animator);
                    break;
                case Animation animation:
                    animations.Add(animation);
                    break;
                case ChainLightingFx bolt when isShown:
                    link = bolt;
                    break;
            }
        }

        scratch.Clear();
        for (var i = 0; i < target.Transform.ChildCount; i++)
        {
            var child = target.Transform.GetChild(i).SceneObject;
            Collect(child, isShown && child.OwnActive);
        }
    }

    /// <summary>So that the next user finds the effect as its author made it.</summary>
    void RestoreParts()
    {
        if (Root is { } root)
        {
            foreach (var part in particles)
            {
                if (part.System == null)
                    continue;
                (part.System.Loop, part.System.Emitting) = (part.Loops, part.Emits);
                part.System.Transform.LocalRotation = part.Rotation;
            }

            (root.LocalRotation, root.LocalScale) = (ownRotation, ownScale);
        }

        particles.Clear();
        animators.Clear();
        animations.Clear();
        link = null;
    }

    /// <summary>A system with the settings that it came with.</summary>
    readonly record struct Particles(ParticleSystem System, bool Loops, bool Emits, Quaternion Rotation);
}
