/*
 * Holds a draw's stencil test as one comparable value: the comparison, its masks, and an operation
 * for each outcome.
 */
namespace Kelmo.Engine;

internal enum StencilOperation : byte
{
    Keep,
    Zero,
    Replace,
    Increase,
    Decrease,
    Invert,
}

/// <summary>Stencil test of one draw. The default tests and writes nothing.</summary>
internal readonly record struct StencilState(
    CompareMode Compare,
    byte Reference,
    byte ReadMask = 255,
    byte WriteMask = 255,
    StencilOperation Pass = StencilOperation.Keep,
    StencilOperation Fail = StencilOperation.Keep,
    StencilOperation DepthFail = StencilOperation.Keep)
{
    /// <summary>
    /// The masks and reference don't count: nothing is rejected and nothing written, whatever they
    /// are.
    /// </summary>
    public bool IsOff => Compare == CompareMode.Always && Pass == StencilOperation.Keep
        && Fail == StencilOperation.Keep && DepthFail == StencilOperation.Keep;
}
