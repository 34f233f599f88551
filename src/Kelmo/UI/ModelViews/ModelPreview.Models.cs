using Kelmo.Engine;

namespace Kelmo;

// Who is shown.
public sealed partial class ModelPreview
{
    [NonSerialized] public List<SceneEntity>? models = [];

    float dragSpeed = 2;

    List<SceneEntity> Shown => models ?? throw new InvalidOperationException("the preview has no models any more");

    /// <summary>
    /// The entity leaves the scene. None, after an error in the log, when its model is not there yet. Players can turn it.
    /// </summary>
    public SceneEntity? AddModel(SceneEntity? entity)
    {
        var (shown, root) = (Shown, Rig.ModelRoot.Transform);
        if (entity?.GetModelNode() is not { } model)
        {
            ClientLog.Error("An entity without a model cannot be shown");
            return null;
        }

        model.Transform.SetParent(root, false);
        if (model.FindComponent<ModelDragRotate>() == null)
            model.AddComponent<ModelDragRotate>().rotationSpeed = dragSpeed;
        shown.Add(entity);
        return entity;
    }

    /// <summary>Ends an entity that is shown, with its model.</summary>
    public void RemoveModel(SceneEntity? entity)
    {
        if (entity != null && Shown.Remove(entity) && ModelOf(entity) != null)
            entity.Release(keepModel: false);
    }

    /// <param name="speed">Degrees for ten pixels; also of those who come later.</param>
    /// <param name="yAxis">Upwards and downwards, too.</param>
    public void SetDragRotate(bool enable, float speed, bool yAxis)
    {
        dragSpeed = speed;
        foreach (var entity in Shown)
        {
            if (ModelOf(entity) is not { } model)
                continue;
            if (!enable)
            {
                EngineObject.DestroyNow(model.FindComponent<ModelDragRotate>());
                continue;
            }

            var turning = model.FindOrAdd<ModelDragRotate>();
            (turning.rotationSpeed, turning.isRotateYAxis) = (speed, yAxis);
        }
    }

    /// <summary>Ends all entities that are shown. Their models may serve others.</summary>
    public void ClearModels()
    {
        foreach (var entity in Shown)
        {
            if (ModelOf(entity) is not { } model)
                continue;
            EngineObject.DestroyNow(model.FindComponent<ModelDragRotate>());
            entity.Release();
        }

        Shown.Clear();
    }

    /// <summary>None for an entity that has ended meanwhile, whoever uses its place now.</summary>
    SceneObject? ModelOf(SceneEntity entity) =>
        entity.GetModelNode() is { } model && model.Transform.Parent == rig?.ModelRoot.Transform ? model : null;
}
