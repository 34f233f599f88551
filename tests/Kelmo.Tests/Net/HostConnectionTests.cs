/*
 * Checks that HostConnection.Open finds the one address that answers among several at the same
 * port, whatever their order, and that it otherwise ends with the refusal or the cancellation.
 */
using System.Net;
using System.Net.Sockets;
using Kelmo.Engine;

namespace Kelmo.Tests.Net;

public sealed class HostConnectionTests
{
    static readonly IPAddress Good = IPAddress.Loopback;
    static readonly IPAddress Silent = IPAddress.Parse("127.0.0.2");
    /// <summary>
    /// Nobody listens here, so the system refuses at once, unlike the silent address, which leaves
    /// an attempt open.
    /// </summary>
    static readonly IPAddress Refusing = IPAddress.Parse("127.0.0.3");

    /// <summary>Where the system itself gives up a silent address after minutes only.</summary>
    [Fact]
    public async Task The_address_that_answers_is_found_among_silent_and_refusing_ones()
    {
        var port = FreePorts.Find();
        using var server = new TcpListener(Good, port);
        server.Start();
        using var silent = new SilentHost(Silent, port);

        IPAddress[][] hosts = [[Silent, Good], [Good, Silent], [Refusing, Good], [Silent, Refusing, Silent, Good, Silent]];
        foreach (var addresses in hosts)
        {
            using var socket = await HostConnection.Open(addresses, port, default).WaitAsync(Patience.Limit);
            using var guest = await server.AcceptSocketAsync();
            Assert.Equal(new IPEndPoint(Good, port), socket.RemoteEndPoint);
            // The accepted socket must be the other end of the returned one. A spare connection
            // left over from an earlier round would be accepted first and show up here.
            Assert.Equal(socket.LocalEndPoint, guest.RemoteEndPoint);
        }

        var refused = await Assert.ThrowsAsync<SocketException>(
            () => HostConnection.Open([Refusing, Refusing], port, default));
        Assert.Equal(SocketError.ConnectionRefused, refused.SocketErrorCode);
        // A refusal alone must not end the search while silent addresses are still open, so the
        // token does.
        using var soon = new CancellationTokenSource(500);
        await Assert.ThrowsAnyAsync<OperationCanceledException>(
            () => HostConnection.Open([Refusing, Silent, Silent], port, soon.Token));
    }
}
