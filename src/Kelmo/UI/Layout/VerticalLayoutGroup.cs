namespace UILib;

/// <summary>The library's vertical layout group.</summary>
public class VerticalLayoutGroup : Kelmo.Engine.VerticalLayoutGroup
{
    /// <summary>Counts from the next layout on; the group is not marked for one.</summary>
    public void SetPadding(int left, int right, int top, int bottom) => Padding.Set(left, right, top, bottom);
}
