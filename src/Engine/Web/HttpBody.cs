using System.Net;
using System.Net.Sockets;

namespace Kelmo.Engine;

/// <summary>
/// Opens addresses and reads their answers piece by piece. Each piece has its time: less than it asks for within the limit
/// is no progress, so that no server holds a worker by dripping.
/// </summary>
public static class HttpBody
{
    static readonly HttpClient Direct = MakeClient(asBrowsersDo: false), AsBrowsersDo = MakeClient(asBrowsersDo: true);

    /// <summary>Returns with the head of a successful answer; a status of failure is an exception.</summary>
    public static async Task<HttpResponseMessage> Open(HttpRequestMessage request, CancellationToken stop) =>
        (await Send(request, asBrowsersDo: false, stop)).EnsureSuccessStatusCode();

    /// <summary>Returns with the head of any answer.</summary>
    /// <param name="asBrowsersDo">Through the system's proxy, and with the cookies that the server has set before.</param>
    public static Task<HttpResponseMessage> Send(HttpRequestMessage request, bool asBrowsersDo, CancellationToken stop) =>
        (asBrowsersDo ? AsBrowsersDo : Direct).SendAsync(request, HttpCompletionOption.ResponseHeadersRead, stop);

    /// <summary>Fewer bytes than <paramref name="least"/> mean that the body is over.</summary>
    public static ValueTask<int> Read(
        Stream body, Memory<byte> target, int least, CancellationTokenSource limit, TimeSpan time)
    {
        limit.CancelAfter(time);
        return body.ReadAtLeastAsync(target, least, throwOnEndOfStream: false, limit.Token);
    }

    static HttpClient MakeClient(bool asBrowsersDo) => new(new SocketsHttpHandler
    {
        UseProxy = asBrowsersDo,
        UseCookies = asBrowsersDo,
        MaxConnectionsPerServer = 50,
        // Whoever tries again shall reach the server by the network of then: a hotel's login page answers for all hosts until
        // one has logged in, and a laptop goes from one network to the next. Running downloads are not cut.
        PooledConnectionIdleTimeout = TimeSpan.FromSeconds(5),
        PooledConnectionLifetime = TimeSpan.FromSeconds(15),
        ConnectCallback = async (context, stop) =>
        {
            var addresses = await Dns.GetHostAddressesAsync(context.DnsEndPoint.Host, stop);
            var socket = await HostConnection.Open(addresses, context.DnsEndPoint.Port, stop, EndWithNetwork);
            return new NetworkStream(socket, ownsSocket: true);
        },
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    /// <summary>
    /// A server may take its time, but its system answers at once. Where nothing at all comes back, as after a change of
    /// network, the connection ends after 15 seconds, so that the next one can try its luck.
    /// </summary>
    static void EndWithNetwork(Socket socket)
    {
        const int tcp = 6, userTimeout = 18;
        socket.SetRawSocketOption(tcp, userTimeout, BitConverter.GetBytes(15_000));
        socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveTime, 5);
        socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveInterval, 5);
        socket.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.KeepAlive, true);
    }
}
