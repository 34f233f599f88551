using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// What an entity shows: its own model, or the default one until that is there. A released entity gets a new figure.
/// </summary>
sealed class EntityFigure(SceneEntity entity)
{
    /// <summary>Begins the names of what a model itself has below its root; everything else was added.</summary>
    const string OwnPrefix = "m_";

    ModelTemplate? template;
    bool hasOwnModel;

    public ModelObject Model { get; } = new();

    public string Resource { get; private set; } = "";

    /// <summary>The size that the model comes with.</summary>
    public Vector3 BaseScale { get; private set; } = Vector3.One;

    /// <summary>Not while a new model is on its way, although the default one is still to be seen.</summary>
    public bool UsesDefault { get; private set; }

    /// <summary>Its own model is there, not the default one.</summary>
    public bool IsLoaded => hasOwnModel && !Model.IsEmpty;

    /// <summary>Played once as soon as the entity's own model is there.</summary>
    public string? PendingAnimation { get; set; }

    static TemplateFactoryManager Templates => TemplateFactoryManager.Current;

    public void Load(string resource, bool urgent)
    {
        template?.Leave(this);
        (template, UsesDefault, Resource) = (null, false, resource);
        if (resource.Length == 0)
        {
            entity.Warn("it has no model");
            return;
        }

        template = Templates.GetOrCreateTemplate(resource, EntityManager.Current.FindAnimations(resource));
        template.Join(this, entity.GetKind(), urgent);
    }

    public void ShowDefault()
    {
        if (UsesDefault)
            return;
        UsesDefault = true;
        var shared = Templates.DefaultTemplate();
        Show(shared == null ? new SceneObject("No model") : Templates.Take(shared, entity.GetPosition()));
    }

    /// <summary>The template can be copied now.</summary>
    public void ShowOwn()
    {
        (UsesDefault, hasOwnModel) = (false, true);
        Show(Templates.Take(template!, entity.GetPosition()));
        if (PendingAnimation != null)
            entity.PlayAnimation(PendingAnimation, AnimationWrapMode.Once, CrossFadeMode.False, 0);
        PendingAnimation = null;
        entity.Registry?.QueueReadyCallback(entity.GetManagerId());
    }

    /// <summary>An inactive copy of the model as it was made, which the caller ends.</summary>
    public SceneObject? CopyModel() => IsLoaded && template!.State == ModelTemplateState.Ready ? template.Instantiate() : null;

    /// <param name="keep">Lets the next entity have the model, when it is as good as new.</param>
    public void Release(bool keep)
    {
        ForgetAnimation();
        if (Model.DetachNode() is { } node)
        {
            entity.Registry?.UnregisterNode(node);

            // Nobody is told that something leaves the screen when it is destroyed.
            node.SetActive(false);
            if (keep && hasOwnModel)
                Templates.CacheInstance(template!, node);
            else
                EngineObject.DestroyNow(node);
        }

        template?.Leave(this);
    }

    /// <summary>Only who is hidden for a while goes on where he was.</summary>
    void ForgetAnimation()
    {
        if (Model.Animator is not { } animator)
            return;
        animator.KeepStateOnDisable = false;
        if (!animator.SceneObject.Active)
            animator.Rebind();
    }

    void Show(SceneObject node)
    {
        if (!Model.IsEmpty)
            entity.Tell(static part => part.OnModelLeaves());
        var former = Model.DetachNode();
        Model.SetNode(node);

        // Asked for now, before anything else hangs on it.
        _ = Model.FirstRenderers;
        node.Name = Resource.Length == 0 ? "Entity" : $"{Path.GetFileName(Resource)} {entity.GetGameId()}";
        entity.Registry?.RegisterNode(node, entity.GetManagerId());
        BaseScale = node.Transform.LocalScale;
        if (entity.GetKind() is >= EntityKind.MainRole and <= EntityKind.Item)
            Model.FitCollider(isStandIn: !hasOwnModel);
        entity.Place.TakeModel();
        if (former != null)
            Replace(former, node.Transform);
        if (hasOwnModel)
            ApplyKindLayer();
        entity.Tell(static part => part.OnModelShown());
        if (entity.GetKind() is EntityKind.MainRole or EntityKind.NPC or EntityKind.Pet or EntityKind.God)
            entity.Use<ScreenReporter>().Watch(MainMesh(node));
    }

    /// <summary>Effects and whatever else was put on the model before move on to this one.</summary>
    void Replace(SceneObject former, Transform root)
    {
        entity.Registry?.UnregisterNode(former);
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
        switch (entity.GetKind())
        {
            case EntityKind.Mount:
                Model.SetLayerSkippingMarked(GameDefines.Current.LayerMonster);
                break;
            case EntityKind.Wing:
                Model.SetLayerExcept(GameDefines.Current.LayerOtherRole, GameDefines.Current.LayerEntityEffect);
                break;
            default:
                Model.SetLayer(entity.GetKind() switch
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
        var name = Path.GetFileName(Resource);
        var renderers = node.ComponentsBelow<SkinnedMeshRenderer>(inactive: true);
        return Array.Find(renderers, renderer => renderer.Name == name).OrNull()?.SceneObject;
    }
}
