/*
 * Holds an on/off state that clicks, submits and scripts change, and shows it by fading a graphic.
 * Input passes through Flip, which checks that the control may be used; Flip and the IsOn setter
 * end in Set, which settles the state with the group before it shows and reports it. The toggle is
 * registered with its group only while active, because NotifyOn throws for a toggle that the group
 * does not know.
 */
namespace Kelmo.Engine;

/// <summary>On or off. In a group at most one is on.</summary>
public class Toggle : Selectable, ICanvasElement, IClickHandler, ISubmitHandler
{
    const float FadeSeconds = 0.1f;

    [Stored("Group")]
    ToggleGroup? group;

    [Stored("IsOn")]
    bool isOn;

    [Stored("OnGraphic")]
    Graphic? onGraphic;

    public virtual void Rebuild(CanvasStage stage)
    {
    }

    public virtual void LayoutComplete()
    {
    }

    public virtual void GraphicUpdateComplete()
    {
    }

    public virtual void OnPointerClick(PointerEvent? pointer)
    {
        ArgumentNullException.ThrowIfNull(pointer);
        if (pointer.Button == PointerButton.Left)
            Flip();
    }

    public virtual void OnSubmit(UiEvent? submit) => Flip();

    [Stored]
    public ToggleTransition GraphicTransition { get; set; } = ToggleTransition.Fade;

    /// <summary>Seen while the toggle is on.</summary>
    public Graphic? OnGraphic
    {
        get => onGraphic;
        set
        {
            onGraphic = value;
            ShowGraphic(true);
        }
    }

    public ValueEvent<bool>? ValueChanged { get; set; } = new();

    public ToggleGroup? Group
    {
        get => group;
        set
        {
            // Leaves the former group first, so that it no longer counts or switches this toggle.
            group.OrNull()?.Unregister(this);
            group = value;
            Join();
            ShowGraphic(true);
        }
    }

    public bool IsOn
    {
        get => isOn;
        set => Set(value, true);
    }

    /// <summary>Stores the state first: listeners of other toggles already see it.</summary>
    internal void Set(bool value, bool notifies)
    {
        if (isOn == value)
            return;
        isOn = value;
        if (group.OrNull() is { } rules && rules.IsActive() && IsActive())
        {
            // The state is already stored, so AnyOn does not count a toggle that is going off. If
            // it was the last one and the group forbids that, it goes back on, and listeners are
            // told true. Others that NotifyOn switches off find this one on and therefore stay
            // off.
            if (isOn || !rules.AnyOn() && !rules.AllowSwitchOff)
            {
                isOn = true;
                rules.NotifyOn(this, notifies);
            }
        }

        ShowGraphic(GraphicTransition == ToggleTransition.None);
        if (notifies)
            ValueChanged?.Invoke(isOn);
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        Join();
        ShowGraphic(true);
    }

    protected internal override void OnDisabled()
    {
        group.OrNull()?.Unregister(this);
        base.OnDisabled();
    }

    void Join()
    {
        if (group == null || !IsActive())
            return;
        // Registering must precede NotifyOn. A toggle that joins while on wins: the others in the
        // group go off.
        group.Register(this);
        if (isOn)
            group.NotifyOn(this);
    }

    void Flip()
    {
        if (IsActive() && IsInteractable())
            IsOn = !isOn;
    }

    void ShowGraphic(bool atOnce) => onGraphic.OrNull()?.FadeAlpha(isOn ? 1 : 0, atOnce ? 0 : FadeSeconds, true);
}
