using System.Net;
using System.Net.Sockets;

namespace Kelmo.Tests;

/// <summary>Ports for servers that must be found where somebody expects them.</summary>
static class FreePorts
{
    // Below those that the system hands out, any of which may become the own end of somebody's connection meanwhile.
    const int First = 10000;

    /// <summary>Programs that run side by side have ports of their own: what one has found, no other takes.</summary>
    const int Programs = 200, PortsOfEach = 110;

    static int next;

    /// <summary>The first of two neighbours: a game has one for files and the next one for players.</summary>
    public static int Find()
    {
        while (true)
        {
            var port = First + Environment.ProcessId % Programs * PortsOfEach + next;
            next = (next + 2) % PortsOfEach;
            if (IsFree(port) && IsFree(port + 1))
                return port;
        }
    }

    static bool IsFree(int port)
    {
        using var listener = new TcpListener(IPAddress.Loopback, port);
        try
        {
            listener.Start();
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }
}
