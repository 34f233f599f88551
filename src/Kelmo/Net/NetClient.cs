using System.Net;
using System.Net.Sockets;

namespace Kelmo;

/// <summary>
/// The scripts' connections to game servers. Nothing moves by itself: scripts start it and call <see cref="Update"/>
/// once a frame, in which all events reach them through <see cref="NetCallbacks"/>. Connect calls give -1 for failure.
/// </summary>
public sealed class NetClient : Singleton<NetClient>
{
    static readonly TimeSpan resolveTime = TimeSpan.FromSeconds(5);
    static readonly ClientValue<bool> isPaused = new(false);
    static readonly ClientValue<int> frameDealCount = new(0);

    /// <summary>Scripts may open connections without end, to servers that neither listen nor fall silent.</summary>
    static readonly ClientValue<ConnectionRoom> room = new(static () => new ConnectionRoom(connections: 50, unsentBytes: 128 << 20));

    volatile ConnectionManager? manager;

    /// <summary>Kept for scripts; the client itself never looks at it.</summary>
    public int CurrentConnectionId { get; set; } = -1;

    /// <summary>The connection that <see cref="Shutdown"/> closes.</summary>
    public uint MainConnectionId { get; set; }

    static readonly ClientValue<Func<string, string>> addressFamilyProbe = new(static host => host + "|ipv4");

    /// <summary>
    /// Asks the network that a host is reached through for its way there: the address, a separator, "ipv4" or "ipv6".
    /// </summary>
    internal static Func<string, string> AddressFamilyProbe
    {
        get => addressFamilyProbe.Value;
        set => addressFamilyProbe.Value = value;
    }

    internal int PendingEvents => manager?.PendingEvents ?? 0;

    public static void DestroyInstance() => ReleaseInstance();

    public void Init()
    {
        ClientLog.Info("Network: init");
        manager ??= new ConnectionManager
        {
            Room = room.Value,
            Accepted = NetCallbacks.OnAccept,
            Received = NetCallbacks.OnReceive,
            Disconnected = NetCallbacks.OnDisconnect,
            Connected = NetCallbacks.OnConnect,
        };
    }

    public void Start()
    {
        ClientLog.Info("Network: start");
        manager?.Start();
    }

    public void Update()
    {
        if (manager is not { } source)
            return;
        var left = source.PendingEvents;
        if (frameDealCount.Value > 0)
            left = Math.Min(left, frameDealCount.Value);
        while (left-- > 0 && !isPaused.Value && source.DeliverNext())
        {
        }
    }

    public void Stop() => manager?.Stop();

    public void Shutdown()
    {
        ClientLog.Info("Network: shutdown");
        manager?.Disconnect(MainConnectionId);
        Stop();
    }

    /// <summary>Waits for the outcome. The address is an IPv4 number with the first octet lowest.</summary>
    public int Connect(uint address, ushort port, ulong timeOut) =>
        ToResult(manager?.Connect(new IPAddress(address), port, timeOut));

    /// <summary>Finds a name's address first, which takes 5 seconds at most; a failed search raises an error.</summary>
    public int ConnectAsync(string host, ushort port, ulong timeOut)
    {
        IPAddress[] addresses = IPAddress.TryParse(host, out var literal)
            ? [literal]
            : Dns.GetHostAddressesAsync(host).WaitAsync(resolveTime).GetAwaiter().GetResult();
        if (addresses is not [var first, ..])
        {
            ClientLog.Info("Network: {0} has no address", host);
            return -1;
        }

        host = first.ToString();
        ClientLog.Info("Network: connecting to {0}, IPv6: {1}", host, first.AddressFamily == AddressFamily.InterNetworkV6);
        var (route, family) = ResolveAddressFamily(host);
        if (route.Length > 0)
        {
            ClientLog.Info("Network: by way of {0}, {1}", route, family);
            host = route;
        }

        if (family == AddressFamily.InterNetworkV6)
            return ConnectAsyncDns(host, port, timeOut);
        var connection = ToResult(manager?.ConnectAsync(addresses, port, timeOut));
        if (connection < 0)
            ClientLog.Info("Network: cannot connect to {0}", host);
        return connection;
    }

    public int ConnectAsyncDotted(string address, ushort port, ulong timeOut) =>
        IPAddress.TryParse(address, out var parsed) ? ToResult(manager?.ConnectAsync([parsed], port, timeOut)) : -1;

    /// <summary>Finds the address in the background.</summary>
    public int ConnectAsyncDns(string host, ushort port, ulong timeOut) =>
        ToResult(manager?.ConnectAsync(host, port, timeOut));

    /// <summary>An empty address listens on all of this machine.</summary>
    public int Listen(ushort port, int backlog, string address)
    {
        var parsed = IPAddress.Any;
        var isAddress = string.IsNullOrEmpty(address) || IPAddress.TryParse(address, out parsed);
        return isAddress ? ToResult(manager?.Listen(parsed!, port, backlog)) : -1;
    }

    /// <summary>Sends the bytes as they are: no message id, no encryption.</summary>
    public bool SendRaw(uint connection, byte[]? data, int length) =>
        length >= 0 && length <= (data?.Length ?? 0) && Send(connection, data.AsSpan(0, length));

    public void Disconnect(uint connection) => manager?.Disconnect(connection);

    public string? GetPeerName(uint connection) => manager?.GetPeerName(connection);

    /// <summary>Limits the events of one update, for all clients; 0 lifts the limit.</summary>
    public void SetFrameDealCount(int count)
    {
        ClientLog.Info("Network: {0} events a frame", count);
        frameDealCount.Value = count;
    }

    /// <summary>Holds back all events of all clients until it is set to 0.</summary>
    public void SetPaused(int paused)
    {
        ClientLog.Info("Network: paused {0}", paused);
        isPaused.Value = paused != 0;
    }

    /// <summary>From any thread.</summary>
    internal bool Send(uint connection, ReadOnlySpan<byte> message) => manager?.Send(connection, message) ?? false;

    static int ToResult(uint? connection) => connection is > 0 ? (int)connection : -1;

    static (string Route, AddressFamily Family) ResolveAddressFamily(string host)
    {
        try
        {
            var parts = AddressFamilyProbe(host).Split('|');
            if (parts.Length >= 2 && parts[1] == "ipv6")
                return (parts[0], AddressFamily.InterNetworkV6);
        }
        catch (Exception e)
        {
            ClientLog.Error("Network: the address family of {0} is unknown: {1}", host, e.Message);
        }

        return (host, AddressFamily.InterNetwork);
    }
}
