using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The templates of all models, and the used models that wait for the next entity. Templates without users go after a
/// while.
/// </summary>
public sealed class TemplateFactoryManager : Singleton<TemplateFactoryManager>
{
    const int CacheCapacity = 60;

    readonly Dictionary<(string Name, string Animations), ModelTemplate> templates = [];

    /// <summary>The same, in a list that may grow while it is walked.</summary>
    readonly List<ModelTemplate> all = [];

    readonly EffectObjectCache instances = new(static target => EngineObject.DestroyNow(target), CacheCapacity);
    readonly float expiry = GameDefines.Current.TemplateIdleExpiry;

    /// <summary>The model that lies under entities as their shadow, and stands in for one that is missing.</summary>
    public string DefaultModelName { get; set; } = "model/shadow";

    public IReadOnlyList<ModelTemplate> Templates => all;

    /// <summary>For a change of scene.</summary>
    public void AgeIdleTemplates()
    {
        foreach (var template in all)
        {
            if (template.UserCount == 0)
                template.IdleSince -= GameDefines.Current.TemplateSceneChangeAge;
        }

        Tick();
    }

    /// <summary>For a change of scene: lets go of used models for which nobody has asked.</summary>
    public void ExpireCachedInstances() => instances.ExpireIdle();

    public void ReportHeavyTemplates()
    {
        var heavy = all.FindAll(static template => template.UserCount >= GameDefines.Current.HeavyTemplateUserCount);
        foreach (var template in heavy)
            ClientLog.Warning("{0} entities show {1}.", template.UserCount, template.Name);
        if (heavy.Count > 0)
            ClientLog.Warning("There are {0} entities.", EntityManager.Current.Count());
    }

    internal ModelTemplate GetOrCreateTemplate(string name, string animations)
    {
        if (templates.TryGetValue((name, animations), out var template))
        {
            if (template.IsCurrent)
                return template;
            Forget(template);
        }

        template = new ModelTemplate(name, animations);
        templates.Add((name, animations), template);
        all.Add(template);
        return template;
    }

    /// <summary>A model that was made, not loaded. Entities know it by its name; the object itself may go.</summary>
    public void Add(string name, SceneObject model) => GetOrCreateTemplate(name, "").OnLoaded(model, []);

    /// <summary>Once a frame: gives models to the entities that wait for them.</summary>
    public void Tick() => Sweep(expiry);

    /// <param name="idleSeconds">Templates that nobody has used for so long go, with their used models.</param>
    internal void Sweep(float idleSeconds)
    {
        for (var i = 0; i < all.Count; i++)
            all[i].TellWaiters();
        for (var i = all.Count - 1; i >= 0; i--)
        {
            var template = all[i];
            if (template.UserCount > 0 || template.State == ModelTemplateState.Loading
                || template.IsCurrent && (template.IsKept || GameClock.RealTime - template.IdleSince < idleSeconds))
                continue;
            all.RemoveAt(i);
            if (IsInForce(template))
                Forget(template);
            template.Destroy();
        }
    }

    /// <summary>A used model or a new one, active at its place below the shown models.</summary>
    internal SceneObject Take(ModelTemplate template, Vector3 position)
    {
        var taken = instances.Take(template.Key).OrNull() ?? template.Instantiate();
        taken.Transform.SetParent(ObjectParkingRoots.Current.EntityModelRoot);
        taken.Transform.LocalPosition = position;
        if (template.Name == DefaultModelName)
            foreach (var part in taken.ComponentsBelow<Renderer>(inactive: true))
                part.IsShadow = true;
        taken.SetActive(true);
        return taken;
    }

    /// <summary>Keeps a model for the next entity, unless it differs from a new one.</summary>
    internal void CacheInstance(ModelTemplate template, SceneObject used)
    {
        ObjectParkingRoots.Current.ParkCachedInstance(used);
        if (!IsInForce(template) || !template.Restore(used) || !instances.Put(template.Key, used))
            EngineObject.DestroyNow(used);
    }

    /// <summary>Loaded within the call the first time; null when there is no such model.</summary>
    internal ModelTemplate? DefaultTemplate()
    {
        var template = GetOrCreateTemplate(DefaultModelName, "");
        if (template.State != ModelTemplateState.Ready
            && BundleAssetHelper.LoadObjectAsset(DefaultModelName + PackageLayout.BundleExtension) is { } asset)
            template.OnLoaded(asset, []);
        template.IsKept = template.State == ModelTemplateState.Ready;
        return template.IsKept ? template : null;
    }

    /// <summary>False for one whose files have given way to others: it only stays with those who show it.</summary>
    bool IsInForce(ModelTemplate template) => templates.GetValueOrDefault((template.Name, template.Animations)) == template;

    /// <summary>Nobody gets it any more, nor its used models.</summary>
    void Forget(ModelTemplate template)
    {
        templates.Remove((template.Name, template.Animations));
        instances.Remove(template.Key);
    }
}
