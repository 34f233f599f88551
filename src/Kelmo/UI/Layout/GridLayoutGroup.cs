namespace UILib;

/// <summary>The library's grid layout group.</summary>
public class GridLayoutGroup : Kelmo.Engine.GridLayoutGroup
{
    /// <summary>Counts from the next layout on; the group is not marked for one.</summary>
    public void SetPadding(int left, int right, int top, int bottom) => Padding.Set(left, right, top, bottom);
}
