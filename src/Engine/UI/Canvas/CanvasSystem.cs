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

    public RectNews RectNews { get; } = new();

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
            for (var round = 0; Take(Layouts, round); round++)
                RebuildLayouts();
            IsRebuildingLayout = false;
            ClipGraphics();
            IsRebuildingGraphics = true;
            for (var round = 0; Take(Graphics, round); round++)
                RebuildGraphics();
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

    /// <summary>False when nothing waits, or when it never ends.</summary>
    bool Take(IndexedSet<ICanvasElement> queue, int round)
    {
        taken.Clear();
        queue.MoveTo(taken);
        if (round < MostRounds)
            return taken.Count > 0;
        ReportLoop();
        return false;
    }

    void RebuildLayouts()
    {
        FindLayouts();
        for (var stage = CanvasStage.PreLayout; stage <= CanvasStage.PostLayout; stage++)
            foreach (var element in taken)
                Rebuild(element, stage);
        foreach (var element in taken)
            if (!element.IsDestroyed())
                Guard.Run(element, static element => element.LayoutComplete());
    }

    /// <summary>One graphic after the other: thousands do not fit the processor's cache for another visit.</summary>
    void RebuildGraphics()
    {
        foreach (var element in taken)
            if (!element.IsDestroyed())
                Guard.Run(element, static element =>
                {
                    element.Rebuild(CanvasStage.PreRender);
                    element.Rebuild(CanvasStage.LatePreRender);
                    element.GraphicUpdateComplete();
                });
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
            if (!element.IsDestroyed())
                Layouts.Add(element is LayoutRoot layout ? layout.Topmost : element);
        taken.Clear();
        Layouts.MoveTo(taken);
        taken.Sort(
            static (a, b) => CanvasOrder.Depth(a.Transform.Node).CompareTo(CanvasOrder.Depth(b.Transform.Node)));
    }

    void ReportLoop()
    {
        foreach (var element in taken)
            if (!element.IsDestroyed() && reportedLoops.Add(element.Transform.InstanceId()))
                EngineLog.Write(
                    $"The layout of \"{element.Transform.Name}\" never settles: its parts keep changing each other",
                    LogKind.Warning);
    }
}
