using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

public partial class SceneEntity
{
    /// <summary>Begins the names of what a model itself has below its root; everything else was added.</summary>
    const string OwnPrefix = "m_";

    readonly ModelObject model = new();
    readonly EntityAnimator animator = new();
    string resource = "";
    ModelTemplate? template;
    MonoVisible? reporter;
    string? pendingAnimation;
    Vector3 baseScale = Vector3.One;
    bool usesDefaultModel;
    bool isLoaded;

    /// <summary>The model looks like a new one once the entity's own materials are gone.</summary>
    bool isReusable = true;

    internal ModelObject Model => model;

    /// <summary>Its own model is there, not the default one.</summary>
    internal bool IsModelLoaded => isLoaded && !model.IsEmpty;

    /// <summary>Not while a new model is on its way, although the default one is still to be seen.</summary>
    public bool UsesDefaultModel() => usesDefaultModel;

    /// <summary>Null for the default model.</summary>
    public SceneObject? GetModelNode() => IsModelLoaded ? model.Node : null;

    public Transform? GetModelTransform() => model.Root;

    /// <summary>The component that tells scripts whether the entity is seen.</summary>
    public MonoVisible? GetMonoVisible() => reporter.OrNull();

    /// <summary>For after-images, which are not there yet: no.</summary>
    public bool GetGhostFollowsPose() => false;

    /// <summary>Played once as soon as the entity's own model is there.</summary>
    public void SetPendingAnimation(string? name) => pendingAnimation = name;

    internal void ShowDefaultModel()
    {
        if (usesDefaultModel)
            return;
        usesDefaultModel = true;
        var factory = TemplateFactoryManager.CurrentInstance;
        var shared = factory.DefaultTemplate();
        ShowModel(shared == null ? new SceneObject("No model") : factory.Take(shared, position));
    }

    internal void OnModelReady()
    {
        (usesDefaultModel, isLoaded) = (false, true);
        ShowModel(TemplateFactoryManager.CurrentInstance.Take(template!, position));
        if (pendingAnimation != null)
            PlayAnimation(pendingAnimation, AnimationWrapMode.Once, CrossFadeMode.False, 0);
        pendingAnimation = null;
        registry?.QueueReadyCallback(managerId);
    }

    void LoadModel(string newResource, bool urgent)
    {
        template?.Leave(this);
        (template, usesDefaultModel, resource) = (null, false, newResource);
        if (resource.Length == 0)
        {
            Warn("it has no model");
            return;
        }

        template = TemplateFactoryManager.CurrentInstance.GetOrCreateTemplate(
            resource, EntityManager.CurrentInstance.FindAnimations(resource));
        template.Join(this, urgent);
    }

    void ShowModel(SceneObject node)
    {
        var former = model.DetachNode();
        model.SetNode(node);
        node.Name = resource.Length == 0 ? "Entity" : $"{Path.GetFileName(resource)} {gameId}";
        registry?.RegisterNode(node, managerId);
        baseScale = node.Transform.LocalScale;
        if (kind is >= EntityKind.MainRole and <= EntityKind.Item)
            FitCollider(node.Transform);
        ApplyScale();
        animator.Bind(model);
        if (MainRenderer is { } renderer)
            (renderer.ShadowCasting, renderer.ReceiveShadows) = (0, false);
        if (isHidden)
            ApplyHidden();
        if (former != null)
            Replace(former, node.Transform);
        if (isLoaded)
            ApplyKindLayer();
        if (kind is EntityKind.MainRole or EntityKind.NPC or EntityKind.Pet or EntityKind.God)
            ReportVisibilityOf(MainMesh(node));
    }

    /// <summary>Effects and whatever else was put on the model before move on to this one.</summary>
    void Replace(SceneObject former, Transform root)
    {
        registry?.UnregisterNode(former);
        for (var i = former.Transform.ChildCount - 1; i >= 0; i--)
        {
            var child = former.Transform.GetChild(i);
            if (!child.Name.StartsWith(OwnPrefix, StringComparison.OrdinalIgnoreCase))
                child.SetParent(root, keepWorld: false);
        }

        EngineObject.DestroyNow(former);
    }

    void ApplyKindLayer()
    {
        switch (kind)
        {
            case EntityKind.Mount:
                model.SetLayerSkippingMarked(GameDefines.Current.LayerMonster);
                break;
            case EntityKind.Wing:
                model.SetLayerExcept(GameDefines.Current.LayerOtherRole, GameDefines.Current.LayerEntityEffect);
                break;
            default:
                model.SetLayer(kind switch
                {
                    EntityKind.MainRole => GameDefines.Current.LayerMainRole,
                    EntityKind.OtherRole or EntityKind.Pet or EntityKind.Sprite => GameDefines.Current.LayerOtherRole,
                    EntityKind.NPC => GameDefines.Current.LayerNpc,
                    EntityKind.Monster => GameDefines.Current.LayerMonster,
                    _ => GameDefines.Current.LayerOtherEntity,
                });
                break;
        }
    }

    /// <summary>It bears the name of the model's file.</summary>
    SceneObject? MainMesh(SceneObject node)
    {
        var name = Path.GetFileName(resource);
        var renderers = node.ComponentsBelow<SkinnedMeshRenderer>(inactive: true);
        return Array.Find(renderers, renderer => renderer.Name == name).OrNull()?.SceneObject;
    }

    void ReportVisibilityOf(SceneObject? seen)
    {
        if (seen == null || gameId < 0)
            return;
        reporter = seen.FindOrAdd<MonoVisible>();
        reporter.SetEnabled(true);
        reporter.SetId(gameId);
    }

    /// <summary>
    /// Leaves nothing on the model that the next entity could inherit, and nobody who needs this one.
    /// </summary>
    internal void ReleaseModel(bool keep)
    {
        RemoveAllEffects();
        EndAttachments();
        ReleaseShadow();
        ReleaseProjector();
        animator.Reset();
        ReleaseLooks();
        var node = model.DetachNode();
        if (node != null)
        {
            registry?.UnregisterNode(node);

            // Nobody is told that something leaves the screen when it is destroyed.
            node.SetActive(false);
            if (keep && isReusable && isLoaded)
                TemplateFactoryManager.CurrentInstance.CacheInstance(template!, node);
            else
                EngineObject.DestroyNow(node);
        }

        // Only now: leaving the screen is still told.
        if (reporter != null)
            reporter.SetEnabled(false);
        template?.Leave(this);
        (template, reporter, pendingAnimation, resource) = (null, null, null, "");
        (usesDefaultModel, isLoaded, isReusable, baseScale) = (false, false, true, Vector3.One);
    }
}
