using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// What scripts change about the parts of an effect.
sealed partial class EffectObject
{
    const string BoltShader = "Effect/Trail";

    static readonly ClientValue<Material?> boltMaterial = new(default(Material?));

    ChainLightingFx? link;

    /// <summary>What scripts have asked of an effect that is still to come.</summary>
    Action<EffectInstance>? requests;

    /// <summary>Of bolts between effects that have no line of their own.</summary>
    static Material? BoltMaterial
    {
        get
        {
            if (boltMaterial.Value.OrNull()?.Shader.IfCurrent() == null && ShaderRegistry.Current.FindShader(BoltShader) is { } shader)
                boltMaterial.Value = new Material(shader);
            return boltMaterial.Value;
        }
    }

    /// <summary>Changes the effect, as soon as it is there.</summary>
    public void Ask(Action<EffectInstance> request)
    {
        if (!IsLoaded)
            requests += request;
        else if (instance != null && !IsEmpty)
            request(instance);
    }

    public void SetMarkedChildrenActive(bool on) =>
        Ask(shown => shown.SwitchBelow(EffectManager.Current.mMarkedChildSuffix, on));

    public void SetEmission(bool on) => Ask(shown => shown.SetEmission(on));

    public void Pause() => instance?.SetPaused(true);

    public void Resume() => instance?.SetPaused(false);

    public int CountPlayingSystems() => instance?.CountPlayingSystems ?? 0;

    public int CountParticles() => instance?.CountParticles ?? 0;

    /// <summary>Draws a bolt to a point, or to a transform and an offset from it. Without a style it looks as before.</summary>
    public void Link(Transform? target, Vector3 point, Vector3 offset, LinkStyle? style = null)
    {
        if (!IsLoaded || IsPlaceholder || Node is not { } node)
            return;
        link = link.OrNull() ?? node.FindComponentBelow<ChainLightingFx>(inactive: true);
        if (link == null)
        {
            if (node.FindComponentBelow<LineRenderer>(inactive: true) == null)
                node.AddComponent<LineRenderer>().SharedMaterial = BoltMaterial;
            link = node.AddComponent<ChainLightingFx>();
        }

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

        if (isFound)
            CameraEffectControl.StartMaskedDistortion(distortion);
    }
}
