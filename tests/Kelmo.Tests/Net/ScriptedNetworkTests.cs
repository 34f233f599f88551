/*
 * Runs Lua scripts against a real GameServer to test the script side of the codec, the client, the
 * keep-alive sender and the AoiManager tracker. Scripts connect, pack and send; the server's
 * replies arrive through Game.OnMessage while WaitFor updates the client. Many checks are Lua
 * asserts inside the scripts, and the rest compare the lines in scripts.Log. The tracker and stack
 * tests need no connection.
 */
using Kelmo.Engine.Tests;
using Kelmo.Server;

namespace Kelmo.Tests.Net;

/// <summary>Scripts talk to the game server as a game does.</summary>
[Collection(nameof(NetworkState))]
public sealed class ScriptedNetworkTests : IDisposable
{
    readonly GameServer server = new(port: 0);
    readonly NetworkScripts scripts = new();

    public ScriptedNetworkTests() => server.Start();

    public void Dispose()
    {
        scripts.Dispose();
        server.Dispose();
    }

    [Theory]
    [InlineData("ConnectAsync('127.0.0.1'", false)]
    [InlineData("ConnectAsyncDotted('127.0.0.1'", true)]
    [InlineData("ConnectAsyncDns('localhost'", true)]
    public void Every_kind_of_field_comes_back_from_the_server(string connect, bool isEncrypted)
    {
        scripts.Run($"id = client:{connect}, {server.Port}, 5000)");
        scripts.WaitFor(1);
        Assert.Equal([$"connect True {scripts.Get<double>("id")}"], scripts.Log);
        if (isEncrypted)
        {
            // Message 4 with the value 1 must leave in plain form, so the codec's own encryption
            // is switched on only after Send.
            scripts.Run("""
                MessageCodec.BeginMessage(4)
                MessageCodec.PackFromLua('C', 1)
                MessageCodec.Send(id)
                MessageCodec.EnableEncryption()
                """);
        }

        scripts.Run("""
            function Game.OnMessage(message, from)
              local values = { MessageCodec.UnpackToLua('CcHhIiLlfds8s3s0i') }
              Test.Note(message, from == id, #values, unpack(values))
              local codec = MessageCodec
              Test.Note(codec.mLastUInt8, codec.mLastInt8, codec.mLastUInt16, codec.mLastInt16)
            end
            """);
        // The constructor of NetworkScripts has bound the earlier Game.OnMessage, so the new
        // function is bound here.
        NetCallbacks.BindLuaReceiver();
        // The write position counts 4 bytes for the message number, 42 for the ten numbers from C
        // to d (1+1+2+2+4+4+8+8+4+8), then 8, 3 and 0 for the strings and 4 for the last i.
        // PackFromLua returns the format characters it has used, 17, not the 14 values.
        scripts.Run("""
            assert(MessageCodec.BeginMessage(3) == 0)
            local format = 'CcHhIiLlfds8s3s0i'
            local values = { 255, -1, 65535, -2, -1, '-3', 2^53, -2^53, 0.5, 0.1, 'añb', 'abc', '', 77 }
            assert(MessageCodec.PackFromLua(format, unpack(values)) == #format)
            assert(MessageCodec.mWritePos == 4 + 42 + 8 + 3 + 4)
            assert(MessageCodec.Send(id) == 0)
            """);
        scripts.WaitFor(3);

        Assert.Equal(
            "3 True 14 255 -1 65535 -2 4294967295 -3 9007199254740992 -9007199254740992 0.5 0.1 añb abc  77",
            scripts.Log[1]);
        Assert.Equal("255 -1 65535 -2", scripts.Log[2]);
    }

    [Fact]
    public void Fields_can_be_handled_one_by_one()
    {
        // A text longer than its field returns 0 and writes nothing, while a shorter one is filled
        // up with zeros. The missing file also returns 0 but leaves a four-byte zero length, which
        // the ReadInt32 below finds.
        scripts.Run($"""
            id = client:ConnectAsync('127.0.0.1', {server.Port}, 5000)
            MessageCodec.BeginMessage(3)
            assert(MessageCodec.PackLuaUInt8(7) == 1 and MessageCodec.PackLuaInt64(-8) == 1)
            assert(MessageCodec.PackLuaDouble(1.5) == 1)
            assert(MessageCodec.PackLuaString('long', 3) == 0 and MessageCodec.PackLuaString('a\0b', 5) == 1)
            assert(MessageCodec.PackLuaFile('none') == 0)
            assert(MessageCodec.PackValues('is4', 9, 'text') == 3)
            """);
        scripts.WaitFor(1);
        scripts.Run("MessageCodec.Send(id)");
        scripts.WaitFor(2);
        // Reading with a surplus argument returns no value. ReadInt64(0) still moves past its
        // field, as the following ReadDouble shows, whereas ReadInt32(1, 2, 3) leaves the read
        // position alone.
        scripts.Run("""
            assert(MessageCodec.ReadUInt8() == 7)
            assert(select('#', MessageCodec.ReadInt64(0)) == 0)
            assert(MessageCodec.ReadDouble() == 1.5)
            assert(MessageCodec.ReadString(5) == 'a\0b\0\0')
            local before = MessageCodec.mReadPos
            assert(select('#', MessageCodec.ReadInt32(1, 2, 3)) == 0 and MessageCodec.mReadPos == before)
            assert(MessageCodec.ReadInt32() == 0)
            local values, count = MessageCodec.UnpackValues('is4')
            assert(count == 2 and values:Get(0) == 9 and values:Get(1) == 'text')
            MessageCodec.mReadPos = 4
            assert(MessageCodec.ReadUInt8() == 7)
            assert(MessageCodec.mRecvBuffer:Get(4) == 7)
            """);

        // Each of these must raise a Lua error that pcall can catch: an oversized length, a string
        // without one, nil for a text and a path that leaves its folder.
        foreach (var mistake in new[]
        {
            "MessageCodec.UnpackToLua('s2000000')", "MessageCodec.UnpackValues('s')",
            "MessageCodec.PackFromLua('s4', nil)", "MessageCodec.PackFromLua('F', '../x')",
        })
        {
            Assert.False(scripts.Get<bool>($"(pcall(function() {mistake} end))"), mistake);
        }
    }

    [Fact]
    public void Many_results_fit_on_the_stack()
    {
        // Resetting the read position is enough here: the 5000 bytes come from the receive buffer,
        // whatever it holds.
        scripts.Run("""
            MessageCodec.mReadPos = 4
            assert(select('#', MessageCodec.UnpackToLua(('C'):rep(5000))) == 5000)
            """);
    }

    [Fact]
    public void Settings_and_ends_reach_scripts()
    {
        scripts.Run($"""
            assert(client.CurrentConnectionId == -1 and client.MainConnectionId == 0)
            client.MainConnectionId = -1
            assert(client.MainConnectionId == 4294967295)
            assert(NetClient.Instance() == client and client:GetPeerName(1) == nil)
            assert(client:Connect(16777343, 65536, 100) == -1)
            id = client:Connect(16777343, {server.Port}, 5000)
            assert(client:GetPeerName(id) == '127.0.0.1:{server.Port}')
            assert(client:SendRaw(id, '\100\0\0\0', 4))
            assert(not client:SendRaw(id, 'abc', 4) and not client:SendRaw(id, nil, 0))

            local keepAlive = KeepAliveSender.Instance()
            keepAlive:Start(2, id, 30)
            assert(keepAlive:IsRunning() and KeepAliveSender.DurationSeconds == 30)
            keepAlive:Stop()
            KeepAliveSender.DurationSeconds = 1800
            client:SendRaw(id, 'abc', 3)
            """);
        scripts.WaitFor(1);
        Assert.Equal([$"disconnect {scripts.Get<double>("id")}"], scripts.Log);
    }

    [Fact]
    public void Scripts_hear_who_is_near()
    {
        EngineEar.Expect("a fault");
        // The returned key is 2 * 10,000,000 + 5, from type and id. At distance 10 the object
        // enters, and at 90 it leaves. The function raises an error after its note, yet the
        // delegate is still called; it gets the type as an object with a Value, the function as a
        // plain number.
        scripts.Run("""
            local tracker = AoiManager.New()
            tracker:SetEnabled(true)
            tracker:SetEnterLuaCallback(2, function(type, id) Test.Note('function', type, id) error('a fault') end)
            local function enter(self, type, id) Test.Note(self.name, type.Value, id) end
            tracker:SetEnterDelegate(2, AoiManager.aoiDelegate(enter, { name = 'delegate' }))
            tracker:SetLeaveDelegate(2, function(type, id) Test.Note('left', type.Value, id) end)
            assert(tracker:AddObject(false, 2, 5, Vector2.New(10, 0)) == 20000005)
            local hero = tracker:AddObject(true, 1, 1, Vector2.New(0, 0))
            tracker:Update()
            tracker:SetEnterLuaCallback(2, nil)
            tracker:UpdatePosition(hero, Vector2.New(100, 0))
            tracker:Update()
            """);
        Assert.Equal(["function 2 5", "delegate 2 5", "left 2 5"], scripts.Log);
    }
}
