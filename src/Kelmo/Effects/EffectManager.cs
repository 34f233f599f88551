using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Makes effects out of names. An instance is a used one if possible, else a copy of the effect's template; while that is
/// still loading, or when enough effects are shown already, an empty object stands in for it.
/// </summary>
public partial class EffectManager : Singleton<EffectManager>
{
    const int CacheCapacity = 80;

    /// <summary>Effects whose name holds it are not made ahead.</summary>
    const string NeverParked = "_crowd";

    static readonly ClientValue<bool> keepsTemplates = new(false);

    readonly ObjectPool<EffectObject> handles = new();
    readonly Dictionary<string, EffectTemplate> templates = new(StringComparer.Ordinal);
    readonly Dictionary<(string, EffectHideLevel), string> instanceKeys = [];
    readonly EffectObjectCache cache;
    readonly Dictionary<string, SceneObject?> slots = new(StringComparer.Ordinal);
    readonly ConditionalWeakTable<SceneObject, EffectInstance> instances = [];

    /// <summary>Ended, except for parts that have left them.</summary>
    readonly List<(string Key, EffectInstance Instance)> leaving = [];

    readonly List<SceneEffect> sceneEffects = [];
    readonly List<SceneEffect> updated = [];
    readonly Transform shownRoot = ObjectParkingRoots.NewRoot("Effects");
    readonly SceneObject noEffect = new();
    readonly EffectMeasurement measurement = new();
    string highKeySuffix = "#high";
    string middleKeySuffix = "#middle";

    /// <summary>While on, templates stay however long nobody uses them.</summary>
    public static bool sKeepTemplates
    {
        get => keepsTemplates.Value;
        set => keepsTemplates.Value = value;
    }

    /// <summary>Of the objects that stand in for effects.</summary>
    public string mPlaceholderName = "No effect";

    /// <summary>Ends the names of parts that <see cref="EffectHideLevel.HideHighLevel"/> leaves out.</summary>
    public string mHighDetailSuffix = "_high";

    /// <summary>Ends the names of parts that only <see cref="EffectHideLevel.HideMiddleLevel"/> leaves out.</summary>
    public string mMiddleDetailSuffix = "_middle";

    /// <summary>Ends the names of parts that are off until somebody switches them on.</summary>
    public string mMarkedChildSuffix = "_marked";

    public EffectManager()
    {
        cache = new EffectObjectCache(QueueDestroy, CacheCapacity);
        handles.Init(15, 100);
        ParkedRoot.SceneObject.SetActive(false);
        noEffect.Transform.SetParent(ParkedRoot);
        noEffect.SetActive(false);
    }

    /// <summary>Tells used instances with less detail apart from whole ones.</summary>
    public string mHighLevelKeySuffix
    {
        get => highKeySuffix;
        set => SetKeySuffixes(value, middleKeySuffix);
    }

    public string mMiddleLevelKeySuffix
    {
        get => middleKeySuffix;
        set => SetKeySuffixes(highKeySuffix, value);
    }

    /// <summary>Never active, nor is what lies below it.</summary>
    internal Transform ParkedRoot { get; } = ObjectParkingRoots.NewRoot("Parked effects");

    internal IReadOnlyList<SceneEffect> SceneEffects => sceneEffects;

    internal EffectObjectCache Cache => cache;

    /// <summary>Effects that have ended but for parts that are still seen elsewhere.</summary>
    internal int LeavingCount => leaving.Count;

    /// <summary>Ends the instances that were made ahead.</summary>
    public void ClearInstanceSlots()
    {
        foreach (var parked in slots.Values)
            EngineObject.DestroyNow(parked);
        slots.Clear();
    }

    /// <summary>
    /// Measures how long copies of effects take, ten of each, and sends one report to a server. Whatever plays meanwhile is
    /// slowed down.
    /// </summary>
    /// <param name="filter">Only effects whose names hold it; all with an empty text.</param>
    public void CollectEffectData(string url, string? filter)
    {
        LoadEffectConfig();
        measurement.Start(EffectNames.Where(name => name.Contains(filter ?? "", StringComparison.Ordinal)), url);
    }

    /// <summary>A routine that loads an effect and shows it to somebody, who gets nothing when it cannot be loaded.</summary>
    internal IEnumerator Inspect(string name, Action<SceneObject?> inspect)
    {
        var effect = Spawn(name, Vector3.Zero, new EffectOptions(
            EffectLoadScope.DestroyOnLoad, EffectHideLevel.NotHide, true, null, DownloadPriority.DownloadPRI_Common))!;
        while (!effect.IsLoaded)
            yield return null;
        inspect(effect.IsPlaceholder ? null : effect.Node);
        effect.Release();
    }

    /// <summary>Null without a name. The instance does not play yet.</summary>
    internal EffectObject? Spawn(string? name, Vector3 position, in EffectOptions options)
    {
        if (string.IsNullOrEmpty(name) || handles.Get() is not { } effect)
            return null;
        var template = GetTemplate(name);
        template.Scope ??= options.Scope;
        effect.Begin(name, InstanceKey(name, options.HideLevel), options);
        if (StatHelper.EffectsSkipped || !(options.IsExempt || WithinBudget))
        {
            ShowNothing(effect, position);
        }
        else if (Take(template, effect.InstanceKey) is { } instance)
        {
            Place(instance.Node, position);
            effect.Show(instance);
            Register(effect);
        }
        else
        {
            effect.StandIn(MakePlaceholder(position));
            template.Waiting.Add(effect);
            BeginLoad(template, options.Priority);
        }

        return effect;
    }

    /// <summary>Takes back what was spawned. The handle serves the next effect.</summary>
    internal void Recycle(EffectObject effect)
    {
        Unregister(effect);
        if (templates.TryGetValue(effect.EffectName, out var template))
            template.Waiting.Remove(effect);
        var (instance, isPlaceholder, isCacheable) = (effect.TakeInstance(), effect.IsPlaceholder, effect.IsCacheable);
        if (effect.DetachNode() is { } node)
        {
            if (instance != null)
                instance.Switch(on: false);
            node.SetActive(false);
            if (isPlaceholder)
                ParkPlaceholder(node);
            else if (!isCacheable || instance == null)
                EngineObject.DestroyNow(node);
            else if (ObjectComparer.IsHeld(node))
                instance.End();
            else if (instance.HasPartsAway)
                Leave(effect.InstanceKey, instance);
            else
                PutAway(effect.InstanceKey, instance);
            if (!isPlaceholder && template != null)
                template.IsUsed = true;
        }

        handles.Release(effect.GetHashCode());
    }

    internal void Add(SceneEffect effect) => sceneEffects.Add(effect);

    internal bool Remove(SceneEffect effect) => sceneEffects.Remove(effect);

    /// <summary>Once a frame. Functions of scripts may play and release effects meanwhile.</summary>
    internal void Update(float time)
    {
        updated.Clear();
        updated.AddRange(sceneEffects);
        foreach (var effect in updated)
        {
            try
            {
                effect.Update();
            }
            catch (Exception exception)
            {
                ClientLog.Error("Effect {0}: {1}", effect.EffectName, exception);
            }
        }

        for (var i = leaving.Count - 1; i >= 0; i--)
        {
            if (leaving[i].Instance.HasPartsAway)
                continue;
            PutAway(leaving[i].Key, leaving[i].Instance);
            leaving.RemoveAt(i);
        }

        DestroySome();
    }

    /// <summary>Logs what is shown.</summary>
    internal void DumpStats()
    {
        ClientLog.Info("{0} effects in the scene", sceneEffects.Count);
        ClientLog.Info(
            "{0} particles, {1} effects shown, {2} particle systems, {3} effects, {4} of them real",
            live.Sum(static effect => effect.CountParticles()), live.Count(static effect => effect.IsShown),
            live.Sum(static effect => effect.CountPlayingSystems()), live.Count,
            live.Count(static effect => !effect.IsPlaceholder));
        foreach (var effect in sceneEffects)
            ClientLog.Info("{0}, lost: {1}", effect.EffectName, effect.GetNode() == null);
    }

    void SetKeySuffixes(string high, string middle)
    {
        (highKeySuffix, middleKeySuffix) = (high, middle);
        instanceKeys.Clear();
    }

    EffectTemplate GetTemplate(string name)
    {
        if (templates.TryGetValue(name, out var known) && known.IsCurrent)
            return known;
        if (known != null)
            Outdate(known);
        return templates[name] = new EffectTemplate(name) { Scope = known?.Scope };
    }

    /// <summary>Instances that show the same parts of the same effect share it.</summary>
    string InstanceKey(string name, EffectHideLevel level)
    {
        if (instanceKeys.TryGetValue((name, level), out var key))
            return key;
        key = name + level switch
        {
            EffectHideLevel.HideHighLevel => highKeySuffix,
            EffectHideLevel.HideMiddleLevel => middleKeySuffix,
            _ => "",
        };
        instanceKeys.Add((name, level), key);
        return key;
    }

    /// <summary>Null while there is no template.</summary>
    EffectInstance? Take(EffectTemplate template, string key)
    {
        var parked = slots.GetValueOrDefault(key).OrNull();
        if (parked != null)
            slots[key] = null;
        else
            parked = cache.Take(key);
        return parked != null && instances.TryGetValue(parked, out var instance) ? instance : Make(template);
    }

    EffectInstance? Make(EffectTemplate template)
    {
        if (template.Original is not { } original)
            return null;
        template.IsUsed = true;
        var made = EffectInstance.Make(original, new EffectOrigin(original, null, false));
        instances.Add(made.Node, made);
        return made;
    }

    SceneObject MakePlaceholder(Vector3 position)
    {
        var node = cache.Take(mPlaceholderName).OrNull() ?? (SceneObject)EngineObject.Copy(noEffect, ParkedRoot);
        node.Name = mPlaceholderName;
        Place(node, position);
        return node;
    }

    void ParkPlaceholder(SceneObject node)
    {
        node.SetActive(false);
        node.Transform.SetParent(ParkedRoot, keepWorld: false);
        (node.Name, node.Layer) = (noEffect.Name, noEffect.Layer);
        node.Transform.LocalPosition = Vector3.Zero;
        node.Transform.LocalRotation = Quaternion.Identity;
        node.Transform.LocalScale = Vector3.One;
        if (!ObjectComparer.IsAsNew(noEffect, node) || !cache.Put(mPlaceholderName, node))
            EngineObject.DestroyNow(node);
    }

    void Place(SceneObject node, Vector3 position)
    {
        node.Transform.SetParent(shownRoot, keepWorld: false);
        node.Transform.Position = position;
    }

    /// <summary>Its parts fade where they are, so it stays there, too.</summary>
    void Leave(string key, EffectInstance instance)
    {
        instance.Node.Transform.SetParent(ParkedRoot);
        leaving.Add((key, instance));
    }

    /// <summary>Whatever was done to it reaches nobody else.</summary>
    void PutAway(string key, EffectInstance instance)
    {
        if (instance.Node == null)
            return;
        if (!IsInForce(instance) || !instance.PutAway() || !ParkInSlot(key, instance.Node) && !cache.Put(key, instance.Node))
            instance.End();
    }

    /// <summary>False when nobody has ever asked for an instance ahead, or one waits already.</summary>
    bool ParkInSlot(string key, SceneObject node)
    {
        if (!slots.TryGetValue(key, out var parked) || parked != null
            || node.Name.Contains(NeverParked, StringComparison.Ordinal))
            return false;
        slots[key] = node;
        return true;
    }
}
