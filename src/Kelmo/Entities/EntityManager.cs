using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// All entities by the number that each gets when it is made, and the way from what is seen to who it is.
/// </summary>
public partial class EntityManager : Singleton<EntityManager>
{
    const int NobodysId = -100100000;
    const string TraceFunction = "Game.TraceEntity";

    readonly Dictionary<int, SceneEntity> entities = [];
    readonly Dictionary<int, int> nodeIds = [];
    readonly ObjectPool<SceneEntity> pool = new();
    readonly List<SceneEntity> updated = [];
    readonly List<int> readyQueue = [];
    readonly List<int> due = [];
    int lastId;

    public EntityManager()
    {
        pool.Init(5, 50);
        NamedMethodInvoker.Current.Register(typeof(SceneEntity), nameof(SceneEntity.Release));
    }

    public int Count() => entities.Count;

    /// <summary>The living registry.</summary>
    public Dictionary<int, SceneEntity> GetEntities() => entities;

    public SceneEntity? GetEntity(int managerId) => entities.GetValueOrDefault(managerId);

    /// <summary>
    /// The function is called once, late in the frame in which the model appears. Null when no number is free.
    /// </summary>
    public SceneEntity? CreateEntity(
        int gameId, EntityKind kind, string? resource, LuaFunctionRef? onReady, bool urgent = false)
    {
        if (NextId() is not { } id)
        {
            ClientLog.Warning("There is no entity {0} {1} {2}.", gameId, kind, resource);
            onReady?.Dispose();
            return null;
        }

        var entity = Register(id);
        entity.Init(this, id, gameId, kind, resource, onReady, urgent);
        return entity;
    }

    /// <summary>
    /// An entity with the default model. Scripts meet it in the function, which is called within the call.
    /// </summary>
    public void CreateEntityFromTemplate(LuaFunctionRef? onReady)
    {
        if (NextId() is { } id)
            Register(id).InitFromTemplate(this, id, onReady);
        else
            onReady?.Dispose();
    }

    /// <summary>False when there is no such entity.</summary>
    public bool DestroyEntity(int managerId) => End(managerId, keepModel: false);

    /// <summary>The first entity of an object stays.</summary>
    public void RegisterNode(SceneObject node, int managerId)
    {
        if (node == null)
            throw new ArgumentNullException(nameof(node), "only an object can stand for an entity");
        nodeIds.TryAdd(node.InstanceId(), managerId);
    }

    public void UnregisterNode(SceneObject? node)
    {
        // A destroyed object leaves too.
        if ((object?)node != null)
            nodeIds.Remove(node.InstanceId());
    }

    public SceneEntity? GetEntityByNode(SceneObject? node) =>
        node != null && nodeIds.TryGetValue(node.InstanceId(), out var id) ? GetEntity(id) : null;

    public bool TryGetGameId(SceneObject? node, out int gameId)
    {
        var entity = GetEntityByNode(node);
        gameId = entity?.GetGameId() ?? NobodysId;
        return entity != null;
    }

    /// <summary>Game ids of everyone under a point of the screen, nearest first.</summary>
    public int[] PickEntities(Vector3 screenPoint, int[] skipLayers)
    {
        if (Camera.Main is not { } camera)
            return [];
        ArgumentNullException.ThrowIfNull(skipLayers);
        var found = new List<int>();
        foreach (var hit in Physics.RayCastAll(camera.ScreenToRay(screenPoint)))
        {
            if (hit.Collider is { } collider && !skipLayers.Contains(collider.SceneObject.Layer)
                && TryGetGameId(collider.SceneObject, out var gameId))
                found.Add(gameId);
        }

        return [.. found];
    }

    public void QueueReadyCallback(int managerId) => readyQueue.Add(managerId);

    /// <summary>
    /// The name of the model that stands in for missing ones and lies under entities as their shadow.
    /// </summary>
    public void SetBlobShadowTemplate(string? name) =>
        TemplateFactoryManager.Current.DefaultModelName = name ?? "";

    /// <summary>
    /// Scripts hear when a model leaves the screen, and may end the entity again or ask for a new one: not for this one
    /// before it is done.
    /// </summary>
    internal bool End(int managerId, bool keepModel)
    {
        if (!entities.Remove(managerId, out var entity))
            return false;
        entity.ReleaseModel(keepModel);
        pool.Release(entity.GetHashCode());
        return true;
    }

    /// <summary>Once a frame.</summary>
    internal void UpdateAll() => ForEach(static entity => entity.Update());

    /// <summary>Late in each frame, after scripts.</summary>
    internal void UpdateLate() => ForEach(static entity => entity.Tell(static part => part.OnLate()));

    /// <summary>Late in each frame. Who becomes ready meanwhile has to wait for the next one.</summary>
    internal void FlushReadyCallbacks()
    {
        due.Clear();
        due.AddRange(readyQueue);
        readyQueue.Clear();
        foreach (var id in due)
            GetEntity(id)?.CallReadyFunction();
    }

    /// <summary>Functions of scripts may create and end entities meanwhile.</summary>
    void ForEach(Action<SceneEntity> call)
    {
        updated.Clear();
        updated.AddRange(entities.Values);
        foreach (var entity in updated)
        {
            try
            {
                call(entity);
            }
            catch (Exception exception)
            {
                ClientLog.Error("Entity {0}: {1}", entity.GetGameId(), exception);
            }
        }
    }

    /// <summary>Null, after a warning, when the next number is taken; the one after it is tried next time.</summary>
    int? NextId()
    {
        lastId = lastId == int.MaxValue ? 1 : lastId + 1;
        if (!entities.ContainsKey(lastId))
            return lastId;
        ClientLog.Warning("There is an entity with the number {0} already.", lastId);
        return null;
    }

    SceneEntity Register(int id)
    {
        var entity = pool.Get()!;
        entities.Add(id, entity);
        if (GameDefines.Current.TrackEntityCreation)
            entity.Trace = TraceCreation();
        return entity;
    }

    static string TraceCreation()
    {
        try
        {
            return ScriptHost.Current?.CallFunction(TraceFunction, "") is [{ } trace, ..] ? $"{trace}" : "";
        }
        catch (LuaScriptError error)
        {
            ClientLog.Error("{0}: {1}", TraceFunction, error);
            return "";
        }
    }
}
