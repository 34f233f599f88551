namespace Kelmo.Lua.Tests;

public sealed class SocketTests
{
    [Fact]
    public void Sockets_echo_over_loopback()
    {
        using var state = new LuaVmState();
        state.OpenSocketLibrary();
        Assert.Equal("hello", state.DoString<string>("""
            local core = require 'socket.core'
            local server = assert(core.tcp())
            assert(server:bind('127.0.0.1', 0))
            assert(server:listen(1))
            local client = core.tcp()
            assert(client:connect(server:getsockname()))
            local peer = assert(server:accept())
            assert(client:send('hello\n'))
            assert(peer:send(assert(peer:receive()) .. '\n'))
            local answer = client:receive()
            for _, socket in ipairs { client, peer, server } do socket:close() end
            assert(getmetatable(client) == false)
            return answer
            """));
    }
}
