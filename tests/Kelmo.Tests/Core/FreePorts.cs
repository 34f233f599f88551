using System.Net;
using System.Net.Sockets;

namespace Kelmo.Tests;

/// <summary>Ports for servers that must be found where somebody expects them.</summary>
static class FreePorts
{
    // Below those that the system hands out, any of which may become the own end of somebody's connection meanwhile.
    const int First = 10000;

    const int PortsOfEach = 200;

    /// <summary>
    /// At the first port of this program's own. Whoever finds it taken, as it is until the program ends, goes on to the next
    /// ones: what one program has found, no other takes.
    /// </summary>
    static readonly TcpListener sign = PutUp();

    static int next;

    /// <summary>The first of two neighbours: a game has one for files and the next one for players.</summary>
    public static int Find()
    {
        while (true)
        {
            next = next % (PortsOfEach - 2) + 2;
            var port = ((IPEndPoint)sign.LocalEndpoint).Port + next;
            if (IsFree(port) && IsFree(port + 1))
                return port;
        }
    }

    static TcpListener PutUp()
    {
        for (var port = First; ; port += PortsOfEach)
            if (TryListen(port) is { } listener)
                return listener;
    }

    static bool IsFree(int port)
    {
        using var listener = TryListen(port);
        return listener != null;
    }

    static TcpListener? TryListen(int port)
    {
        var listener = new TcpListener(IPAddress.Loopback, port);
        try
        {
            listener.Start();
            return listener;
        }
        catch (SocketException)
        {
            listener.Dispose();
            return null;
        }
    }
}
