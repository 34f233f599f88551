namespace Kelmo.Engine;

/// <summary>Sets places or sizes of rectangles.</summary>
public interface ILayoutController
{
    void SetLayoutHorizontal();

    void SetLayoutVertical();
}
