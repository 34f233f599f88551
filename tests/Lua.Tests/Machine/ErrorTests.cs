/*
 * Checks that exceptions from host functions turn into Lua errors, and that Lua errors reach the
 * host as LuaScriptError. The constructor registers three global functions: fail throws, add
 * checks its arguments, and call runs a script function from the host, so that errors can pass
 * through several layers of both. xUnit creates the class anew for each case, so each has its own
 * state.
 */
using static Kelmo.Lua.LuaStackOps;

namespace Kelmo.Lua.Tests;

public sealed class ErrorTests : IDisposable
{
    readonly LuaVmState state = new();

    public ErrorTests()
    {
        state.BeginModule(null);
        state.RegisterFunction("fail", L => throw new InvalidOperationException(CheckString(L, 1)));
        state.RegisterFunction("add", L =>
        {
            CheckArgCount(L, 2);
            PushNumber(L, CheckNumber(L, 1) + CheckNumber(L, 2));
            return 1;
        });
        state.RegisterFunction("call", L =>
        {
            // Disposed when Call throws too; otherwise each failing call would leave a reference
            // behind.
            using var function = CheckLuaFunction(L, 1);
            function!.Call();
            return 0;
        });
        state.EndModule();
    }

    public void Dispose() => state.Dispose();

    /// <summary>
    /// The chunk is named "script", hence the "script:1:" position. The case with a table as error
    /// value compares by identity, so the very same table must come back through two host calls.
    /// </summary>
    [Theory]
    [InlineData("return add(1, '2')", "3")]
    [InlineData("return select(2, pcall(add, 1, {}))", "argument 2: number expected, got table")]
    [InlineData("return select(2, pcall(add, 1))", "2 arguments expected, got 1")]
    [InlineData("return select(2, pcall(fail, 'boom'))", "boom")]
    [InlineData("return select(2, pcall(function() fail('boom') end))", "script:1: boom")]
    [InlineData("return select(2, pcall(call, function() error('inner') end))", "script:1: inner")]
    [InlineData("local e = {} return tostring(select(2, pcall(call, function() call(function() error(e) end) end)) == e)", "true")]
    [InlineData("return select(2, coroutine.resume(coroutine.create(function() fail('deep') end)))", "script:1: deep")]
    public void Errors_cross_the_border_as_Lua_errors(string script, string start) =>
        Assert.StartsWith(start, state.DoString<string>(script, "script"));

    [Fact]
    public void Errors_reach_the_caller_with_traceback_and_text()
    {
        var error = Assert.Throws<LuaScriptError>(() => state.DoString("local function f() error('bad') end f()", "main.lua"));
        Assert.Equal("main.lua:1: bad", error.Text);
        Assert.Contains("main.lua:1: in function 'f'", error.Message);
        Assert.Throws<LuaScriptError>(() => state.DoString("this is no Lua"));
        // The state must still work after a runtime error and a syntax error.
        Assert.Equal(2, state.DoString<double>("return 1 + 1"));
    }

    [Fact]
    public void Many_failing_calls_leave_memory_level()
    {
        // The remainder of i by 4 picks the route: 1 goes through call under pcall, 2 runs
        // directly in a coroutine, 3 goes through call in a coroutine, and 0 runs directly under
        // pcall.
        const string script = """
            local count = 0
            for i = 1, 1000 do
              local body = function() fail('number ' .. i) end
              local run = i % 2 == 0 and body or function() call(body) end
              local ok, message
              if i % 4 < 2 then ok, message = pcall(run)
              else ok, message = coroutine.resume(coroutine.create(run)) end
              if not ok and message:find('number ' .. i, 1, true) then count = count + 1 end
            end
            return count
            """;
        // The first run comes before the measurement, so what is allocated only once is already
        // part of the baseline.
        Assert.Equal(1000, state.DoString<double>(script));
        state.CollectGarbage();
        var before = state.UsedMemory;
        var rounds = Endurance.Choose(5, 100);
        for (var i = 0; i < rounds; i++)
        {
            Assert.Equal(1000, state.DoString<double>(script));
            state.Collect();
        }

        state.CollectGarbage();
        // The slack covers all rounds together. Five rounds make 5000 failing calls, so a loss of
        // more than 20 per call would exceed it.
        Assert.InRange(state.UsedMemory, 0, before + 100_000);
    }
}
