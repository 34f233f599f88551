/*
 * Orders the three levels by number, from 0 for the lowest.
 */
namespace Kelmo;

public enum QualityLevel
{
    Low = 0,
    Medium = 1,
    High = 2,
}
