using System.Diagnostics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The one loaded copy of a model, shared by all entities that show it. Who joins while it is loading is told when it
/// is there; when it cannot be loaded, all who wait show the default model, and the next entity tries again.
/// </summary>
public sealed class ModelTemplate(string name, string animations)
{
    /// <summary>More copies in one frame are felt as a jerk.</summary>
    const int MostInFrame = 10;

    readonly HashSet<EntityFigure> users = [];
    readonly List<ResKey> heldKeys = [];

    /// <summary>In the order in which they came.</summary>
    readonly List<EntityFigure> waiters = [];

    SceneObject? original;
    bool isFetched;

    /// <summary>Differs for everything that looks or moves differently.</summary>
    public string Key { get; } = animations.Length == 0 ? name : $"{name} {animations}";

    /// <summary>The model's bundle.</summary>
    public string Name => name;

    /// <summary>The bundle of its animations; empty without one.</summary>
    public string Animations => animations;

    public ModelTemplateState State { get; private set; }

    public int UserCount => users.Count;

    /// <summary>Since when nobody uses it, in seconds since the start.</summary>
    public float IdleSince { get; internal set; } = GameClock.RealTime;

    /// <summary>Stays when nobody uses it.</summary>
    public bool IsKept { get; internal set; }

    /// <summary>False when there are newer files in the place of its own, or somebody has destroyed it.</summary>
    internal bool IsCurrent => State != ModelTemplateState.Ready || original.IfCurrent() != null;

    internal void Join(EntityFigure figure, EntityKind kind, bool urgent)
    {
        users.Add(figure);
        waiters.Add(figure);
        if (State == ModelTemplateState.Empty)
        {
            State = ModelTemplateState.Loading;
            new EntityModelLoader(this, kind, urgent).Start();
        }
        else if (isFetched)
        {
            figure.ShowDefault();
        }
    }

    internal void Leave(EntityFigure figure)
    {
        waiters.Remove(figure);
        if (users.Remove(figure) && users.Count == 0)
            IdleSince = GameClock.RealTime;
    }

    /// <summary>Once a frame. Of a large crowd more appear at once, so that nobody waits long.</summary>
    internal void TellWaiters()
    {
        if (State != ModelTemplateState.Ready)
            return;
        for (var left = Math.Max(MostInFrame, waiters.Count / 10); left > 0 && waiters.Count > 0; left--)
        {
            var figure = waiters[0];
            waiters.RemoveAt(0);
            try
            {
                figure.ShowOwn();
            }
            catch (Exception exception)
            {
                ClientLog.Warning("An entity cannot take its model {0}: {1}", name, exception);
            }
        }
    }

    /// <summary>The files have to be downloaded first.</summary>
    internal void OnFetched()
    {
        isFetched = true;
        ShowDefaultModels();
    }

    internal void OnFailed()
    {
        State = ModelTemplateState.Empty;
        isFetched = false;
        ShowDefaultModels();
    }

    /// <param name="keys">What the model is made of. The template lets go of them in the cache when it ends.</param>
    internal void OnLoaded(SceneObject asset, IEnumerable<ResKey> keys)
    {
        Destroy();
        // An inactive copy runs nothing, and neither do its own copies until they have their place.
        asset.SetActive(false);
        original = (SceneObject)EngineObject.Copy(asset);
        original.Name = name;
        Prepare(original);
        ObjectParkingRoots.Current.ParkTemplate(original);
        heldKeys.AddRange(keys);
        (State, isFetched) = (ModelTemplateState.Ready, false);
    }

    /// <summary>An inactive copy. The template must be ready.</summary>
    internal SceneObject Instantiate()
    {
        Debug.Assert(original != null, "only a template that is ready can be copied");
        return (SceneObject)EngineObject.Copy(original!);
    }

    /// <summary>
    /// Gives a used copy that is put away the name, place, pose, layers and box of a new one. False when something else was
    /// changed on it.
    /// </summary>
    internal bool Restore(SceneObject used)
    {
        if (original == null)
            return false;
        used.Name = original.Name;
        used.Transform.LocalPosition = original.Transform.LocalPosition;
        used.Transform.LocalRotation = original.Transform.LocalRotation;
        used.Transform.LocalScale = original.Transform.LocalScale;
        RestoreLayers(used.Transform, original.Transform);
        RestoreBox(used, original.FindComponent<BoxCollider>());
        RestorePose(used, original);
        return ObjectComparer.IsAsNew(original, used);
    }

    internal void Destroy()
    {
        EngineObject.DestroyNow(original);
        original = null;
        heldKeys.ForEach(ModelResourceManager.Current.ReleaseRef);
        heldKeys.Clear();
    }

    /// <summary>What holds for a model whoever shows it.</summary>
    static void Prepare(SceneObject original)
    {
        var model = new ModelObject();
        model.SetNode(original);
        foreach (var renderer in model.OwnRenderers)
            (renderer.ShadowCasting, renderer.ReceiveShadows) = (0, false);
        if (model.Animator is { } animator)
            (animator.CullingMode, animator.KeepStateOnDisable) = (AnimatorCulling.Bones, true);
    }

    static void RestoreBox(SceneObject used, BoxCollider? own)
    {
        if (used.FindComponent<BoxCollider>() is not { } box)
            return;
        if (own == null)
            EngineObject.DestroyNow(box);
        else
            (box.Enabled, box.Centre, box.Size, box.IsTrigger) = (own.Enabled, own.Centre, own.Size, own.IsTrigger);
    }

    static void RestorePose(SceneObject used, SceneObject original)
    {
        if (used.FindComponentBelow<Animator>(inactive: true) is not { } animator
            || original.FindComponentBelow<Animator>(inactive: true) is not { } own)
            return;
        (animator.Speed, animator.Enabled) = (own.Speed, own.Enabled);
        animator.KeepStateOnDisable = own.KeepStateOnDisable;
        animator.WriteDefaults();
    }

    /// <summary>Whatever was added stands behind the model's own parts.</summary>
    static void RestoreLayers(Transform used, Transform original)
    {
        used.SceneObject.Layer = original.SceneObject.Layer;
        for (var i = Math.Min(used.ChildCount, original.ChildCount) - 1; i >= 0; i--)
            RestoreLayers(used.GetChild(i), original.GetChild(i));
    }

    void ShowDefaultModels()
    {
        foreach (var figure in waiters.ToArray())
            figure.ShowDefault();
    }
}
