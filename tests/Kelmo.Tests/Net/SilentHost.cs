using System.Net;
using System.Net.Sockets;

namespace Kelmo.Tests.Net;

/// <summary>An address whose connections never come up and are never refused, as behind a network that loses them.</summary>
sealed class SilentHost : IDisposable
{
    readonly Socket listener;
    readonly TcpClient guest;

    /// <param name="port">0 takes a free one.</param>
    public SilentHost(IPAddress address, int port = 0)
    {
        listener = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
        listener.Bind(new IPEndPoint(address, port));
        listener.Listen(0);
        // A guest whom nobody lets in: with him all seats are taken.
        guest = new TcpClient(address.ToString(), Port);
        Assert.True(listener.Poll(Patience.Limit, SelectMode.SelectRead));
    }

    public ushort Port => (ushort)((IPEndPoint)listener.LocalEndPoint!).Port;

    public void Dispose()
    {
        guest.Dispose();
        listener.Dispose();
    }
}
