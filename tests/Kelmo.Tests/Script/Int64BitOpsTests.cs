/*
 * Checks 64-bit operations that scripts call with decimal strings or numbers and that answer in
 * decimal strings, as a double is exact only up to 2^53. The test class is created anew for each
 * case, so each one has its own state with just this binding registered.
 */
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class Int64BitOpsTests : IDisposable
{
    readonly LuaVmState state = new();

    public Int64BitOpsTests()
    {
        // Register stands between BeginModule and EndModule; the null name puts the class among
        // the globals.
        state.BeginModule(null);
        Int64BitOpsBinding.Register(state);
        state.EndModule();
    }

    public void Dispose() => state.Dispose();

    /// <summary>
    /// Shift counts keep their low six bits: 64 becomes 0 and leaves 1 as it is, while -1 becomes
    /// 63 and sets the sign bit. Shifting right copies the sign, so -8 gives -4.
    /// </summary>
    [Theory]
    [InlineData("And('12', '10')", "8")]
    [InlineData("And(12, 10)", "8")]
    [InlineData("Or('12', '10')", "14")]
    [InlineData("Xor(' 12 ', '10')", "6")]
    [InlineData("Not('9223372036854775807')", "-9223372036854775808")]
    [InlineData("ShiftLeft('1', '63')", "-9223372036854775808")]
    [InlineData("ShiftLeft('1', '64')", "1")]
    [InlineData("ShiftLeft('1', '-1')", "-9223372036854775808")]
    [InlineData("ShiftRight('-8', '1')", "-4")]
    [InlineData("ShiftRight('-1', '63')", "-1")]
    public void Results_are_exact(string call, string expected) =>
        Assert.Equal(expected, state.DoString<string>($"return Int64BitOps.{call}"));

    /// <summary>
    /// The first operand is one above the largest signed value. A missing operand, a fraction, nil
    /// and a call to New must fail too.
    /// </summary>
    [Theory]
    [InlineData("And('9223372036854775808', '1')")]
    [InlineData("And('1')")]
    [InlineData("Not('1.5')")]
    [InlineData("Not(nil)")]
    [InlineData("New(1)")]
    public void What_is_no_integer_is_an_error(string call) =>
        Assert.Throws<LuaScriptError>(() => state.DoString($"Int64BitOps.{call}"));
}
