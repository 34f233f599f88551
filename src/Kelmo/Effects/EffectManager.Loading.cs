using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

// Templates: how they come and go.
public partial class EffectManager
{
    /// <summary>1 takes effects from the resource folder of the installed game.</summary>
    static readonly Setting<int> loadMode = new("ClientConfig.EffectLoadMode", 0);

    /// <summary>Below the resource folder of the installed game.</summary>
    const string ResourceFolder = "effect/";

    readonly EffectTextures textures = new();

    EffectConfig config = EffectConfig.Empty;
    float lastCheck = GameClock.RealTime;

    /// <summary>
    /// Loads an effect and makes one instance ahead. The function is called once when that is over, successfully or not.
    /// False, and no call, when the effect is there already or on its way for somebody else.
    /// </summary>
    public bool PreloadEffect(
        string? name, LuaFunctionRef? loaded, EffectLoadScope scope, EffectHideLevel hideLevel,
        DownloadPriority priority = DownloadPriority.DownloadPRI_Low) => Preload(name, loaded, scope, hideLevel, priority);

    /// <summary>With all details; the two switches mean nothing.</summary>
    public bool PreloadEffect(
        string? name, LuaFunctionRef? loaded, EffectLoadScope scope, bool spare1, bool spare2,
        DownloadPriority priority = DownloadPriority.DownloadPRI_Low) =>
        Preload(name, loaded, scope, EffectHideLevel.NotHide, priority);

    /// <summary>Makes no instance; the switch means nothing.</summary>
    public bool PreloadTemplate(
        string? name, LuaFunctionRef? loaded, EffectLoadScope scope, bool spare,
        DownloadPriority priority = DownloadPriority.DownloadPRI_Low) => Preload(name, loaded, scope, null, priority);

    /// <summary>Reads what each effect needs. Their shaders are those of the client.</summary>
    internal void LoadEffectConfig() => config = EffectConfig.Read();

    internal IEnumerable<string> EffectNames => config.EffectNames;

    /// <summary>Names of the bundles that an effect needs besides its own; none for an unknown one.</summary>
    internal string[] GetBundleDependencies(string effect)
    {
        var bundles = new List<string>();
        config.FindBundles(effect, bundles);
        return [.. bundles];
    }

    internal void ReleaseUnusedTextures() => textures.ReleaseUnused();

    /// <summary>For a change of scene: only effects that are kept across scenes stay.</summary>
    /// <param name="all">Not even those.</param>
    internal void ClearTemplates(bool all)
    {
        if (all)
            ClearInstanceSlots();
        cache.Clear();
        foreach (var (name, template) in templates)
        {
            if (template.Original == null || !all && template.IsPersistent)
                continue;
            template.Original = null;
            templates.Remove(name);
        }

        while (destroys.TryDequeue(out var node))
            EngineObject.DestroyNow(node);
        NsSharedManager.Of(ParkedRoot.SceneObject).ForgetIdle();
    }

    /// <summary>Once a frame: lets go of instances and templates that wait in vain.</summary>
    internal void ExpireCaches()
    {
        cache.ExpireIdle();
        var profile = GraphicsQuality.Current.CurrentProfile();
        var now = GameClock.RealTime;
        if (sKeepTemplates || now - lastCheck <= profile.templateExpireInterval)
            return;
        lastCheck = now;
        foreach (var template in templates.Values)
        {
            if (template.IsUsed && !cache.Contains(template.Name))
                (template.LastUse, template.IsUsed) = (now, false);
            if (template.IsUsed || template.IsPersistent || now - template.LastUse < profile.templateIdleTime
                || template.Original == null)
                continue;
            template.Original = null;
            MemoryPolicy.RequestCleanup(1);
        }
    }

    bool Preload(
        string? name, LuaFunctionRef? loaded, EffectLoadScope scope, EffectHideLevel? hideLevel, DownloadPriority priority)
    {
        var template = string.IsNullOrEmpty(name) ? null : GetTemplate(name);
        if (template != null)
            template.Scope = scope;
        if (template == null || template.Original != null || template.IsPreloading)
        {
            loaded?.Dispose();
            return false;
        }

        (template.IsPreloading, template.Preloaded, template.PreloadLevel) = (true, loaded, hideLevel);
        BeginLoad(template, priority);
        return true;
    }

    bool IsInForce(EffectInstance instance) =>
        instance.Origin.Template.OrNull() is { } original && templates.GetValueOrDefault(original.Name)?.Original == original;

    /// <summary>Nobody gets its instances any more.</summary>
    void Outdate(EffectTemplate template)
    {
        template.Original = null;
        foreach (var level in Enum.GetValues<EffectHideLevel>())
        {
            var key = InstanceKey(template.Name, level);
            cache.Remove(key);
            if (slots.GetValueOrDefault(key) is not { } parked)
                continue;
            slots[key] = null;
            QueueDestroy(parked);
        }
    }

    /// <summary>Everybody who asks while an effect is loading shares the load.</summary>
    void BeginLoad(EffectTemplate template, DownloadPriority priority)
    {
        if (template.IsLoading)
            return;
        template.IsLoading = true;
        if (loadMode == 1)
        {
            EndLoad(template, Resources.Load(ResourceFolder + template.Name, typeof(SceneObject)) as SceneObject);
            return;
        }

        try
        {
            new EffectLoad(template.Name, template.IsPersistent, config, textures, OnLoaded).Start(priority);
        }
        catch (InvalidDataException exception)
        {
            ClientLog.Warning("The effect {0} cannot be loaded: {1}", template.Name, exception.Message);
            EndLoad(template, null);
        }

        void OnLoaded(SceneObject? loaded)
        {
            if (loaded == null || loaded.IfCurrent() != null)
            {
                EndLoad(template, loaded);
                return;
            }

            // An update has replaced something while it was on its way.
            template.IsLoading = false;
            BeginLoad(template, priority);
        }
    }

    /// <summary>An effect that failed is over for those who waited, and the next one tries again.</summary>
    void EndLoad(EffectTemplate template, SceneObject? loaded)
    {
        template.IsLoading = false;
        template.Original = loaded;
        template.IsUsed = true;
        if (template.Original is { } original)
        {
            original.Name = template.Name;
            SceneObjectUtil.SetLayerRecursive(original, GameDefines.Current.LayerEffect, GameDefines.Current.LayerUI2);
        }

        while (template.Waiting.Count > 0)
        {
            var effect = template.Waiting[0];
            template.Waiting.RemoveAt(0);
            Deliver(effect, template);
        }

        if (!template.IsPreloading)
            return;
        var function = template.Preloaded;
        if (template.PreloadLevel is { } level)
            MakeAhead(template, level);
        (template.IsPreloading, template.Preloaded, template.PreloadLevel) = (false, null, null);
        EffectObject.Call(function, template.Name);
    }

    /// <summary>Meanwhile there may be enough effects without this one.</summary>
    void Deliver(EffectObject effect, EffectTemplate template)
    {
        if (!effect.IsEmpty && (effect.IsExempt || WithinBudget)
            && Take(template, effect.InstanceKey) is { } instance)
        {
            if (effect.Replace(instance) is { } placeholder)
                ParkPlaceholder(placeholder);
        }
        else
        {
            effect.Settle();
        }

        Register(effect);
    }

    void MakeAhead(EffectTemplate template, EffectHideLevel level)
    {
        var key = InstanceKey(template.Name, level);
        if (Make(template) is not { } made)
            return;
        slots.TryAdd(key, null);
        if (!ParkInSlot(key, made.Node))
            QueueDestroy(made.Node);
    }
}
