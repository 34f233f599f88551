/*
 * Tells ContentSizeFitter which measured size to apply to an axis, if any.
 */
namespace Kelmo.Engine;

public enum FitMode
{
    Free = 0,
    Minimum = 1,
    Preferred = 2,
}
