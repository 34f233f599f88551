/*
 * Tracks whether a control is hovered, pressed or selected, and finds the neighbour that a key
 * leads to. The event handlers set a flag and then call ShowState, so that the look follows;
 * setters that go through Store show a changed setting in the same way. Selection belongs to
 * EventSystem: Select() and OnDown only ask it, and the answer comes back through OnSelect and
 * OnDeselect. OnEnabled puts the control into the shared list of selectables, and OnDisabled takes
 * it out again.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Base of everything that the player uses: it shows its state and can be reached with keys.</summary>
public partial class Selectable : UiComponent, IMoveHandler, IDownHandler, IUpHandler, IEnterHandler, IExitHandler,
    ISelectHandler, IDeselectHandler
{
    [Stored("Navigation")]
    NavigationSettings navigation = new() { Mode = NavigationMode.Automatic };

    [Stored("Transition")]
    ControlTransition transition = ControlTransition.ColourTint;

    [Stored("Colours")]
    TransitionColours colours = TransitionColours.Standard;

    [Stored("Sprites")]
    TransitionSprites sprites;

    [Stored("AnimationTriggers")]
    AnimationTriggers? animationTriggers = new();

    [Stored("TargetGraphic")]
    Graphic? targetGraphic;

    [Stored("Interactable")]
    bool interactable = true;

    /// <summary>
    /// These three hold only while the control is enabled: OnDisabled clears them, and OnEnabled
    /// reads the selection anew.
    /// </summary>
    bool isPointerInside;
    bool isPointerDown;
    bool isSelected;

    /// <summary>Switched on, and allowed by the groups above.</summary>
    public virtual bool IsInteractable()
    {
        if (!interactable)
            return false;
        // Walks from the own node to the root. A node without a running group has no say, and with
        // no group at all the control's own switch decides.
        for (var node = Owner?.Node; node != null; node = node.Parent)
        {
            if (node.Rect?.Group is not { IsRunning: true } group)
                continue;
            if (!group.Interactable)
                return false;
            // Such a group cuts off those above it: inside a permitting group that ignores its
            // parents, a control stays usable even if an outer group forbids it.
            if (group.IgnoreParents)
                break;
        }

        return true;
    }

    /// <summary>The control that lies best in a direction of the world.</summary>
    public Selectable? FindSelectable(Vector3 worldDirection) => ControlSearch.Find(this, worldDirection);

    public virtual Selectable? FindLeft() => FindNeighbour(navigation.Left, NavigationMode.Horizontal, -Vector3.UnitX);

    public virtual Selectable? FindRight() => FindNeighbour(navigation.Right, NavigationMode.Horizontal, Vector3.UnitX);

    public virtual Selectable? FindUp() => FindNeighbour(navigation.Up, NavigationMode.Vertical, Vector3.UnitY);

    public virtual Selectable? FindDown() => FindNeighbour(navigation.Down, NavigationMode.Vertical, -Vector3.UnitY);

    public virtual void OnMove(AxisEvent? move)
    {
        // Only the nearest candidate is tried: if it is not active, the selection stays, and no
        // search goes on behind it.
        if (move != null && Neighbour(move.Direction) is { } next && next.IsActive())
            move.SelectedObject = next.SceneObject;
    }

    public virtual void OnDown(PointerEvent? pointer)
    {
        if (!PointerEvent.IsLeft(pointer))
            return;
        // EventSystem calls OnDeselect on the former object and OnSelect on this one before Select
        // returns, so isSelected is already up to date when ShowState runs below.
        if (IsInteractable() && navigation.Mode != NavigationMode.None)
            EventSystem.Current?.Select(SceneObject, pointer);
        // The press is noted even when the control may not be used or selected; only the selection
        // above depends on that.
        isPointerDown = true;
        ShowState(false);
    }

    public virtual void OnUp(PointerEvent? pointer)
    {
        if (!PointerEvent.IsLeft(pointer))
            return;
        isPointerDown = false;
        ShowState(false);
    }

    public virtual void OnEnter(PointerEvent? pointer)
    {
        isPointerInside = true;
        ShowState(false);
    }

    public virtual void OnExit(PointerEvent? pointer)
    {
        isPointerInside = false;
        ShowState(false);
    }

    public virtual void OnSelect(UiEvent? selection)
    {
        isSelected = true;
        ShowState(false);
    }

    public virtual void OnDeselect(UiEvent? selection)
    {
        isSelected = false;
        ShowState(false);
    }

    public virtual void Select() => EventSystem.Current?.Select(SceneObject);

    /// <summary>A new list of the enabled ones at each read.</summary>
    public static List<Selectable> AllSelectables => [.. Runtime.Current.Canvases.Selectables];

    public NavigationSettings Navigation
    {
        get => navigation;
        set => Store(ref navigation, value);
    }

    public ControlTransition Transition
    {
        get => transition;
        set => Store(ref transition, value);
    }

    public TransitionColours Colours
    {
        get => colours;
        set => Store(ref colours, value);
    }

    public TransitionSprites Sprites
    {
        get => sprites;
        set => Store(ref sprites, value);
    }

    public AnimationTriggers? AnimationTriggers
    {
        get => animationTriggers;
        set => Store(ref animationTriggers, value);
    }

    public Graphic? TargetGraphic
    {
        get => targetGraphic;
        set => Store(ref targetGraphic, value);
    }

    /// <summary>The own switch; groups above may forbid it all the same.</summary>
    public bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value)
                return;
            interactable = value;
            // A control that is switched off must not keep the selection, or keys would still go
            // to it. It is given up through EventSystem, so that OnDeselect clears isSelected.
            if (!value && EventSystem.Current?.SelectedObject is { } selected && selected == Owner)
                EventSystem.Current.Select(null);
            ShowState(false);
        }
    }

    /// <summary>The target graphic when it is an image. Writing it stores only.</summary>
    public Image? Image
    {
        get => targetGraphic as Image;
        set => targetGraphic = value;
    }

    /// <summary>
    /// Searched for at each read and not kept, so an animator added later is found too.
    /// </summary>
    public Animator? Animator => (Animator?)SceneObject.FindComponent(typeof(Animator));

    /// <summary>
    /// Goes through the virtual finders, so a derived control can close a direction by returning
    /// null, as TrackControl does along its own axis.
    /// </summary>
    internal Selectable? Neighbour(MoveDirection direction) => direction switch
    {
        MoveDirection.Left => FindLeft(),
        MoveDirection.Right => FindRight(),
        MoveDirection.Up => FindUp(),
        MoveDirection.Down => FindDown(),
        _ => null,
    };

    /// <summary>
    /// A target that was chosen beforehand wins; the graphic on the own rectangle only fills the
    /// gap.
    /// </summary>
    protected internal override void OnCreated() => targetGraphic = targetGraphic.OrNull() ?? OwnRect?.Graphic;

    protected internal override void OnEnabled()
    {
        Runtime.Current.Canvases.Selectables.Add(this);
        // EventDelivery passes over components that are not running, so a selection made while
        // this one was disabled never reached OnSelect and has to be read here, before the state
        // is shown.
        isSelected = EventSystem.Current?.SelectedObject is { } selected && selected == SceneObject;
        ShowState(true);
    }

    protected internal override void OnDisabled()
    {
        Runtime.Current.Canvases.Selectables.Remove(this);
        // The matching up, exit and deselect events do not reach a disabled control, so a flag
        // left set would still be there after the next enabling.
        isPointerInside = isPointerDown = isSelected = false;
        ClearLook();
    }

    protected internal override void OnGroupChanged() => ShowState(false);

    /// <summary>Other groups may lie above now.</summary>
    protected internal override void OnParentChanged() => ShowState(false);

    /// <summary>
    /// Explicit mode trusts the chosen control alone and does not search when there is none.
    /// Otherwise Automatic searches both axes, and Horizontal or Vertical only its own: with
    /// Vertical, FindLeft gives null. The direction is turned from the control's space into the
    /// world's, so left follows a rotated control.
    /// </summary>
    Selectable? FindNeighbour(Selectable? chosen, NavigationMode axis, Vector3 direction)
    {
        if (navigation.Mode == NavigationMode.Explicit)
            return chosen.OrNull();
        return navigation.Mode == NavigationMode.Automatic || navigation.Mode == axis
            ? FindSelectable(Transform.DirectionToWorld(direction))
            : null;
    }

    void Store<T>(ref T field, T value)
    {
        // Writing an equal value must not start the display again.
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        ShowState(true);
    }
}
