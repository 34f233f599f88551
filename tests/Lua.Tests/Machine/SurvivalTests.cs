/*
 * Drives Lua states into full memory, stack overflow and failing error handlers, and checks that
 * they report an error and go on working. The constructor limits its state to 30 MiB and registers
 * the host functions that scripts call. xUnit makes a new instance for each case, so no case meets
 * the leftovers of another. Tests that need bound classes such as Sample create a BoundState of
 * their own, and several call Collect between scripts, as a game would between frames.
 */
using System.Runtime;

namespace Kelmo.Lua.Tests;

/// <summary>Ordinary scripts that a machine without its guards does not outlive, or chokes on.</summary>
public sealed class SurvivalTests : IDisposable
{
    readonly LuaVmState state = new(memoryLimit: 30 << 20);

    public SurvivalTests()
    {
        state.BeginModule(null);
        state.RegisterFunction("fail", static _ => throw new InvalidOperationException("failed"));
        state.RegisterFunction("spread", static L =>
        {
            var count = LuaStackOps.CheckInt32(L, 1);
            LuaStackOps.Reserve(L, count);
            for (var i = 0; i < count; i++)
                LuaStackOps.PushNumber(L, i);
            return count;
        });
        state.RegisterFunction("callWith", static L =>
        {
            using var function = LuaStackOps.CheckLuaFunction(L, 1);
            // The number is the length of the array, so callWith(f, 1000) passes 1000 nils, which
            // all need a place on the Lua stack.
            function!.Call(new object?[LuaStackOps.CheckInt32(L, 2)]);
            return 0;
        });
        state.RegisterFunction("photo", static L =>
        {
            // The 4 MiB lie on the host's heap and not on Lua's, so 300 calls ask for 1200 MiB
            // there.
            LuaStackOps.PushSealed(L, GC.AllocateUninitializedArray<byte>(4 << 20));
            return 1;
        });
        state.EndModule();
    }

    public void Dispose() => state.Dispose();

    [Theory]
    [InlineData("return function() return os.time() end")]
    [InlineData("return function() return select('#', spread(2)) end")]
    [InlineData("return function() return coroutine.wrap(function() return spread(1) end)() end")]
    public void Hot_functions_may_end_in_a_call_of_the_library_or_the_host(string script)
    {
        using var update = state.DoString<LuaFunctionRef>(script)!;
        for (var i = 0; i < 5000; i++)
            Assert.NotNull(update.Call([])[0]);
    }

    /// <summary>
    /// Round n builds 100 + 97n rows, up to 19,500, and adds them to kept until memory ends. A
    /// failure empties kept and the rounds go on, so more than one failure proves that the state
    /// recovered in between.
    /// </summary>
    [Fact]
    public void Compiled_code_runs_out_of_memory() => state.DoString("""
        local kept, failures = {}, 0
        for round = 1, 200 do
          local ok, reason = pcall(function()
            local list = {}
            for i = 1, 100 + round * 97 do list[i] = { a = i, b = { i } } end
            table.sort(list, function(a, b) return a.a > b.a end)
            kept[#kept + 1] = list
          end)
          if not ok then
            assert(reason == 'not enough memory', reason)
            failures, kept = failures + 1, {}
          end
        end
        assert(failures > 1)
        """);

    [Theory]
    [InlineData("fill()", "kept = {}")]
    [InlineData("fill()", "kept = nil")]
    [InlineData("fill()", "local text = ('x'):rep(200000) kept = nil")]
    [InlineData("jit.on() xpcall(fill, fill) fill()", "kept = nil")]
    public void A_full_memory_can_be_emptied(string script, string remedy)
    {
        state.DoString("function fill() while true do kept[#kept + 1] = { 'text' } end end");
        // Fills memory in blocks of 10,000 rows until one block fails; pcall stops the error, and
        // the rows stay reachable through the global kept.
        state.DoString("kept = {} while pcall(function() for i = 1, 1e4 do kept[#kept + 1] = { i } end end) do end");
        for (var i = 0; i < 20; i++)
        {
            Assert.Throws<LuaScriptError>(() => state.DoString(script));
            state.Collect();
        }

        // A full state counts at least its limit of 30 MiB and may exceed it, though not beyond
        // twice that.
        Assert.InRange(state.UsedMemory, 30 << 20, 60 << 20);
        // The remedy itself runs in full memory, and one of them needs 200,000 bytes before it
        // drops kept.
        state.DoString(remedy);
        state.CollectGarbage();
        Assert.InRange(state.UsedMemory, 0, 10 << 20);
    }

    /// <summary>All of it happens in one instruction, or while an error is handled.</summary>
    [Theory]
    [InlineData("return #assert(loadstring(data))()")]
    [InlineData("return #data:gsub('(%d)', '%1%1')")]
    [InlineData("return select(2, xpcall(fill, fill))")]
    public void Much_at_once_in_a_nearly_full_memory_ends_soon(string script) => Patience.Await(Task.Run(() =>
    {
        using var full = new LuaVmState(memoryLimit: 30 << 20);
        // The global data is the source text of 20,000 small tables. Then kept fills the state up
        // to 29.5 of its 30 MiB, which leaves about 512 KiB for the script;
        // collectgarbage('count') measures in KiB.
        full.DoString("""
            local list = {}
            for i = 1, 20000 do list[i] = "{ 'name" .. i .. "' }" end
            data, list = 'return {' .. table.concat(list, ',') .. '}', nil
            kept = {}
            function fill() while true do kept[#kept + 1] = { 1 } end end
            while collectgarbage('count') < 29.5 * 1024 do kept[#kept + 1] = { 1 } end
            """);
        // Loaded beforehand, so that emptying the memory needs no new code while it is full.
        using var empty = full.DoString<LuaFunctionRef>("return function() kept = nil end")!;
        string? result = null;
        var error = Record.Exception(() => result = full.DoString<string>(script)) as LuaScriptError;
        // The first two scripts raise the error, while in the third xpcall catches it and returns
        // its text, so it may arrive either way.
        Assert.Equal("not enough memory", error?.Text ?? result);
        full.Collect();
        empty.Call();
        Assert.Equal(20000, full.DoString<int>("return #assert(loadstring(data))()"));
        return true;
    }));

    /// <summary>
    /// The variable text is declared outside double and so keeps its last value after the error.
    /// Its lengths are powers of two, thus a bound below 8 MiB allows 4 MiB at most.
    /// </summary>
    [Fact]
    public void A_text_that_doubles_in_a_full_memory_does_not_grow_far_beyond_it() => state.DoString("""
        local kept, text = {}, nil
        local function double()
          text = 'x'
          while true do text = text .. text end
        end
        while collectgarbage('count') < 29 * 1024 do kept[#kept + 1] = { 1 } end
        for _ = 1, 2 do
          assert(not pcall(double))
          assert(#text < 8 * 2^20, #text)
        end
        """);

    [Fact]
    public void Frames_go_on_while_a_leak_fills_the_memory_and_all_is_well_once_it_is_emptied()
    {
        var compiles = state.DoString<bool>("return jit.status()");
        using var update = state.DoString<LuaFunctionRef>("""
            kept = {}
            local function leak()
              local list = kept or {}
              for i = 1, 100 do list[#list + 1] = { i } end
            end
            return function()
              local failures = 0
              for _ = 1, 400 do
                if not pcall(leak) then failures = failures + 1 end
              end
              return failures
            end
            """)!;
        double FailuresAfter(int frames)
        {
            // All frames but the last run uncounted, so the result tells only of the final one.
            for (var i = 1; i < frames; i++)
            {
                update.Call();
                state.Collect();
            }

            var failures = (double)update.Call([])[0]!;
            state.Collect();
            return failures;
        }

        // The 300 frames ask for up to 300 × 400 × 100 = 12 million rows, and by the last one each
        // of its 400 attempts must fail.
        Assert.Equal(400, FailuresAfter(300));
        Assert.InRange(state.UsedMemory, 30 << 20, 60 << 20);
        state.DoString("kept = nil");
        // With kept at nil, leak fills a list of its own and drops it on return, so no attempt may
        // fail any more.
        Assert.Equal(0, FailuresAfter(100));
        Assert.Equal(compiles, state.DoString<bool>("return jit.status()"));
    }

    [Theory]
    [InlineData("while true do kept[#kept + 1] = Host.Array.New(vector, 100000) end")]
    [InlineData("while true do kept[#kept + 1] = Host.Array.New(vector, 10) end")]
    [InlineData("local list = Host.List.New(vector) while true do list:Add(Vector3.New(1, 2, 3)) end")]
    [InlineData("local list = Host.List.New(Host.Type.Of('String')) while true do list:Add(('x'):rep(1000)) end")]
    [InlineData("local list = Host.List.New(Host.Array.BoundType()) while true do list:Add(Host.Array.New(vector, 100)) end")]
    public void Arrays_and_lists_count_as_memory_of_scripts(string script)
    {
        state.DoString("kept, vector = {}, Host.Type.Of('Vector3')");
        for (var i = 0; i < 2; i++)
        {
            var before = GC.GetTotalMemory(forceFullCollection: true);
            var error = Assert.Throws<LuaScriptError>(() => state.DoString(script));
            Assert.Equal("not enough memory", error.Text);
            Assert.True(GC.GetTotalMemory(forceFullCollection: false) - before < 100 << 20);
            state.DoString("kept = {}");
        }

        // Dropped arrays are given back only once the host's collector has found them, so the
        // allocation may need several tries.
        Assert.True(Patience.Until(() => state.DoString<bool>("return (pcall(Host.Array.New, vector, 100000))")));
    }

    [Theory]
    [InlineData("for _ = 1, 300 do photo() end")]
    [InlineData("kept = {} for i = 1, 300 do kept[i % 10] = photo() end")]
    [InlineData("coroutine.wrap(function() for _ = 1, 300 do photo() end end)()")]
    public void Arrays_that_scripts_drop_are_found_before_they_fill_the_memory(string script)
    {
        state.DoString(script);
        // More than 150 arrays would be over 600 MiB, so at least half of the 300 must have been
        // found by now.
        Assert.InRange(state.Translator.ObjectCount, 0, 150);
    }

    [Fact]
    public void What_other_threads_load_costs_scripts_nothing()
    {
        // The inner table of weak has no other reference, so it disappears as soon as a collection
        // of Lua completes.
        state.DoString("kept = {} for i = 1, 200000 do kept[i] = { i } end collectgarbage() weak = setmetatable({ {} }, { __mode = 'v' })");
        var loading = new Thread(static () => GC.KeepAlive(GC.AllocateUninitializedArray<byte>(128 << 20)));
        loading.Start();
        loading.Join();
        // If the 128 MiB of the other thread were charged to the script, the call of photo could
        // start a full collection, and that would clear weak[1].
        Assert.True(state.DoString<bool>("photo() return weak[1] ~= nil"));
    }

    /// <summary>
    /// Once the list is full, 1000 more strings of 100,000 characters are refused. Clear returns
    /// only what the list holds, so anything still counted for the refused ones would keep the
    /// state full.
    /// </summary>
    [Fact]
    public void What_was_refused_in_a_full_memory_does_not_count()
    {
        state.DoString("""
            list = Host.List.New(Host.Type.Of('String'))
            function add() list:Add(('x'):rep(100000)) end
            while pcall(add) do end
            for _ = 1, 1000 do pcall(add) end
            list:Clear()
            """);
        Assert.True(Patience.Until(() => state.DoString<bool>("return (pcall(add))")));
    }

    /// <summary>
    /// Each level calls the host, which calls back with 1000 nils, so the stack may end inside that
    /// call. Adding 1 prevents a tail call, which would reuse the frame and never overflow.
    /// </summary>
    [Fact]
    public void The_stack_runs_out_inside_a_host_call() => state.DoString("""
        local function dive()
          callWith(function() end, 1000)
          return 1 + dive()
        end
        for _ = 1, 3 do
          local ok, reason = pcall(dive)
          assert(not ok and reason:find('stack overflow'), reason)
        end
        """);

    [Theory]
    [InlineData("for _ = 1, 10000 do Sample.New() end")]
    [InlineData("for _ = 1, 3 do assert(core.tcp()) end")]
    [InlineData("for _ = 1, 3 do assert(io.open(own)) end")]
    public void Objects_are_garbage_while_the_handler_of_an_overflow_runs(string garbage)
    {
        using var bound = BoundState.Create();
        bound.OpenSocketLibrary();
        bound.Folders = new LuaFolders(static () => AppContext.BaseDirectory, static () => "");
        bound.SetGlobal("own", typeof(SurvivalTests).Assembly.Location);
        // The handler of the overflow goes 0 to 9 calls deeper and allocates 10,000 tables there,
        // so the collector meets the garbage while little stack is left.
        bound.DoString($$"""
            local core, kept = require 'socket.core', {}
            local function dive() return 1 + dive() end
            local function fill(depth)
              if depth > 0 then return 1 + fill(depth - 1) end
              for i = 1, 10000 do kept[1] = { i } end
              return 0
            end
            for depth = 0, 19 do
              {{garbage}}
              assert(not xpcall(dive, function() fill(depth % 10) end))
            end
            """);
        bound.CollectGarbage();
        Assert.InRange(bound.Translator.ObjectCount, 0, 10);
    }

    /// <summary>
    /// The inner pcall catches its error, then fail raises one in the handler itself. If the
    /// handler ran again for that, the count would be 2.
    /// </summary>
    [Fact]
    public void A_failing_error_handler_runs_once() => Assert.Equal(1, state.DoString<double>("""
        local runs = 0
        xpcall(error, function()
          runs = runs + 1
          pcall(error)
          fail()
        end)
        return runs
        """));

    /// <summary>
    /// The function look serves as call hook and as error handler. It may meet a C function only
    /// without its func field, while Lua functions still show theirs, as the last line checks; met
    /// &gt; 0 proves that it saw anything at all.
    /// </summary>
    [Fact]
    public void Hooks_and_handlers_never_meet_the_librarys_own_functions() => state.DoString("""
        assert(not debug.getlocal and not debug.setlocal and not jit.attach)
        local met = 0
        local function look()
          for level = 1, 20 do
            local info = debug.getinfo(level, 'fS')
            if not info then break end
            met = met + 1
            assert(not info.func or info.what ~= 'C')
          end
        end
        debug.sethook(look, 'c')
        xpcall(io.open, look, 'x')
        pcall(io.lines, 'x')
        debug.sethook()
        assert(met > 0 and debug.getinfo(look, 'f').func == look)
        """);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Handlers_that_are_replaced_every_frame_leave_memory_level(bool isOld)
    {
        using var bound = BoundState.Create();
        // Each frame gives 200 buttons a text of 10,000 characters, about 2 MB, so 500 frames make
        // 1 GB; the bound of 400 MiB breaks if replaced handlers stay.
        using var update = bound.DoString<LuaFunctionRef>("""
            local buttons = {}
            for i = 1, 200 do buttons[i] = Sample.New() end
            return function()
              for _, button in ipairs(buttons) do
                local text = ('x'):rep(10000) .. math.random()
                button.Handler = function() return text end
              end
            end
            """)!;
        long most = 0;
        // The mode applies to the whole process, so it is restored even when a frame throws.
        var mode = GCSettings.LatencyMode;
        try
        {
            // In a game the search runs beside the frames, which are slower than these.
            GCSettings.LatencyMode = GCLatencyMode.Batch;
            for (var frame = 0; frame < 500; frame++)
            {
                update.Call();
                // A handler that survives generation 0 and then 1 ends in generation 2, where only
                // a full collection finds it once it is replaced.
                for (var age = 0; isOld && age < 2; age++)
                    GC.Collect(age);
                bound.Collect();
                GC.WaitForPendingFinalizers();
                most = Math.Max(most, bound.UsedMemory);
            }
        }
        finally
        {
            GCSettings.LatencyMode = mode;
        }

        // Lua may take its time until it holds twice of what is in use.
        Assert.InRange(most, 0, 400 << 20);
    }

    [Fact]
    public void A_list_that_is_filled_again_and_again_counts_once()
    {
        using var bound = BoundState.Create();
        using var refill = bound.DoString<LuaFunctionRef>("""
            local list = Host.List.New(Host.Type.Of('String'))
            return function()
              for _ = 1, 100 do
                list:Clear()
                for i = 1, 1000 do list:Add(nil) end
              end
            end
            """)!;
        // The first call grows the list to its 1000 places, so the base already contains them.
        refill.Call();
        bound.CollectGarbage();
        var before = bound.UsedMemory;
        // These calls add 20 × 100 × 1000 = 2 million entries; even one byte counted for each
        // would exceed the 1 MiB allowed.
        for (var i = 0; i < 20; i++)
            refill.Call();
        bound.CollectGarbage();
        Assert.InRange(bound.UsedMemory, 0, before + (1 << 20));
    }
}
