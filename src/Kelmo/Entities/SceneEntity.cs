using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Something in the scene that scripts drive: a character, a monster, a mount, a thing. Its model comes later, or the
/// default model stands in for it; what needs the model only warns until then. A released entity serves as the next
/// one.
/// </summary>
public partial class SceneEntity : IPoolable
{
    const int None = -1;

    LuaFunctionRef? readyFunction;
    int managerId = None;
    int gameId = None;
    EntityKind kind = EntityKind.Invalid;

    public SceneEntity() => (Figure, Place) = (new EntityFigure(this), new EntityPlace(this));

    /// <summary>None for an entity that scripts have made themselves.</summary>
    internal EntityManager? Registry { get; private set; }

    /// <summary>What the scripts wanted to remember of its creation; for the log.</summary>
    internal string Trace { get; set; } = "";

    public int GetManagerId() => managerId;

    public int GetGameId() => gameId;

    public EntityKind GetKind() => kind;

    /// <summary>
    /// Shows the default model, whatever was there before, and calls the function within the call. Who is hidden stays so.
    /// </summary>
    /// <param name="managerId">For an entity that scripts have made themselves; any other keeps its number.</param>
    public void InitFromTemplate(int managerId, LuaFunctionRef? onReady)
    {
        var wasHidden = IsHidden;
        if (IsModelLoaded)
        {
            FreeCarriedNodes();
            ReleaseModel(keep: true);
        }

        if (Registry == null)
            this.managerId = managerId;
        TakeReadyFunction(onReady);
        Figure.ShowDefault();
        if (wasHidden)
            SetHidden(true);
        CallReadyFunction();
    }

    /// <summary>Makes something else of an entity that shows the default model; any other stays what it is.</summary>
    public void Reinit(int gameId, EntityKind kind, string resource, LuaFunctionRef? onReady, bool urgent)
    {
        // Scripts hear that the former one leaves the screen, and may end the entity.
        if (UsesDefaultModel())
            Find<ScreenReporter>()?.Stop();
        if (!UsesDefaultModel())
        {
            onReady?.Dispose();
            return;
        }

        Load(gameId, kind, resource, onReady, urgent);
    }

    /// <summary>Ends the entity.</summary>
    /// <param name="keepModel">
    /// Lets the next entity of the kind have its model, unless that was changed for good.
    /// </param>
    public void Release(bool keepModel = true)
    {
        if (Registry == null)
            ReleaseModel(keepModel);
        else
            Registry.End(managerId, keepModel);
    }

    void IPoolable.ResetForPool()
    {
        TakeReadyFunction(null);
        (Registry, managerId, gameId, kind, Trace) = (null, None, None, EntityKind.Invalid, "");
    }

    internal void Init(
        EntityManager owner, int newManagerId, int newGameId, EntityKind newKind, string? resource,
        LuaFunctionRef? onReady, bool urgent)
    {
        StartAnew(owner);
        managerId = newManagerId;
        Load(newGameId, newKind, resource, onReady, urgent);
    }

    internal void InitFromTemplate(EntityManager owner, int newManagerId, LuaFunctionRef? onReady)
    {
        StartAnew(owner);
        managerId = newManagerId;
        InitFromTemplate(newManagerId, onReady);
    }

    /// <summary>Once; a function that fails is not called again.</summary>
    internal void CallReadyFunction()
    {
        if (Model.IsEmpty)
            return;
        var function = readyFunction;
        readyFunction = null;
        Guard(() => function.RunOnce(this));
    }

    /// <summary>Once, without arguments; what it raises is logged.</summary>
    internal void Call(LuaFunctionRef? function) => Guard(function.RunOnce);

    /// <summary>Once a frame.</summary>
    internal void Update()
    {
        if (!Model.IsEmpty)
            Place.GoOnTurning();
        Tell(static part => part.OnFrame());
    }

    void Load(int newGameId, EntityKind newKind, string? resource, LuaFunctionRef? onReady, bool urgent)
    {
        (gameId, kind) = (newGameId, newKind);
        TakeReadyFunction(onReady);
        Figure.Load(resource ?? "", urgent);
    }

    /// <summary>Scripts may still have used the entity after its end.</summary>
    void StartAnew(EntityManager owner)
    {
        ReleaseModel(keep: false);
        (Registry, Place) = (owner, new EntityPlace(this));
    }

    void TakeReadyFunction(LuaFunctionRef? function)
    {
        readyFunction?.Dispose();
        readyFunction = function;
    }

    void Guard(Action call)
    {
        try
        {
            call();
        }
        catch (LuaScriptError error)
        {
            ClientLog.Error("A function for entity {0} {1} failed: {2}", gameId, Figure.Resource, error);
        }
    }

    internal void Warn(string text) =>
        ClientLog.TellAuthor("Entity {0} {1} {2}: {3}", gameId, Figure.Resource, Trace, text);
}
