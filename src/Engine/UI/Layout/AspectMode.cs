/*
 * Chooses whether AspectRatioFitter derives one side from the other or both from the parent.
 */
namespace Kelmo.Engine;

public enum AspectMode
{
    None = 0,
    WidthControlsHeight = 1,
    HeightControlsWidth = 2,
    FitInParent = 3,
    EnvelopeParent = 4,
}
