using System.Globalization;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>On each cell of a virtual list: which item it shows.</summary>
public class UIVirtualLisItem : ScriptComponent, IClickHandler
{
    const string SpareName = "spare";

    /// <summary>None once the cell's end has been decided.</summary>
    internal UIVirtualList? List { get; set; }

    /// <summary>-1 while the cell waits for its next use.</summary>
    internal int Index { get; private set; } = -1;

    /// <summary>The item is to be filled in.</summary>
    internal bool IsStale { get; set; }

    public void OnPointerClick(PointerEvent? pointer)
    {
        if (List != null && Index >= 0)
            List.TellClick(this);
    }

    internal void Show(int index)
    {
        IsStale = true;
        if (Index == index)
            return;
        Index = index;
        SceneObject.Name = index.ToString("00", CultureInfo.InvariantCulture);
    }

    internal void Leave()
    {
        Index = -1;
        IsStale = false;
        SceneObject.Name = SpareName;
        SceneObject.SetActive(false);
    }

    protected override void OnEnded() => List = null;
}
