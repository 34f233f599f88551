namespace Kelmo.Engine;

/// <summary>Tells the sizes that an object asks for. Sizes below 0 say nothing.</summary>
public interface ILayoutElement
{
    float MinWidth { get; }
    float PreferredWidth { get; }
    float FlexibleWidth { get; }
    float MinHeight { get; }
    float PreferredHeight { get; }
    float FlexibleHeight { get; }

    /// <summary>The highest priority on an object answers; among equals the largest size.</summary>
    int LayoutPriority { get; }

    /// <summary>Runs when all children have answered.</summary>
    void CalculateInputHorizontal();

    /// <summary>Runs when all widths are set.</summary>
    void CalculateInputVertical();
}
