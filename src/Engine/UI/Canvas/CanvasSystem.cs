namespace Kelmo.Engine;

/// <summary>Brings all canvases up to date, once a frame and on request: layout, clipping, meshes, joining.</summary>
internal sealed class CanvasSystem
{
    /// <summary>Who listens to canvases, rectangles and fonts as a whole.</summary>
    public Action? WillRender { get; set; }

    public Action<UiRect>? PropertiesDriven { get; set; }

    public Action<Font>? TextureRebuilt { get; set; }

    /// <summary>Changes made by an update are worked off within it, unless they never end.</summary>
    const int MostRounds = 10;

    readonly List<Canvas> canvases = [];
    readonly List<ICanvasElement> taken = [];
    readonly HashSet<int> reportedLoops = [];
    bool isUpdating;

    /// <summary>What waits for the next update.</summary>
    public IndexedSet<ICanvasElement> Layouts { get; } = new();
    public IndexedSet<ICanvasElement> Graphics { get; } = new();

    public CanvasLevels Levels => field ??= new CanvasLevels();
    public ColourFades Fades { get; } = new();
    public CanvasMaterials Materials { get; } = new();
    public FontUsers Fonts { get; } = new();

    public List<UiRaycaster> Raycasters { get; } = [];
    public List<EventSystem> EventSystems { get; } = [];

    /// <summary>Enabled controls.</summary>
    public List<Selectable> Selectables { get; } = [];

    /// <summary>
    /// Distance of the first collider of the given kinds on a ray, infinite when there is none. Set by physics.
    /// </summary>
    public Func<Ray, BlockingObjects, float>? NearestCollider { get; set; }

    /// <summary>Rectangle masks in force.</summary>
    public List<RectMask2D> Masks { get; } = [];

    /// <summary>Active canvases, nested ones too, in the order in which they were switched on.</summary>
    public IReadOnlyList<Canvas> Canvases => canvases;

    public CanvasOrder Order { get; } = new();

    /// <summary>Graphics filled since the start, and canvases joined: both rest while nothing changes.</summary>
    public int Fills { get; set; }

    public int Joins { get; set; }

    public bool IsRebuildingLayout { get; private set; }

    public bool IsRebuildingGraphics { get; private set; }

    public void Add(Canvas canvas)
    {
        canvases.Add(canvas);
        Order.Add(canvas);
    }

    public void Remove(Canvas canvas)
    {
        canvases.Remove(canvas);
        Order.Remove(canvas);
    }

    public void Update()
    {
        if (isUpdating)
            return;
        isUpdating = true;
        try
        {
            Fades.Step();
            PlaceCanvases();
            Guard.Tell(WillRender);
            IsRebuildingLayout = true;
            Run(Layouts, CanvasStage.PreLayout, CanvasStage.PostLayout, static element => element.LayoutComplete());
            IsRebuildingLayout = false;
            ClipGraphics();
            IsRebuildingGraphics = true;
            Run(
                Graphics, CanvasStage.PreRender, CanvasStage.LatePreRender,
                static element => element.GraphicUpdateComplete());
            Fonts.FollowMoves();
            for (var i = 0; i < canvases.Count; i++)
                Guard.Run(canvases[i], static canvas => canvas.JoinIfNeeded());
        }
        finally
        {
            IsRebuildingLayout = IsRebuildingGraphics = isUpdating = false;
        }
    }

    void PlaceCanvases()
    {
        for (var i = 0; i < canvases.Count; i++)
            canvases[i].Place();
    }

    /// <summary>Only where something moved, came or went.</summary>
    void ClipGraphics()
    {
        for (var i = 0; i < Masks.Count; i++)
            if (Masks[i].UiRect?.Canvas?.Sorter.NeedsJoin == true)
                Guard.Run(Masks[i], static mask => mask.PerformClipping());
    }

    void Run(
        IndexedSet<ICanvasElement> queue, CanvasStage first, CanvasStage last, Action<ICanvasElement> complete)
    {
        for (var round = 0; queue.Count > 0; round++)
        {
            queue.MoveTo(taken);
            taken.RemoveAll(static element => element.IsDestroyed());
            if (round == MostRounds)
            {
                ReportLoop();
                taken.Clear();
                return;
            }

            if (queue == Layouts)
                FindLayouts();
            for (var stage = first; stage <= last; stage++)
                foreach (var element in taken)
                    Rebuild(element, stage);
            foreach (var element in taken)
                if (!element.IsDestroyed())
                    Guard.Run(element, complete);
            taken.Clear();
        }
    }

    static void Rebuild(ICanvasElement element, CanvasStage stage)
    {
        if (element.IsDestroyed())
            return;
        try
        {
            element.Rebuild(stage);
        }
        catch (Exception exception)
        {
            EngineLog.Write(exception, element);
        }
    }

    /// <summary>
    /// Each layout once. Those further up come first: they change what those below have to work with.
    /// </summary>
    void FindLayouts()
    {
        foreach (var element in taken)
            Layouts.Add(element is LayoutRoot layout ? layout.Topmost : element);
        taken.Clear();
        Layouts.MoveTo(taken);
        taken.Sort(
            static (a, b) => CanvasOrder.Depth(a.Transform.Node).CompareTo(CanvasOrder.Depth(b.Transform.Node)));
    }

    void ReportLoop()
    {
        foreach (var element in taken)
            if (reportedLoops.Add(element.Transform.InstanceId()))
                EngineLog.Write(
                    $"The layout of \"{element.Transform.Name}\" never settles: its parts keep changing each other",
                    LogKind.Warning);
    }
}
