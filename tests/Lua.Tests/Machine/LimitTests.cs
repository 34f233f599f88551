/*
 * Drives scripts into endless recursion, memory exhaustion, endless loops and forbidden library
 * calls, and expects a LuaScriptError each time instead of a dead process. Most tests then run a
 * small sum or another call in the same state to show that it is still usable. The shared state
 * has a small memory limit; tests that must reach the stack limit first create their own. A crash
 * would end the whole test run, not just one test.
 */
namespace Kelmo.Lua.Tests;

/// <summary>Whatever a script does, the process and the state go on.</summary>
public sealed class LimitTests : IDisposable
{
    /// <summary>
    /// The limit is 67,108,864 bytes, which greedy scripts reach quickly.
    /// </summary>
    readonly LuaVmState state = new(memoryLimit: 64 << 20);

    public LimitTests()
    {
        state.BeginModule(null);
        // Each nested call puts host frames as well as Lua frames on the machine's stack.
        state.RegisterFunction("call", L =>
        {
            using var function = LuaStackOps.CheckLuaFunction(L, 1);
            function!.Call();
            return 0;
        });
        state.RegisterFunction("callFromDeep", L =>
        {
            using var function = LuaStackOps.CheckLuaFunction(L, 1);
            // Takes 200,000 bytes of machine stack per level, so about five levels use up a
            // megabyte. The limit must therefore depend on the space left, not only on the number
            // of calls.
            Span<byte> room = stackalloc byte[200_000];
            // Writing to the block makes sure that its stack pages are really touched.
            room.Clear();
            function!.Call();
            return 0;
        });
        state.EndModule();
    }

    public void Dispose() => state.Dispose();

    /// <summary>
    /// The text is what the error must contain. Recursion through coroutine.wrap ends for lack of
    /// memory here, as each coroutine needs its own stack from the small limit.
    /// </summary>
    [Theory]
    [InlineData("local function f() return 1 + f() end f()", "stack overflow")]
    [InlineData("local function f(s) return (s:gsub('.', f)) end f('x')", "stack overflow")]
    [InlineData("local function f() return 1 + coroutine.wrap(f)() end f()", "not enough memory")]
    [InlineData("local function f() call(f) end f()", "stack overflow")]
    [InlineData("local function f() callFromDeep(f) end f()", "stack overflow")]
    [InlineData("local t = setmetatable({}, {__index = function(t, k) return t[k + 1] end}) return t[1]", "stack overflow")]
    [InlineData("local t = {} for i = 1, 1e9 do t[i] = ('x'):rep(1e5) .. i end", "not enough memory")]
    [InlineData("local s = 'x' while true do s = s .. s end", "not enough memory")]
    [InlineData("os.exit()", "cannot end the process")]
    [InlineData("assert(loadstring(string.dump(function() end)))", "wrong mode")]
    [InlineData("assert(load(string.dump(function() end), 'x', 'b'))", "wrong mode")]
    [InlineData("require 'ffi'", "module 'ffi' not found")]
    [InlineData("require 'jit.profile'", "module 'jit.profile' not found")]
    [InlineData("local x = 1LL; require 'ffi'", "module 'ffi' not found")]
    [InlineData("getmetatable(io.stdout).__gc = 1", "attempt to index")]
    [InlineData("debug.getupvalue(load, 1)", "attempt to call field 'getupvalue'")]
    [InlineData("debug.setmetatable(io.stdout, {})", "host objects keep their metatable")]
    [InlineData("debug.getmetatable(1LL).__call = print", "host objects keep their metatable")]
    [InlineData("debug.setmetatable(1LL, {})", "host objects keep their metatable")]
    [InlineData("debug.getmetatable(Host.Array).getters.Length = print", "host objects keep their metatable")]
    [InlineData("io.stdout.__index.__gc = error", "attempt to index field '__index'")]
    [InlineData("debug.getfenv(io.write).__gc = error", "only script functions show their environment")]
    [InlineData("debug.setfenv(io.stdout, {})", "only script functions show their environment")]
    [InlineData("local function piece() return assert(load(piece)) end piece()", "stack overflow")]
    public void A_script_only_hurts_itself(string script, string message)
    {
        var error = Assert.Throws<LuaScriptError>(() => state.DoString(script));
        Assert.Contains(message, error.Text);
        // Frees what the failed script left behind before the state is used again.
        state.CollectGarbage();
        // The numbers from 1 to 99 add up to 4950.
        Assert.Equal(4950, state.DoString<double>("local s = 0 for i = 1, 99 do s = s + i end return s"));
    }

    [Fact]
    public void Nested_coroutines_end_before_the_machine_stack()
    {
        // Uses the default memory limit, because with the small one memory could run out before
        // the stack does.
        using var large = new LuaVmState();
        // Level 0 in error adds no position, so the innermost message comes up through all the
        // coroutines unchanged.
        var error = Assert.Throws<LuaScriptError>(() => large.DoString(
            "local function f() error(select(2, coroutine.resume(coroutine.create(f))), 0) end f()"));
        Assert.Contains("stack overflow", error.Text);
    }

    /// <summary>Functions that call scripts on the machine's stack, entered where those that count it give up.</summary>
    [Fact]
    public void Library_functions_within_each_other_end_before_the_machine_stack()
    {
        using var large = new LuaVmState();
        // dive nests gsub calls until the stack overflows, and at that depth starts spread, which
        // recurses through one of the three ways. The error "over" then keeps the outer levels
        // from starting spread again, as its text does not match. The thread has a fixed stack of
        // 8 MiB, so the result does not depend on the test runner's thread.
        var thread = new Thread(
            () => large.DoString("""
                local ways = {
                  function(f) return string.format('%s', setmetatable({}, { __tostring = f })) end,
                  function(f) table.sort({ 1, 2 }, f) end,
                  function(f) module('m' .. math.random(), f) end,
                }
                for _, way in ipairs(ways) do
                  local function spread() way(spread) return '' end
                  local function dive()
                    local ok, reason = pcall(string.gsub, 'x', '.', dive)
                    if not ok and reason:find('stack overflow') then pcall(spread) end
                    error('over', 0)
                  end
                  pcall(dive)
                end
                """),
            8 << 20);
        thread.Start();
        // Nothing is asserted: running over the machine's stack, or an exception that leaves the
        // thread, would end the process.
        thread.Join();
    }

    [Fact]
    public void Scripts_that_replace_library_functions_never_meet_host_pointers()
    {
        using var bound = BoundState.Create();
        // The replacements return source code for a function that stores its second argument in
        // the global stolen. Library code that builds functions from text with these globals would
        // run it.
        bound.DoString("""
            local source = 'return function(first, numbers) stolen = numbers return {} end'
            string.format, string.sub = function() return source end, function() return 'x' end
            table.concat = string.format
            """);
        // Start comes after the replacement, so whatever it sets up also meets the altered
        // functions.
        bound.Start();
        // Place is read repeatedly and must stay correct, while stolen must remain unset.
        bound.DoString("""
            local sample = Sample.New()
            sample.Place = Vector3.New(1, 2, 3)
            for _ = 1, 200 do assert(sample.Place.z == 3) end
            assert(not stolen)
            """);
    }

    [Fact]
    public void Compiled_code_survives_calls_into_the_host()
    {
        // Each of the 31 closures calls os.clock, and go picks between 1 and 12 of them at random.
        // Two picks give "0:x 1:x", so the result is never empty.
        state.DoString("""
            local ops = {}
            for i = 1, 31 do ops[i] = function() os.clock() return 'x' end end
            function go()
              local log = {}
              for _ = 1, math.random(12) do log[#log + 1] = #log .. ':' .. ops[math.random(#ops)]() end
              return table.concat(log, ' ')
            end
            """);
        // Many rounds are needed, since the random choices vary the paths that get compiled.
        for (var i = 0; i < 5000; i++)
            Assert.NotEmpty(state.DoString<string>("return go()")!);
    }

    [Fact]
    public void Bytecode_from_outside_is_refused()
    {
        // Writes the first three bytes as decimal numbers. The outer brackets drop the count that
        // gsub returns second.
        var code = state.DoString<string>("return (string.dump(function() end):sub(1, 3):gsub('.', function(c) return c:byte() .. ' ' end))");
        Assert.StartsWith("27 ", code);
        // The buffer starts with the byte 27, as dumped code does, and must be refused by DoBuffer
        // too.
        Assert.Throws<LuaScriptError>(() => state.DoBuffer([27, (byte)'L', (byte)'J', 2], "pack.lua"));
    }

    /// <summary>
    /// The second and third script catch errors inside the loop, and the last tries to remove the
    /// hook; the stop must get through regardless.
    /// </summary>
    [Theory]
    [InlineData("while true do end")]
    [InlineData("while true do pcall(function() while true do end end) end")]
    [InlineData("while true do coroutine.resume(coroutine.create(function() while true do end end)) end")]
    [InlineData("pcall(debug.sethook) while true do end")]
    public void Brief_scripts_end(string script)
    {
        var error = Assert.Throws<LuaScriptError>(() => state.RunBriefly(() => state.DoString(script)));
        Assert.Contains("the script does not end", error.Text);
        // The interruption must not linger: an ordinary script with a loop still runs and gives 6.
        Assert.Equal(6, state.DoString<double>("local s = 0 for i = 1, 3 do s = s + i end return s"));
    }

    [Fact]
    public void Chunks_leave_nothing_on_the_stack()
    {
        // The calls cover chunks that do not compile, one that fails while running because x is
        // nil, and one that succeeds. Each could leave a value or message on the stack in its own
        // way.
        Assert.Throws<LuaScriptError>(() => state.DoString("no code"));
        Assert.Throws<LuaScriptError>(() => state.DoString<int>("no code"));
        Assert.Throws<LuaScriptError>(() => state.DoData("no code"u8, "data"));
        Assert.Throws<LuaScriptError>(() => state.DoData("x()"u8, "data"));
        // The chunk receives no argument, so given stays nil.
        Assert.Null(state.DoData("given = ..."u8, "data")["given"]);
        // The count is taken inside RunBriefly and again after it, as Running is read anew each
        // time.
        state.RunBriefly(() => Assert.Equal(0, LuaStackOps.Count(state.Running)));
        Assert.Equal(0, LuaStackOps.Count(state.Running));
    }

    [Fact]
    public void A_closed_state_refuses_calls()
    {
        var function = state.DoString<LuaFunctionRef>("return function() end")!;
        // Works before the state is closed, so the later failure can only come from Dispose.
        function.Call();
        // xUnit disposes the test class afterwards, so Dispose runs twice on this state and must
        // bear it.
        state.Dispose();
        Assert.False(function.IsAlive);
        Assert.Throws<LuaScriptError>(function.Call);
    }
}
