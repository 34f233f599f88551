/*
 * Tests RemoteLogClient against a real TCP listener on the loopback address. Lines go in through
 * Enqueue, and the client connects and sends on its own while the test plays the server: Accept
 * takes a connection and checks the platform line, then Reader.Next reads one frame at a time. The
 * tests close connections or the listener itself to see that lines are kept, resent or, when too
 * much piles up, dropped from the old end.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class RemoteLogClientTests : IDisposable
{
    readonly RemoteLogClient client = new();

    /// <summary>At a port that nobody else gets while it is closed.</summary>
    TcpListener listener = new(IPAddress.Loopback, FreePorts.Find());

    public RemoteLogClientTests() => listener.Start();

    int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    public void Dispose() => listener.Dispose();

    void Connect() => client.Connect("127.0.0.1", Port);

    /// <summary>
    /// The client keeps trying the address it was given, so the new listener must use the same
    /// port.
    /// </summary>
    void Reopen(int port)
    {
        listener = new TcpListener(IPAddress.Loopback, port);
        listener.Start();
    }

    /// <summary>A connection as the listener sees it.</summary>
    sealed class Reader(TcpClient connection) : IDisposable
    {
        readonly NetworkStream stream = connection.GetStream();

        /// <summary>
        /// A frame is a 4-byte length followed by that many bytes of UTF-8. With its length a frame
        /// takes at most 8192 bytes. The timeout turns a missing frame into a failure instead of an
        /// endless wait.
        /// </summary>
        public string Next()
        {
            stream.ReadTimeout = (int)Patience.Limit.TotalMilliseconds;
            Span<byte> length = stackalloc byte[4];
            stream.ReadExactly(length);
            var text = new byte[BitConverter.ToInt32(length)];
            Assert.InRange(text.Length, 1, 8188);
            stream.ReadExactly(text);
            return Encoding.UTF8.GetString(text);
        }

        public void Dispose() => connection.Dispose();
    }

    /// <summary>
    /// Takes off the platform line that opens a connection, so the tests see only their own lines.
    /// </summary>
    Reader Accept()
    {
        var reader = new Reader(Patience.Await(listener.AcceptTcpClientAsync()));
        Assert.StartsWith("Platform: ", reader.Next());
        return reader;
    }

    [Fact]
    public void Lines_arrive_in_order_behind_the_platform_of_each_connection()
    {
        // Queued before there is an address, so it must wait for the connection.
        client.Enqueue(LogKind.Error, "é");
        Connect();
        using (var reader = Accept())
        {
            client.Enqueue(LogKind.Log, "two");
            Assert.Equal(["Error: é", "Log: two"], [reader.Next(), reader.Next()]);
        }

        // The reader above has closed its connection, so this line has to arrive on a new one.
        client.Enqueue(LogKind.Warning, "three");
        using (var reader = Accept())
            Assert.Equal("Warning: three", reader.Next());
    }

    [Fact]
    public void A_text_beyond_one_frame_goes_on_in_the_next_without_splitting_a_character()
    {
        // A group takes 1 + 4 + 2 bytes in UTF-8, so 3000 of them and "Log: " make 21005 bytes:
        // two frames hold 16376, and a third is needed. Frames are decoded one by one, so a
        // character cut in two would come out damaged.
        var text = string.Concat(Enumerable.Repeat("a\ud83d\ude00é", 3000));
        client.Enqueue(LogKind.Log, text);
        Connect();

        using var reader = Accept();
        Assert.Equal("Log: " + text, reader.Next() + reader.Next() + reader.Next());
    }

    [Fact]
    public void No_line_is_lost_on_a_listener_that_goes_away_and_comes_back_while_eight_threads_log()
    {
        const int Lines = 3000;
        Connect();
        var writers = Enumerable.Range(0, 8).Select(thread => Task.Run(async () =>
        {
            for (var i = 0; i < Lines; i++)
            {
                client.Enqueue(LogKind.Log, $"{thread}.{i}");
                if (i % 10 == 0)
                    await Task.Delay(1);
            }
        })).ToArray();

        // A set, because a line may arrive again after a broken connection; what counts is that
        // all 24000 different lines appear. A lost one keeps the last loop reading until the
        // timeout.
        var seen = new HashSet<string>();
        var port = Port;
        for (var visit = 0; visit < 3; visit++)
        {
            using (var reader = Accept())
            {
                for (var i = 0; i < 500; i++)
                    seen.Add(reader.Next());
            }

            // For 100 ms nobody listens at the port while the writers may still be logging.
            listener.Dispose();
            Thread.Sleep(100);
            Reopen(port);
        }

        using (var reader = Accept())
        {
            while (seen.Count < 8 * Lines)
                seen.Add(reader.Next());
        }

        Assert.True(Task.WaitAll(writers, Patience.Limit));
    }

    [Fact]
    public void The_newest_lines_wait_for_a_missing_listener()
    {
        var port = Port;
        listener.Dispose();
        client.Connect("127.0.0.1", port);
        // Six lines of 1 MiB are more than the client keeps without a listener. The result must
        // stay below 5 MiB, so old lines are dropped, yet it must hold over 2 MiB and end with the
        // newest line.
        var filler = new string('x', 1 << 20);
        for (var i = 0; i < 6; i++)
            client.Enqueue(LogKind.Log, filler + i);
        client.Enqueue(LogKind.Log, "last");

        Reopen(port);
        using var reader = Accept();
        var received = new StringBuilder();
        // Looks at the last 9 characters only, the length of "Log: last", to avoid copying
        // megabytes after each frame.
        while (!received.ToString(Math.Max(0, received.Length - 9), Math.Min(9, received.Length)).EndsWith("last"))
            received.Append(reader.Next());
        Assert.InRange(received.Length, 2 << 20, 5 << 20);
    }

    [Fact]
    public async Task A_listener_that_hangs_up_is_not_stormed()
    {
        var clock = Stopwatch.StartNew();
        Connect();
        var visits = Task.Run(async () =>
        {
            for (var i = 0; i < 5; i++)
                (await listener.AcceptTcpClientAsync()).Dispose();
        });

        while (!visits.IsCompleted && clock.Elapsed < Patience.Limit)
        {
            // Steady logging gives the client a constant reason to reconnect. Five visits must
            // still take over 900 ms, so it has to pause between attempts.
            client.Enqueue(LogKind.Log, "line");
            await Task.Delay(1);
        }

        Assert.True(visits.IsCompletedSuccessfully);
        Assert.True(clock.ElapsedMilliseconds > 900);
    }

    [Fact]
    public void Something_that_is_no_address_is_refused()
    {
        // Neither call may throw or spoil the client: the queued line still arrives after a proper
        // Connect.
        client.Connect("nowhere", 80);
        client.Connect("127.0.0.1", 0);
        client.Enqueue(LogKind.Log, "kept");
        Connect();

        using var reader = Accept();
        Assert.Equal("Log: kept", reader.Next());
    }
}
