namespace Kelmo.Engine;

/// <summary>Knows what is selected and what lies under a pointer. Several may exist, but only one runs.</summary>
public class EventSystem : UiComponent
{
    static readonly Comparison<UiRaycastHit> FrontToBack = Compare;

    SceneObject? selected;
    bool isSelecting;

    public static EventSystem? Current => Runtime.Current.Canvases.EventSystems is [var first, ..] ? first : null;

    /// <summary>In pixels of a screen without scaling: less is no drag yet.</summary>
    [Stored]
    public int DragThreshold { get; set; } = 5;

    /// <summary>Keys move, submit and cancel.</summary>
    [Stored]
    public bool SendsNavigation { get; set; } = true;

    /// <summary>Selected by the first key when nothing else is.</summary>
    [Stored]
    public SceneObject? FirstSelected { get; set; }

    public SceneObject? SelectedObject => selected.OrNull();

    public InputModule? CurrentModule => Modules is [var first, ..] ? first : null;

    internal List<InputModule> Modules { get; } = [];

    /// <summary>The former object hears of it first. Handlers that select something else are too late.</summary>
    public void Select(SceneObject? target, UiEvent? reason = null)
    {
        target = target.OrNull();
        if (isSelecting || ReferenceEquals(selected, target))
            return;
        isSelecting = true;
        try
        {
            var data = reason ?? new UiEvent(this);
            EventDelivery.Send(selected, data, EventCalls.Deselect);
            selected = target;
            EventDelivery.Send(selected, data, EventCalls.Select);
        }
        finally
        {
            isSelecting = false;
        }
    }

    /// <summary>Asks all raycasters. The first hit is what the player sees in front.</summary>
    public void RayCastAll(PointerEvent pointer, List<UiRaycastHit> into)
    {
        into.Clear();
        var raycasters = Runtime.Current.Canvases.Raycasters;
        for (var i = 0; i < raycasters.Count; i++)
        {
            try
            {
                raycasters[i].RayCast(pointer, into);
            }
            catch (Exception exception)
            {
                EngineLog.Write(exception, raycasters[i]);
            }
        }

        into.Sort(FrontToBack);
    }

    /// <summary>The left mouse button and fingers have the numbers of their touches.</summary>
    public bool IsPointerOver(int pointerId = 0) => CurrentModule?.IsPointerOver(pointerId) ?? false;

    protected internal override void OnEnabled()
    {
        Runtime.Current.Canvases.EventSystems.Add(this);
        foreach (var part in SceneObject.Parts)
            if (part is InputModule { IsRunning: true } module)
                module.FindSystem();
    }

    protected internal override void OnDisabled()
    {
        Runtime.Current.Canvases.EventSystems.Remove(this);
        CurrentModule?.LetGo();
    }

    /// <summary>Whoever minimises the window while he holds a button does not click.</summary>
    protected internal override void OnPause(bool isPaused)
    {
        if (isPaused)
            CurrentModule?.LetGo();
    }

    protected internal override void OnFrame()
    {
        if (ReferenceEquals(Current, this))
            CurrentModule?.Process();
    }

    static int Compare(UiRaycastHit a, UiRaycastHit b)
    {
        var isSame = ReferenceEquals(a.Raycaster, b.Raycaster);
        if (!isSame && CompareCameras(a.Raycaster!.EventCamera, b.Raycaster!.EventCamera) is not 0 and var byCamera)
            return byCamera;
        if (a.SortingLayer != b.SortingLayer)
            return b.SortingLayer.CompareTo(a.SortingLayer);
        if (!isSame && ComparePriorities(a.Raycaster!, b.Raycaster!) is not 0 and var byPriority)
            return byPriority;
        if (a.SortingOrder != b.SortingOrder)
            return b.SortingOrder.CompareTo(a.SortingOrder);
        if (!isSame && a.Raycaster!.SortingDistance.CompareTo(b.Raycaster!.SortingDistance) is not 0 and var byDistance)
            return byDistance;
        if (a.Depth != b.Depth)
            return b.Depth.CompareTo(a.Depth);
        return a.Distance != b.Distance ? a.Distance.CompareTo(b.Distance) : a.Index.CompareTo(b.Index);
    }

    /// <summary>What lies over the screen comes before all cameras, and later cameras before earlier ones.</summary>
    static int CompareCameras(Camera? a, Camera? b)
    {
        if (a == null != (b == null))
            return a == null ? -1 : 1;
        return a == null ? 0 : b!.Depth.CompareTo(a.Depth);
    }

    static int ComparePriorities(UiRaycaster a, UiRaycaster b) => b.SortPriority != a.SortPriority
        ? b.SortPriority.CompareTo(a.SortPriority)
        : b.RenderPriority.CompareTo(a.RenderPriority);
}
