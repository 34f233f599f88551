using Kelmo.Engine;

namespace Kelmo;

/// <summary>Gives rectangles of a panel another layout while the screen is in portrait.</summary>
public class OrientationAdaptBehaviour : ScriptComponent
{
    public List<OrientationRectTransformAdapter> rectTransformAdapters = [];

    public void OnOrientationChanged(bool isPortrait)
    {
        foreach (var adapter in rectTransformAdapters)
            adapter.Apply(isPortrait);
    }

    /// <summary>For authors: leaves out the rectangles that look the same both ways.</summary>
    public void PruneAdapters() => rectTransformAdapters.RemoveAll(static adapter => adapter.IsSame());

    protected override void OnEnabled() => ScreenOrientationManager.Current.AddAdapter(this);

    protected override void OnDisabled() => ScreenOrientationManager.Current.RemoveAdapter(this);
}
