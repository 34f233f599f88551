using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// One effect as it is shown: the road from whoever holds it to its object. An empty object stands in for it until it is
/// loaded, or for good when there are enough effects; that one counts as loaded, but plays nothing.
/// </summary>
sealed partial class EffectObject : ModelObject
{
    EffectInstance? instance;
    LuaFunctionRef? startFunction;
    float speed = 1;
    bool hasPlayed;
    bool isTurned;

    /// <summary>Of what stands in for the effect, until somebody changes it; none where the effect has no size of its own.</summary>
    Vector3? firstScale = Vector3.One;

    public string EffectName { get; private set; } = "";

    public string InstanceKey { get; private set; } = "";

    public EffectHideLevel HideLevel { get; private set; }

    /// <summary>Shown however many there are.</summary>
    public bool IsExempt { get; private set; }

    public bool IsPlaceholder { get; private set; }

    /// <summary>Whatever is to be shown is there.</summary>
    public bool IsLoaded { get; private set; }

    /// <summary>Another one may have its object afterwards.</summary>
    public bool IsCacheable { get; private set; }

    public bool IsHidden { get; private set; }

    /// <summary>Its particles repeat.</summary>
    public bool Loops { get; set; }

    public bool IsShown => !IsPlaceholder && Node is { Active: true };

    /// <summary>Counts against the budget, also before it plays for the first time.</summary>
    public bool TakesPlace => !IsPlaceholder && Node is { } node && (hasPlayed ? node.Active : !IsHidden);

    /// <summary>Once; the function is released, also when it fails.</summary>
    public static void Call(LuaFunctionRef? function, string effect)
    {
        try
        {
            function.RunOnce();
        }
        catch (LuaScriptError error)
        {
            ClientLog.Error("A function for the effect {0} failed: {1}", effect, error);
        }
    }

    public void Begin(string name, string instanceKey, in EffectOptions options)
    {
        (EffectName, InstanceKey, HideLevel, IsExempt) = (name, instanceKey, options.HideLevel, options.IsExempt);
        (startFunction, IsCacheable) = (options.OnStart, options.Scope != EffectLoadScope.UI);
    }

    /// <summary>The effect itself.</summary>
    public void Show(EffectInstance shown)
    {
        Hold(shown);
        SetNode(shown.Node);
        SetLayer(GameDefines.Current.LayerEffect);
        IsLoaded = true;
    }

    public void StandIn(SceneObject placeholder)
    {
        SetNode(placeholder);
        IsPlaceholder = true;
        SetLayer(GameDefines.Current.LayerEffect);
    }

    /// <summary>Nothing better comes.</summary>
    public void Settle() => IsLoaded = true;

    /// <summary>The effect takes the place of what stood in for it, which is handed over.</summary>
    public SceneObject? Replace(EffectInstance shown)
    {
        var (layer, rotation, scale) = (Layer, Root!.LocalRotation, Root.LocalScale);
        var (node, ownScale) = (shown.Node, shown.Node.Transform.LocalScale);
        (IsPlaceholder, length) = (false, null);
        var placeholder = SwapNode(node);
        Hold(shown);

        // Only what nobody has changed meanwhile is the effect's own.
        if (isTurned || rotation != Quaternion.Identity)
            node.Transform.LocalRotation = rotation;
        if (scale == firstScale)
            node.Transform.LocalScale = ownScale * scale;
        SetLayer(layer);
        IsLoaded = true;
        requests?.Invoke(shown);
        return placeholder;
    }

    /// <summary>Tells the scripts that the effect is there.</summary>
    public void NotifyLoaded()
    {
        var function = startFunction;
        startFunction = null;
        Call(function, EffectName);
    }

    public void Release() => EffectManager.Current.Recycle(this);

    /// <summary>The effect that it showed, as it stands; null when that was none, or its object is gone.</summary>
    public EffectInstance? TakeInstance()
    {
        var held = IsEmpty ? null : instance;
        (instance, link) = (null, null);

        // Parts that have left it have to come to their end, however it stood.
        held?.SetPaused(false);
        if (!(speed > 0))
            held?.SetSpeed(1);
        return held;
    }

    public override void ResetForPool()
    {
        base.ResetForPool();

        // Other effects may still wait to call the same function: it goes with the last of them.
        (startFunction, requests) = (null, null);
        (EffectName, InstanceKey, speed, length) = ("", "", 1, null);
        (IsPlaceholder, IsLoaded, IsHidden, Loops, hasPlayed) = (false, false, false, false, false);
        (isTurned, firstScale) = (false, Vector3.One);
    }

    /// <summary>Follows something, without a rotation of its own.</summary>
    /// <param name="unscaled">Without a size of its own too.</param>
    public void Attach(Transform parent, Vector3 offset, bool unscaled)
    {
        if (unscaled)
            AttachToUnscaled(parent, offset);
        else
            AttachTo(parent, offset);
        (isTurned, firstScale) = (true, unscaled ? null : Root.OrNull()?.LocalScale);
    }

    /// <summary>Nothing is seen of it in any case before it plays. Shown again, all of it begins anew.</summary>
    public void SetHidden(bool hidden)
    {
        IsHidden = hidden;
        Switch(!hidden && hasPlayed);
        if (hidden)
            instance?.BringBack();
    }

    public override void SetLayer(int layer)
    {
        if (Node is { } node && node.Layer != layer)
            SceneObjectUtil.SetLayerRecursive(node, layer, GameDefines.Current.LayerUI2);
    }

    /// <param name="rootOnly">Its particle systems keep their directions.</param>
    public void LookAt(Vector3 point, bool rootOnly)
    {
        if (Root is not { } root)
            return;
        isTurned = true;
        root.LookAt(point);
        if (rootOnly)
            return;

        // Until it is loaded it may go elsewhere and turn: its particles look where they would if they had been there.
        var distance = Vector3.Distance(root.Position, point);
        Ask(shown => shown.TurnParticlesAhead(distance));
    }

    /// <summary>While it is loading its own rotation is still to come, unless it gets another one first.</summary>
    public void Rotate(Vector3 axis, float degrees, Space space)
    {
        if (isTurned)
        {
            Root.OrNull()?.Rotate(axis, degrees, space);
            return;
        }

        Ask(shown =>
        {
            if (!isTurned)
                shown.Node.Transform.Rotate(axis, degrees, space);
        });
    }

    public void SetEulerAngles(Vector3 angles)
    {
        isTurned = true;
        if (Root is { } root)
            root.EulerAngles = angles;
    }

    void Switch(bool on)
    {
        if (instance != null && !IsEmpty)
            instance.Switch(on);
        else
            SetActive(on);
    }

    void Hold(EffectInstance shown)
    {
        instance = shown;
        shown.HideDetails(HideLevel);
    }
}
