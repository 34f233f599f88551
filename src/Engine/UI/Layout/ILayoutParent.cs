namespace Kelmo.Engine;

/// <summary>Sets the rectangles of its children: their layout starts here or further up.</summary>
internal interface ILayoutParent : ILayoutController
{
    /// <summary>False when it takes the children's sizes as they are.</summary>
    bool SetsSize(UiAxis axis);
}
