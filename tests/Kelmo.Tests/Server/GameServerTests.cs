/*
 * Talks to a real GameServer over the loopback with a ConnectionManager as the client. Messages
 * are written as hex, the first four bytes being the message number with its low byte first.
 * Connect and Send act at once, while Expect and Pump run the client's updates until the wanted
 * answers are in received. The server's remarks are gathered in notes.
 */
using System.Collections.Concurrent;
using System.Net;
using Kelmo.Server;
using Kelmo.Tests.Net;

namespace Kelmo.Tests.Server;

[Collection(nameof(NetworkState))]
public sealed class GameServerTests : IDisposable
{
    /// <summary>
    /// Message 1 with a name field of 32 bytes: three for Ana, and 58 zero digits for the other 29.
    /// </summary>
    static readonly string LogInAsAna = "01000000" + Convert.ToHexString("Ana"u8) + new string('0', 58);

    readonly GameServer server = new(port: 0);
    /// <summary>
    /// Filled by the running server while the test goes on, hence a concurrent queue.
    /// </summary>
    readonly ConcurrentQueue<string> notes = new();
    readonly ConnectionManager client = new();
    readonly List<string> received = [];

    public GameServerTests()
    {
        server.Noted = (session, what) => notes.Enqueue($"{session.Name}: {what}");
        // Message 100, hex 64, sends back its four bytes and a zero, so 01020304 returns as
        // 0102030400. With fewer than four bytes the read fails and the session is closed.
        server.Handle(100, (session, fields) => server.Send(session, [.. fields.ReadBytes(4), 0]));
        server.Start();

        // The number of a session differs from run to run.
        client.Received = (_, message) => received.Add(Convert.ToHexString(message.Length == 9 ? message[..5] : message));
        client.Disconnected = _ => received.Add("closed");
        client.Start();
    }

    public void Dispose()
    {
        client.Stop();
        server.Dispose();
    }

    [Fact]
    public void Sessions_log_in_talk_and_end()
    {
        // Message 100 gets no answer before the log-in, but message 3 is echoed even then, so the
        // echo comes first in the list.
        var first = Connect();
        Send(first, "64000000" + "01020304");
        Send(first, "03000000" + "FF");
        Expect("03000000FF");
        Send(first, LogInAsAna);
        Send(first, "64000000" + "01020304");
        Expect("03000000FF", "0100000001", "0102030400");

        received.Clear();
        var second = Connect();
        Send(second, LogInAsAna);
        Assert.True(Pump(() => received.Count == 3));
        // Two connections have no order between them, so the answers are sorted before they are
        // compared.
        Assert.Equal(["0100000000", "0100000001", "closed"], received.Order());

        received.Clear();
        Send(second, "64000000" + "01");
        Expect("closed");
        Assert.Equal(
            [": sent message 100 before it logged in", "Ana: logged in", "Ana: replaced", "Ana: logged in"],
            notes.Take(4));
    }

    [Fact]
    public void What_a_player_has_tried_before_does_not_end_the_last_connection()
    {
        // The order matters: former connects first. Its later log-in under the same name is
        // refused because last is the newer connection, which then still gets an answer.
        var (former, last) = (Connect(), Connect());
        Send(last, LogInAsAna);
        Expect("0100000001");
        Send(former, LogInAsAna);
        Expect("0100000001", "0100000000");
        Send(last, "64000000" + "01020304");
        Expect("0100000001", "0100000000", "0102030400");
    }

    [Fact]
    public void A_name_that_no_message_could_carry_on_is_refused()
    {
        // The byte FF does not occur in valid UTF-8, so these 32 bytes make no name.
        Send(Connect(), "01000000" + string.Concat(Enumerable.Repeat("FF", 32)));
        Expect("0100000000");
    }

    /// <summary>The client's own mistakes are no news.</summary>
    [Fact]
    public void A_mistake_in_the_rules_is_printed_with_the_name_of_the_player_who_met_it()
    {
        server.Handle(101, static (_, _) => throw new NotSupportedException("No such rule."));
        var (terminal, lines) = (Console.Error, new StringWriter());
        Console.SetError(lines);
        // The first message is too short, a mistake of the client; the second reaches the handler
        // that throws. Both close the connection.
        foreach (var message in (string[])["64000000" + "01", "65000000"])
        {
            received.Clear();
            var connection = Connect();
            Send(connection, LogInAsAna);
            Send(connection, message);
            Expect("0100000001", "closed");
        }

        Console.SetError(terminal);
        // The short message was sent first, so output that starts with this text shows that
        // nothing was printed for it.
        Assert.StartsWith(
            "The session of Ana ends by a mistake of the server: System.NotSupportedException: No such rule.", lines.ToString());
    }

    [Fact]
    public void A_mistake_that_returns_with_every_tick_is_printed_once_and_ends_no_server()
    {
        var (terminal, lines) = (Console.Error, new StringWriter());
        Console.SetError(lines);
        server.Ticked = static () => throw new NotSupportedException("No such rule.");
        var connection = Connect();
        for (var tick = 0; tick < 5; tick++)
        {
            received.Clear();
            Send(connection, "03000000" + "FF");
            Expect("03000000FF");
        }

        Console.SetError(terminal);
        // Splitting at a text that occurs once gives two parts.
        Assert.Equal(2, lines.ToString().Split("No such rule.").Length);
    }

    [Fact]
    public void Encryption_is_switched_by_the_client()
    {
        var connection = Connect();
        Send(connection, "04000000" + "01");
        // The five bytes of message 3 become 12 when encrypted, and the echo comes back as the
        // same 12. Once encryption is on, the plain message ends the connection.
        var echo = new byte[12];
        Assert.Equal(12, MessageCipher.Encrypt([3, 0, 0, 0, 7], echo));
        client.Send(connection, echo);
        Expect(Convert.ToHexString(echo));
        client.Send(connection, [3, 0, 0, 0, 7]);
        Expect(Convert.ToHexString(echo), "closed");
    }

    uint Connect() => client.Connect(IPAddress.Loopback, (ushort)server.Port, 5000);

    void Send(uint connection, string hex) => Assert.True(client.Send(connection, Convert.FromHexString(hex)));

    void Expect(params string[] expected)
    {
        // The result is ignored on purpose: when time runs out, the comparison below fails and
        // shows what did arrive. It covers everything since the list was last cleared.
        Pump(() => received.Count >= expected.Length);
        Assert.Equal(expected, received);
    }

    bool Pump(Func<bool> condition) => Patience.Until(
        () =>
        {
            // Runs before each check, so that the condition sees what has just come in.
            client.Update();
            return condition();
        });
}
