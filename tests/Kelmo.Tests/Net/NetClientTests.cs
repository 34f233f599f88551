/*
 * Exercises the network client over real loopback connections to a ConnectionManager in the same
 * process. The NetworkScripts host creates and starts the client, and the tests then share that
 * instance through NetClient.Current. Both ends hand out their events from Update, so tests wait
 * through Pump, which updates both until a condition holds. Server callbacks fill accepted and
 * received, while what reaches the scripts stands in scripts.Log.
 */
using System.Buffers.Binary;
using System.Net;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests.Net;

[Collection(nameof(NetworkState))]
public sealed class NetClientTests : IDisposable
{
    readonly ConnectionManager server = new();
    readonly List<string> received = [];
    readonly NetworkScripts scripts = new();
    readonly NetClient client;
    readonly ushort port;
    uint accepted;

    public NetClientTests()
    {
        server.Accepted = id => accepted = id;
        server.Received = (id, message) => received.Add(Convert.ToHexString(message));
        server.Start();
        port = (ushort)server.GetListenerPort(server.Listen(IPAddress.Loopback, 0, 4));

        // Read only here, after the initializer of scripts has replaced the process-wide client;
        // an earlier read would give the former one.
        client = NetClient.Current;
    }

    public void Dispose()
    {
        scripts.Dispose();
        server.Stop();
    }

    [Fact]
    public void Messages_travel_plain_and_encrypted()
    {
        var connection = Connect();
        // The number 258 is 0x0102 and leaves as the little-endian bytes 02 01 00 00. The second
        // Send has no BeginMessage before it and carries four zero bytes. Encrypted, the same
        // four-byte message becomes eight bytes.
        MessageCodec.Current.BeginMessage(258);
        MessageCodec.Current.Send(connection);
        MessageCodec.Current.Send(connection);
        MessageCodec.Current.EnableEncryption();
        MessageCodec.Current.BeginMessage(258);
        MessageCodec.Current.Send(connection);
        Assert.True(client.SendRaw(connection, [7, 8, 9], 2));
        Assert.False(client.SendRaw(connection, [7, 8, 9], 4));
        Assert.False(client.SendRaw(connection, null, 1));
        Pump(() => received.Count == 4);
        Assert.Equal(["02010000", "00000000", "648940097D21A1E5", "0708"], received);

        // With encryption on, these five bytes are dropped before they reach the script. The eight
        // that follow are the client's own encrypted message sent back: they yield 258 and leave
        // the read position at 4, behind the number.
        server.Send(accepted, [1, 2, 3, 4, 5]);
        server.Send(accepted, Convert.FromHexString("648940097D21A1E5"));
        Pump(() => scripts.Log.Count == 1);
        Assert.Equal($"message 258 {connection}", Assert.Single(scripts.Log));
        Assert.Equal(4, MessageCodec.Current.mReadPos);
    }

    [Fact]
    public void Pause_and_limit_hold_messages_back()
    {
        EngineEar.Expect("a fault");
        Connect();
        scripts.Run("""
            function Game.OnMessage(message)
              Test.Note(message)
              if message == 5 then client:SetPaused(1) end
              if message == 6 then error('a fault') end
            end
            """);
        NetCallbacks.BindLuaReceiver();
        client.SetFrameDealCount(3);
        for (var id = 0; id < 10; id++)
            server.Send(accepted, BitConverter.GetBytes(id));
        // Waits without updating the client, so that ten messages are queued before the first
        // counted update.
        Assert.True(Patience.Until(() => client.PendingEvents == 10));

        // The first update deals messages 0 to 2. The second deals 3 to 5, and 5 pauses the
        // client, so the third deals none. Afterwards a frame count of 0 lifts the limit and one
        // update deals the remaining four, although message 6 raises an error.
        Assert.Equal([3, 6, 6], Enumerable.Range(0, 3).Select(_ => CountAfterUpdate()));
        client.SetPaused(0);
        client.SetFrameDealCount(0);
        Assert.Equal(10, CountAfterUpdate());
        Assert.Equal(Enumerable.Range(0, 10).Select(id => $"{id}"), scripts.Log);

        // What fails with each message is told once, whatever goes well in between.
        foreach (var id in (int[])[6, 7, 6])
            server.Send(accepted, BitConverter.GetBytes(id));
        Pump(() => scripts.Log.Count == 13);
        Assert.Single(EngineEar.Lines, static line => line.Text.Contains("a fault"));

        int CountAfterUpdate()
        {
            client.Update();
            return scripts.Log.Count;
        }
    }

    [Fact]
    public void Addresses_take_their_routes()
    {
        Assert.True(client.ConnectAsync("127.0.0.1", port, 1000) > 0);
        Assert.True(client.ConnectAsync("localhost", port, 1000) > 0);
        Assert.ThrowsAny<Exception>(() => client.ConnectAsync("no.such.host.invalid", port, 1000));
        // The dotted variant refuses names with -1 but takes IPv6. A positive id means only that
        // an attempt has begun, since the server listens on IPv4 loopback alone.
        Assert.Equal(-1, client.ConnectAsyncDotted("localhost", port, 1000));
        Assert.True(client.ConnectAsyncDotted("::1", port, 1000) > 0);
        Assert.Equal(-1, client.Listen(0, 1, "nowhere"));
        Assert.True(client.Listen(0, 1, "") > 0);

        var former = NetClient.AddressFamilyProbe;
        NetClient.AddressFamilyProbe = host => host == "10.0.0.1" ? "localhost|ipv6" : throw new IOException("Lost");
        try
        {
            var before = accepted;
            Assert.True(client.ConnectAsync("10.0.0.1", port, 1000) > 0);
            Pump(() => accepted != before);
            Assert.True(client.ConnectAsync("127.0.0.1", port, 1000) > 0);
        }
        finally
        {
            NetClient.AddressFamilyProbe = former;
        }
    }

    [Fact]
    public void Connections_and_unsent_messages_have_a_limit_for_all_together()
    {
        var peers = new List<uint>();
        server.Accepted = peers.Add;
        int[] connections = [.. Enumerable.Range(0, 60).Select(_ => client.ConnectAsyncDotted("127.0.0.1", port, 0))];
        Assert.InRange(connections.Count(id => id > 0), 1, 50);
        Pump(() => client.GetPeerName((uint)connections[0]) != null && client.GetPeerName((uint)connections[1]) != null);
        var message = new byte[ConnectionManager.MaxMessageLength];
        var sent = 0;
        foreach (var id in connections.Take(2))
        {
            while (client.SendRaw((uint)id, message, message.Length))
                sent++;
        }

        Assert.InRange(sent, 64, 200); // the server does not look at them
        foreach (var id in connections)
            client.Disconnect((uint)id);
        var next = -1;
        Pump(() => (next = client.ConnectAsyncDotted("127.0.0.1", port, 0)) > 0);
        Pump(() => client.SendRaw((uint)next, message, message.Length));

        // Those that the server ends make room, too.
        Pump(() => client.ConnectAsyncDotted("127.0.0.1", port, 0) < 0);
        // Disconnecting is repeated in each round because updating the server may add further
        // peers to the list.
        Pump(() =>
        {
            peers.ForEach(server.Disconnect);
            return client.ConnectAsyncDotted("127.0.0.1", port, 0) > 0;
        });
    }

    [Fact]
    public void Fresh_client_fails_quietly()
    {
        NetClient.DestroyInstance();
        var fresh = NetClient.Current;
        Assert.NotSame(client, fresh);
        Assert.Equal((-1, 0u), (fresh.CurrentConnectionId, fresh.MainConnectionId));
        // Connecting gives -1 before Init and also after Init without Start; the remaining calls
        // must merely not throw.
        Assert.Equal(-1, fresh.Connect(0x0100007F, port, 100));
        Assert.Null(fresh.GetPeerName(1));
        fresh.Update();
        fresh.Init();
        Assert.Equal(-1, fresh.ConnectAsyncDotted("127.0.0.1", port, 100));
        MessageCodec.Current.BeginMessage(1);
        MessageCodec.Current.Send(1);
        fresh.Shutdown();
    }

    [Fact]
    public void Keep_alive_leaves_on_time_beside_a_half_built_message()
    {
        var connection = Connect();
        var sender = new KeepAliveSender { Interval = TimeSpan.FromMilliseconds(100) };
        var formerDuration = KeepAliveSender.DurationSeconds;
        MessageCodec.Current.BeginMessage(1);
        MessageCodec.Current.PackNumber('i', 42);
        // One second at an interval of 100 milliseconds makes ten keep-alives, and with the
        // half-built message eleven in all. The second Start comes while the sender runs and is
        // ignored, so number 10 must not arrive.
        sender.Start(9, connection, 1);
        sender.Start(10, connection);
        // Gives keep-alives time to leave between packing and sending. The message still arrives
        // whole, as 1 and 42 (2A), so they must not write into the codec's buffer.
        Thread.Sleep(250);
        MessageCodec.Current.Send(connection);
        Pump(() => !sender.IsRunning());
        Pump(() => received.Count == 11);

        Assert.Equal("010000002A000000", Assert.Single(received, message => message != "09000000"));

        // The first keep-alive leaves at once, so one with number 11 (0B) arrives even though Stop
        // follows directly.
        sender.Start(11, connection);
        sender.Stop();
        sender.Start(12, connection);
        Pump(() => received.Count >= 14);
        sender.Stop();
        Assert.False(sender.IsRunning());

        // What is still under way comes before this.
        Assert.True(client.SendRaw(connection, [1], 1));
        Pump(() => received.Remove("01"));
        var end = received.Count;
        Thread.Sleep(250);
        server.Update();
        Assert.Equal(end, received.Count);
        Assert.Equal(["0B000000", .. Enumerable.Repeat("0C000000", end - 12)], received.Skip(11));

        // With neither a positive argument nor a positive static value, Start falls back to 1800
        // seconds and stores that.
        KeepAliveSender.DurationSeconds = -1;
        sender.Start(13, connection, 0);
        sender.Stop();
        Assert.Equal(1800, KeepAliveSender.DurationSeconds);
        KeepAliveSender.DurationSeconds = formerDuration;
    }

    uint Connect()
    {
        // The address is a number whose bytes in memory read 127, 0, 0, 1, hence the little-endian
        // read.
        var connection = client.Connect(BinaryPrimitives.ReadUInt32LittleEndian([127, 0, 0, 1]), port, 5000);
        Pump(() => accepted != 0);
        return (uint)connection;
    }

    void Pump(Func<bool> condition) => Assert.True(Patience.Until(
        () =>
        {
            server.Update();
            client.Update();
            return condition();
        }));
}
