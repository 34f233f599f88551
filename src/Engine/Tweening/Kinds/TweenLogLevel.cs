/*
 * Names what tween logging reports; the numbers do not rank by amount.
 */
namespace Kelmo.Engine;

public enum TweenLogLevel
{
    WarningsAndErrors = 0,
    Everything = 1,
    ErrorsOnly = 2,
}
