namespace Kelmo.Engine;

/// <summary>Finds what lies under a pointer among the objects that it looks after.</summary>
public abstract class UiRaycaster : UiComponent
{
    /// <summary>Appends what the pointer hits.</summary>
    public abstract void RayCast(PointerEvent? pointer, List<UiRaycastHit>? into);

    public string Describe() => $"{Name} ({GetType().Name}), camera {EventCamera.OrNull()?.Name ?? "none"}, "
        + $"priorities {SortPriority} and {RenderPriority}";

    /// <summary>Through which the pointer looks; none for what lies over the screen.</summary>
    public abstract Camera? EventCamera { get; }

    /// <summary>Higher ones are asked first. The smallest number has no say.</summary>
    public virtual int SortPriority => int.MinValue;

    public virtual int RenderPriority => int.MinValue;

    /// <summary>Decides between canvases that sort alike: the nearest is in front.</summary>
    internal virtual float SortingDistance => float.PositiveInfinity;

    protected internal override void OnEnabled() => Runtime.Current.Canvases.Raycasters.Add(this);

    protected internal override void OnDisabled() => Runtime.Current.Canvases.Raycasters.Remove(this);
}
