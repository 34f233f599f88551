/*
 * Tests ConnectionManager over real sockets on the loopback address. Most tests let the manager
 * connect to a plain TcpListener, so that the test holds the other end and can send raw bytes,
 * stop reading or close. Messages travel as a length of four bytes and then their content. Network
 * events wait in the manager until Update hands them to the handlers, which write them into log
 * and messages. Pump calls Update while it waits, whereas Wait leaves the events in the queue.
 */
using System.Buffers.Binary;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;

namespace Kelmo.Tests.Net;

public sealed class ConnectionManagerTests : IDisposable
{
    const int OneMiB = ConnectionManager.MaxMessageLength;
    readonly ConnectionManager manager = new();

    /// <summary>At a port that nobody else gets when it is closed.</summary>
    readonly TcpListener listener = new(IPAddress.Loopback, FreePorts.Find());

    /// <summary>
    /// One line for each event in the order of delivery, so that a test can compare order and count
    /// at once.
    /// </summary>
    readonly List<string> log = [];
    readonly List<byte[]> messages = [];
    readonly List<TcpClient> peers = [];

    public ConnectionManagerTests()
    {
        listener.Start();
        manager.Accepted = id => log.Add($"accept {id}");
        manager.Connected = (success, handle, id, address, port) =>
            log.Add($"connect {success} {handle == manager.Handle} {id} {new IPAddress(address)} {port == Port}");
        manager.Disconnected = id => log.Add($"disconnect {id}");
        manager.Received = (id, message) =>
        {
            log.Add($"receive {id} {message.Length}");
            // Copied, because the test compares the content after the handler has returned.
            messages.Add(message.ToArray());
        };
        manager.Start();
    }

    ushort Port => (ushort)((IPEndPoint)listener.LocalEndpoint).Port;

    public void Dispose()
    {
        // Tests may already have stopped the listener or the manager, so stopping twice has to be
        // harmless here.
        peers.ForEach(peer => peer.Close());
        manager.Stop();
        listener.Stop();
    }

    [Fact]
    public void Stream_is_cut_into_messages_however_it_arrives()
    {
        var (id, peer) = ConnectPeer();
        var random = new Random(7);
        // The lengths lie around 16 KiB and around the limit. The two above OneMiB are to be
        // skipped without ending the connection, so 11 of the 13 arrive, and the small ones after
        // them show that the cut is still in the right place.
        int[] lengths = [1, 4, 64, 16380, 16384, 16385, 70_000, OneMiB, 3, OneMiB + 1, 5, 2 * OneMiB, 6];
        byte[][] sent = [.. lengths.Select(length => Bytes(random, length))];
        byte[] stream = [.. sent.SelectMany(Frame)];

        // Sent from another thread, since this one has to pump: with nobody reading, a blocking
        // Send would wait for good. The messages are complete arrays by now, so random is no
        // longer used by two threads.
        _ = Task.Run(() =>
        {
            for (var from = 0; from < stream.Length;)
            {
                // The first 200 bytes go one by one. The first three frames take 5 + 8 + 68 = 81
                // of them, so four length fields arrive in pieces. Later pieces may hold several
                // frames or a part of one.
                var count = Math.Min(from < 200 ? 1 : random.Next(1, 60_000), stream.Length - from);
                from += peer.Client.Send(stream.AsSpan(from, count));
            }
        });

        byte[][] delivered = [.. sent.Where(message => message.Length <= OneMiB)];
        Assert.True(Pump(() => messages.Count == delivered.Length));
        Assert.Equal(delivered, messages);
        Assert.NotNull(manager.GetPeerName(id));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-1)]
    [InlineData(int.MinValue)]
    [InlineData(2 * OneMiB + 1)]
    public void Noise_ends_the_connection_after_the_last_whole_message(int count)
    {
        // Connect tells its result by the returned id and logs nothing, so the two lines expected
        // below are the message and the end. Lengths up to twice OneMiB are skipped, as the test
        // above shows, and one byte more counts as noise.
        var (id, peer) = ConnectPeer();
        var noise = new byte[64];
        BinaryPrimitives.WriteInt32LittleEndian(noise, count);

        peer.Client.Send([.. Frame([7]), .. noise, .. Frame([8])]);

        Assert.True(Pump(() => log.Count == 2));
        Assert.Equal([$"receive {id} 1", $"disconnect {id}"], log);
        // Zero bytes read means that the manager has closed its side in an orderly way.
        Assert.Equal(0, peer.GetStream().Read(new byte[1]));
        Assert.False(manager.Send(id, [1]));
    }

    [Fact]
    public void Remote_close_is_reported_once_after_what_was_sent()
    {
        var (id, peer) = ConnectPeer();
        // The last three bytes are a length field without its end. They must neither become a
        // message nor hold back the report of the close.
        peer.Client.Send([.. Frame([1, 2]), .. Frame([3]), 9, 0, 0]);
        peer.Close();

        Assert.True(Pump(() => log.Count == 3));
        Assert.Equal([$"receive {id} 2", $"receive {id} 1", $"disconnect {id}"], log);
        Assert.Null(manager.GetPeerName(id));
    }

    [Fact]
    public void Asynchronous_connect_tells_its_outcome()
    {
        var good = manager.ConnectAsync([IPAddress.Loopback], Port, 5000);
        // The system completes a connection that waits in the listener's queue, so success can be
        // reported before anybody accepts it.
        Assert.True(Pump(() => log.Count == 1));

        using var peer = listener.AcceptTcpClient();
        var port = Port;
        // From here on nobody listens at the port, so the next attempt is refused at once.
        listener.Stop();
        var refused = manager.ConnectAsync("127.0.0.1", port, 5000);
        Assert.True(Pump(() => log.Count == 2));
        var unknown = manager.ConnectAsync("no.such.host.invalid", port, 5000);
        Assert.True(Pump(() => log.Count == 3));

        Assert.Equal($"connect True True {good} 127.0.0.1 True", log[0]);
        Assert.StartsWith($"connect False True {refused} 127.0.0.1", log[1]);
        Assert.StartsWith($"connect False True {unknown} 0.0.0.0", log[2]);
        // The waiting form reports failure as id 0, while the asynchronous one gives out a growing
        // id even for attempts that fail.
        Assert.Equal(0u, manager.Connect(IPAddress.Loopback, port, 5000));
        Assert.True(good < refused && refused < unknown);
    }

    [Fact]
    public void Silent_peer_fails_in_time()
    {
        using var silent = new SilentHost(IPAddress.Loopback);
        var watch = Stopwatch.StartNew();
        var waited = manager.Connect(IPAddress.Loopback, silent.Port, 300);
        var id = manager.ConnectAsync([IPAddress.Loopback], silent.Port, 300);

        Assert.Equal(0u, waited);
        Assert.True(Pump(() => log.Count == 1));
        Assert.StartsWith($"connect False True {id}", log[0]);
        // The attempts run one after the other with 300 ms each, about 600 in all. More than 500
        // shows that neither gave up early.
        Assert.True(watch.ElapsedMilliseconds > 500);
    }

    [Fact]
    public void Disconnect_flushes_what_was_sent_and_drops_what_waits()
    {
        var (id, peer) = ConnectPeer();
        var large = Bytes(new Random(1), OneMiB);
        // Four large messages may take a while to drain, so the time allowed for closing is raised
        // to the limit of the test's own patience.
        manager.CloseTime = Patience.Limit;
        peer.Client.Send(Frame([5]));
        // Wait and not Pump: the message has to stay in the queue, undelivered, when Disconnect
        // comes.
        Assert.True(Wait(() => manager.PendingEvents == 1));
        for (var i = 0; i < 4; i++)
            Assert.True(manager.Send(id, large));
        manager.Disconnect(id);
        Assert.False(manager.Send(id, large));

        var received = ReadToEnd(peer);

        // Each message takes OneMiB and four bytes for its length, and the last must be as whole
        // as the first. The log stays empty after Update, as neither the waiting message nor one's
        // own Disconnect is reported.
        Assert.Equal(4 * (OneMiB + 4), received.Length);
        Assert.True(received.AsSpan(^OneMiB..).SequenceEqual(large));
        manager.Update();
        Assert.Empty(log);
    }

    [Fact]
    public void Handlers_may_disconnect_stop_and_update()
    {
        var (id, peer) = ConnectPeer();
        var (other, otherPeer) = ConnectPeer();
        manager.Received = (from, _) =>
        {
            // An Update within a handler must not deliver the next event. It would be logged
            // before this one.
            manager.Update();
            log.Add($"{from}");
            if (from == id)
                manager.Disconnect(id);
            else
                manager.Stop();
        };
        peer.Client.Send([.. Frame([1]), .. Frame([2])]);
        // Waiting for two events first puts both messages of id ahead of those of the other.
        // Disconnect then drops the second of id, and Stop the second of the other, which leaves
        // one line for each.
        Assert.True(Wait(() => manager.PendingEvents == 2));
        otherPeer.Client.Send([.. Frame([1]), .. Frame([2])]);
        Assert.True(Wait(() => manager.PendingEvents == 4));

        manager.Update();

        Assert.Equal([$"{id}", $"{other}"], log);
        Assert.Equal(0u, manager.Connect(IPAddress.Loopback, Port, 1000));
    }

    [Fact]
    public void Flood_of_unread_messages_stops_at_a_few_megabytes()
    {
        var (_, peer) = ConnectPeer();
        // A small send buffer and a socket that does not block make Send fail as soon as the
        // manager stops reading. Otherwise megabytes could hide on the way, or the test would
        // hang.
        peer.Client.SendBufferSize = 64 << 10;
        peer.Client.Blocking = false;
        var frame = Frame(new byte[OneMiB]);
        var sent = 0;
        var watch = Stopwatch.StartNew();
        // Each successful send restarts the watch. The loop ends when at least eight events wait
        // and nothing more could be sent for 300 ms.
        while (manager.PendingEvents < 8 || watch.ElapsedMilliseconds < 300)
        {
            try
            {
                // Continues inside the frame where the last send stopped, as a send may take only
                // part of it.
                sent += peer.Client.Send(frame.AsSpan((int)(sent % frame.Length)));
                watch.Restart();
            }
            catch (SocketException)
            {
                Thread.Sleep(5);
            }
        }

        Assert.InRange(manager.PendingEvents, 8, 9);
        // A frame sent in part does not count: 10.5 frames give 10 messages. They must still
        // arrive once the queue is emptied, so reading has to resume.
        var whole = (int)(sent / frame.Length);
        Assert.True(Pump(() => messages.Count == whole));
    }

    [Fact]
    public void Listener_serves_many_peers_and_threads()
    {
        // Port 0 lets the system choose, so the real port has to be asked for.
        var listener = manager.Listen(IPAddress.Loopback, 0, 16);
        var port = (ushort)manager.GetListenerPort(listener);
        var client = new ConnectionManager();
        client.Start();
        var answers = new Dictionary<uint, List<int>>();
        client.Received = (id, message) => answers[id].Add(BinaryPrimitives.ReadInt32LittleEndian(message));
        manager.Received = (id, message) => Assert.True(manager.Send(id, message));
        uint[] ids = [.. Enumerable.Range(0, 8).Select(_ => client.Connect(IPAddress.Loopback, port, 5000))];
        // The lists must be there before the first client.Update, because the handler looks them
        // up by id.
        foreach (var id in ids)
            answers.Add(id, []);

        const int Count = 2000;
        var sending = Task.WhenAll(ids.Select(id => Task.Run(() =>
        {
            // Each task overwrites its four bytes for the next number, so the numbers come back
            // right only if Send is done with them when it returns.
            var message = new byte[4];
            for (var i = 0; i < Count; i++)
            {
                BinaryPrimitives.WriteInt32LittleEndian(message, i);
                Assert.True(client.Send(id, message));
            }
        })));

        Assert.True(Pump(() =>
        {
            client.Update();
            return answers.Values.All(list => list.Count == Count);
        }));
        // Waiting for the tasks also brings up an assertion that failed inside them.
        Assert.True(sending.Wait(Patience.Limit));
        Assert.All(answers.Values, list => Assert.Equal(Enumerable.Range(0, Count), list));
        Assert.Equal(8, log.Count(line => line.StartsWith("accept", StringComparison.Ordinal)));
        client.Stop();
        Assert.True(Pump(() => log.Count(line => line.StartsWith("disconnect", StringComparison.Ordinal)) == 8));
    }

    static byte[] Bytes(Random random, int length)
    {
        var bytes = new byte[length];
        random.NextBytes(bytes);
        return bytes;
    }

    /// <summary>
    /// One byte 7 becomes 01 00 00 00 07 on a little-endian machine.
    /// </summary>
    static byte[] Frame(byte[] message) => [.. BitConverter.GetBytes(message.Length), .. message];

    static byte[] ReadToEnd(TcpClient peer)
    {
        var received = new MemoryStream();
        // Returns only when the manager closes the connection.
        peer.GetStream().CopyTo(received);
        return received.ToArray();
    }

    static bool Wait(Func<bool> condition) => Patience.Until(condition);

    bool Pump(Func<bool> condition) => Wait(() =>
    {
        manager.Update();
        return condition();
    });

    (uint Id, TcpClient Peer) ConnectPeer()
    {
        // The connection is complete before it is accepted, so both steps can run on one thread,
        // one after the other.
        var id = manager.Connect(IPAddress.Loopback, Port, 5000);
        Assert.NotEqual(0u, id);
        peers.Add(listener.AcceptTcpClient());
        return (id, peers[^1]);
    }
}
