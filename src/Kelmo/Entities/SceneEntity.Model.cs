using Kelmo.Engine;

namespace Kelmo;

public partial class SceneEntity
{
    internal EntityFigure Figure { get; private set; }

    internal ModelObject Model => Figure.Model;

    /// <summary>Its own model is there, not the default one.</summary>
    internal bool IsModelLoaded => Figure.IsLoaded;

    /// <summary>Null for a model that is not skinned, and until it is there.</summary>
    internal SkinnedMeshRenderer? Skin => IsModelLoaded ? Model.SkinnedRenderer : null;

    /// <summary>Not while a new model is on its way, although the default one is still to be seen.</summary>
    public bool UsesDefaultModel() => Figure.UsesDefault;

    /// <summary>Null for the default model.</summary>
    public SceneObject? GetModelNode() => IsModelLoaded ? Model.Node : null;

    public Transform? GetModelTransform() => Model.Root;

    /// <summary>The component that tells scripts whether the entity is seen.</summary>
    public MonoVisible? GetMonoVisible() => Find<ScreenReporter>()?.Reporter;

    /// <summary>Played once as soon as the entity's own model is there.</summary>
    public void SetPendingAnimation(string? name) => Figure.PendingAnimation = name;

    /// <summary>
    /// Leaves nothing on the model that the next entity could inherit, and nobody who needs this one.
    /// </summary>
    internal void ReleaseModel(bool keep)
    {
        EndParts();
        Figure.Release(keep);
        Figure = new EntityFigure(this);
    }

    bool NeedsModel()
    {
        if (!IsModelLoaded)
            Warn("its model is not loaded");
        return IsModelLoaded;
    }
}
