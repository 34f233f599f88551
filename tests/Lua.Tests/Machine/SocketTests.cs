/*
 * Checks the socket library from Lua: a line must travel from a client to a server and back, and
 * values that are not sockets must be refused. Each test creates its own state and opens the
 * library there before the script requires socket.core.
 */
namespace Kelmo.Lua.Tests;

public sealed class SocketTests
{
    [Fact]
    public void Sockets_echo_over_loopback_among_as_many_as_scripts_may_have()
    {
        using var state = new LuaVmState();
        state.OpenSocketLibrary();
        // The script takes UDP sockets until one is refused, then closes ten, which leaves room
        // for the server, the client and the accepted peer. On refusal nil is stored, so the list
        // does not grow.
        Assert.Equal("hello", state.DoString<string>("""
            local core = require 'socket.core'
            local others, refusal = {}
            repeat others[#others + 1], refusal = core.udp4() until refusal
            for _ = 1, 10 do table.remove(others):close() end
            local server = assert(core.tcp())
            assert(server:bind('127.0.0.1', 0))
            assert(server:listen(1))
            local client = core.tcp()
            assert(client:connect(server:getsockname()))
            local peer = assert(server:accept())
            assert(client:send('hello\n'))
            -- Each by itself: who waits for both hears of the first one only.
            assert(core.select({ peer }, nil, 10)[peer] == 1)
            assert(select(2, core.select(nil, { client }, 10))[client] == 1)
            assert(peer:send(assert(peer:receive()) .. '\n'))
            local answer = client:receive()
            for _, socket in ipairs { client, peer, server } do socket:close() end
            assert(getmetatable(client) == false)
            return answer
            """));
    }

    [Theory]
    [InlineData("core.tcp():setfd(1)", "attempt to call method 'setfd'")]
    [InlineData("core.select({ { getfd = function() return 1e30 end } })", "element 1 is no socket")]
    public void Files_of_the_host_are_no_sockets(string attempt, string message)
    {
        using var state = new LuaVmState();
        state.OpenSocketLibrary();
        // The refusals must also hold after the library was opened a second time.
        state.OpenSocketLibrary();
        var error = Assert.Throws<LuaScriptError>(() => state.DoString($"local core = require 'socket.core' {attempt}"));
        Assert.Contains(message, error.Text);
    }
}
