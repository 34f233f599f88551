/*
 * Runs Lua loops with the compiler switched on and checks that they do all of their steps. The
 * constructor switches it on in a state that belongs to one test, and Dispose closes that state.
 */
namespace Kelmo.Lua.Tests;

/// <summary>Loops that some releases of the machine compile into code that ends early, also where a script asks for it.</summary>
public sealed class LoopTests : IDisposable
{
    readonly LuaVmState state = new();

    public LoopTests() => state.DoString("jit.on()");

    public void Dispose() => state.Dispose();

    [Fact]
    public void A_loop_over_tables_counts_them_all_after_many_frames()
    {
        using var update = state.DoString<LuaFunctionRef>("""
            local actors, listeners = {}, { function() end, function() end }
            for i = 1, 10 do actors[i] = { i, i } end
            local function raise(...)
              for _, listener in ipairs(listeners) do listener(...) end
            end
            return function()
              raise('update', 0.1)
              local count = 0
              for _, list in pairs(actors) do
                for _ in pairs(list) do end
                count = count + 1
              end
              return count
            end
            """)!;
        // Numbers come back from Lua as double, so the ten entries of actors must arrive as
        // exactly 10.0 in all 60,000 frames; a loop that ended early would give less.
        for (var frame = 1; frame <= 60_000; frame++)
            Assert.True(update.Call([])[0] is 10.0, $"frame {frame}");
    }

    [Fact]
    public void A_loop_that_numbers_what_it_appends_appends_all() => state.DoString("""
        local rows, name = {}, 'row '
        local function fill()
          for _ = 1, 200 do rows[#rows + 1] = name .. #rows end
        end
        fill()
        assert(#rows == 200, #rows)
        """);
}
