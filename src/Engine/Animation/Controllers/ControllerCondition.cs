/*
 * Compares the present value of one named parameter, given to Holds as a double, with a fixed
 * limit.
 */
namespace Kelmo.Engine;

public enum ConditionTest
{
    /// <summary>True, a raised trigger, or any number but 0.</summary>
    On,
    Off,
    Above,
    Below,
    Equal,
}

public sealed class ControllerCondition(string parameter, ConditionTest test = ConditionTest.On, float value = 0)
{
    internal int Hash { get; } = Animator.HashOf(parameter);

    public string Parameter => parameter;

    public ConditionTest Test => test;

    public float Value => value;

    /// <summary>
    /// On and Off ignore the limit. Equal is exact, without tolerance: a present 0.1 as double
    /// differs from 0.1f.
    /// </summary>
    internal bool Holds(double present) => test switch
    {
        ConditionTest.On => present != 0,
        ConditionTest.Off => present == 0,
        ConditionTest.Above => present > value,
        ConditionTest.Below => present < value,
        _ => present == value,
    };
}
