using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;

namespace Kelmo;

/// <summary>The outcome of an attempt; the address is an IPv4 number with the first octet lowest, else 0.</summary>
public delegate void ConnectedHandler(bool success, int manager, uint connection, uint address, ushort port);

/// <summary>The bytes are valid, and may be changed, until the handler returns.</summary>
public delegate void MessageHandler(uint connection, Span<byte> message);

/// <summary>
/// TCP connections that carry whole messages. Sockets are served in the background; handlers run only inside
/// <see cref="Update"/> and <see cref="DeliverNext"/>. All members belong to one thread, only <see cref="Send"/>
/// may be called from any. Connections and listeners have ids from 1 upward, never used twice in a process; 0 means
/// failure.
/// </summary>
public sealed class ConnectionManager
{
    public const int MaxMessageLength = MessageStream.MaxLength;

    static readonly TimeSpan stopTime = TimeSpan.FromSeconds(1);
    static readonly TimeSpan defaultTimeout = TimeSpan.FromSeconds(10);
    static int lastHandle;
    static int lastId;

    readonly Lock gate = new();
    readonly Dictionary<uint, Connection> connections = [];
    readonly Dictionary<uint, Socket> listeners = [];
    readonly Queue<NetworkEvent> events = new();
    readonly List<Task> closing = [];
    bool isStarted;
    bool isDelivering;

    /// <summary>A server takes whoever comes.</summary>
    internal ConnectionRoom Room { get; init; } = ConnectionRoom.Unlimited;

    public int Handle { get; } = Interlocked.Increment(ref lastHandle);

    public Action<uint>? Accepted { get; set; }

    public ConnectedHandler? Connected { get; set; }

    public MessageHandler? Received { get; set; }

    /// <summary>How long a closed connection may take for what was sent, and for the peer's goodbye.</summary>
    internal TimeSpan CloseTime { get; set; } = TimeSpan.FromSeconds(1);

    /// <summary>The peer closed or was lost; a connection closed on this side ends without a word.</summary>
    public Action<uint>? Disconnected { get; set; }

    public int PendingEvents
    {
        get
        {
            lock (gate)
                return events.Count;
        }
    }

    public void Start()
    {
        lock (gate)
            isStarted = true;
    }

    /// <summary>Closes everything, and waits at most a second until what was sent is on its way.</summary>
    public void Stop()
    {
        uint[] open;
        lock (gate)
        {
            isStarted = false;
            open = [.. listeners.Keys, .. connections.Keys];
        }

        foreach (var id in open)
            Disconnect(id);
        TryTakeEvent(out _); // None is left to take, but what waited is released.
        Task.WaitAll([.. closing], stopTime);
    }

    /// <summary>Deals with the events that wait now.</summary>
    public void Update()
    {
        for (var left = PendingEvents; left > 0 && DeliverNext(); left--)
        {
        }
    }

    /// <summary>Deals with one event; false when none waits or a handler is running.</summary>
    public bool DeliverNext()
    {
        if (isDelivering || !TryTakeEvent(out NetworkEvent next))
            return false;

        isDelivering = true;
        try
        {
            Deliver(next);
        }
        finally
        {
            isDelivering = false;
            next.Message.Block?.Release();
        }

        return true;
    }

    /// <summary>Waits for the outcome and raises no event.</summary>
    public uint Connect(IPAddress address, ushort port, ulong timeout)
    {
        if (Add() is not { } connection)
            return 0;
        if (connection.OpenAsync(_ => Task.FromResult<IPAddress[]>([address]), port, ToTime(timeout))
            .GetAwaiter().GetResult())
        {
            connection.StartReading();
            return connection.Id;
        }

        Disconnect(connection.Id);
        return 0;
    }

    /// <summary>The outcome arrives as an event. The milliseconds include finding a name's address.</summary>
    public uint ConnectAsync(string host, ushort port, ulong timeout)
    {
        if (string.IsNullOrEmpty(host) || Add() is not { } connection)
            return 0;
        _ = OpenAsync(
            connection, cancelled => Dns.GetHostAddressesAsync(host, cancelled).WaitAsync(cancelled), port, timeout);
        return connection.Id;
    }

    public uint ConnectAsync(IPAddress[] addresses, ushort port, ulong timeout)
    {
        if (Add() is not { } connection)
            return 0;
        _ = OpenAsync(connection, _ => Task.FromResult(addresses), port, timeout);
        return connection.Id;
    }

    /// <summary>Port 0 takes a free one, see <see cref="GetListenerPort"/>.</summary>
    public uint Listen(IPAddress address, ushort port, int backlog)
    {
        var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
        try
        {
            socket.Bind(new IPEndPoint(address, port));
            socket.Listen(backlog);
        }
        catch (SocketException)
        {
            socket.Dispose();
            return 0;
        }

        var id = NextId();
        lock (gate)
        {
            if (!isStarted)
            {
                socket.Dispose();
                return 0;
            }

            listeners.Add(id, socket);
        }

        _ = AcceptAsync(socket);
        return id;
    }

    public int GetListenerPort(uint listener)
    {
        lock (gate)
            return listeners.TryGetValue(listener, out Socket? socket) ? ((IPEndPoint)socket.LocalEndPoint!).Port : 0;
    }

    /// <summary>Takes the bytes over and returns at once; true does not mean that they arrived.</summary>
    public bool Send(uint connection, ReadOnlySpan<byte> message)
    {
        if (message.Length is 0 or > MaxMessageLength)
            return false;
        return Find(connection)?.Send(message) ?? false;
    }

    /// <summary>Closes a connection or listener; its waiting events are dropped, what was sent still leaves.</summary>
    public void Disconnect(uint connection)
    {
        Connection? closed;
        lock (gate)
        {
            if (listeners.Remove(connection, out Socket? listener))
                listener.Dispose();
            if (!connections.Remove(connection, out closed))
                return;
        }

        closing.RemoveAll(task => task.IsCompleted);
        closing.Add(CloseAsync(closed));
    }

    public string? GetPeerName(uint connection) =>
        Find(connection) is { IsConnected: true } found ? found.Peer?.ToString() : null;

    internal void Enqueue(in NetworkEvent next)
    {
        lock (gate)
        {
            if (next.Connection.IsAbandoned)
                next.Message.Block?.Release();
            else
                events.Enqueue(next);
        }
    }

    static TimeSpan ToTime(ulong milliseconds) =>
        milliseconds == 0 ? defaultTimeout : TimeSpan.FromMilliseconds(Math.Min(milliseconds, int.MaxValue));

    static uint NextId() => (uint)Interlocked.Increment(ref lastId);

    Connection? Find(uint id)
    {
        lock (gate)
            return connections.GetValueOrDefault(id);
    }

    Connection? Add()
    {
        lock (gate)
        {
            if (!isStarted || !Room.Enter())
                return null;
            var connection = new Connection(this, NextId());
            connections.Add(connection.Id, connection);
            return connection;
        }
    }

    async Task CloseAsync(Connection connection)
    {
        await connection.CloseAsync().ConfigureAwait(false);
        Room.Leave();
    }

    async Task OpenAsync(
        Connection connection, Func<CancellationToken, Task<IPAddress[]>> resolve, ushort port, ulong timeout)
    {
        var success = await connection.OpenAsync(resolve, port, ToTime(timeout)).ConfigureAwait(false);
        Enqueue(new NetworkEvent(NetworkEventKind.Connected, connection));
        if (success)
            connection.StartReading();
    }

    async Task AcceptAsync(Socket listener)
    {
        while (true)
        {
            try
            {
                var socket = await listener.AcceptAsync().ConfigureAwait(false);
                var connection = Add();
                if (connection == null)
                    socket.Dispose();
                if (connection?.Attach(socket) != true)
                    continue;
                Enqueue(new NetworkEvent(NetworkEventKind.Accepted, connection));
                connection.StartReading();
            }
            catch (Exception e) when (e is ObjectDisposedException or SocketException
                { SocketErrorCode: SocketError.OperationAborted })
            {
                return;
            }
            catch (SocketException)
            {
                // The peer went away again, or the process has no more files: both pass.
                await Task.Delay(50).ConfigureAwait(false);
            }
        }
    }

    bool TryTakeEvent(out NetworkEvent next)
    {
        lock (gate)
        {
            while (events.TryDequeue(out next))
            {
                next.Connection.Consumed(next.Message);
                if (!next.Connection.IsAbandoned)
                {
                    if ((next.Kind == NetworkEventKind.Disconnected || !next.Connection.IsConnected)
                        && connections.Remove(next.Connection.Id))
                        Room.Leave();
                    return true;
                }

                next.Message.Block?.Release();
            }

            return false;
        }
    }

    void Deliver(in NetworkEvent next)
    {
        var id = next.Connection.Id;
        switch (next.Kind)
        {
            case NetworkEventKind.Accepted:
                Accepted?.Invoke(id);
                break;
            case NetworkEventKind.Connected:
                var peer = next.Connection.Peer;
                Connected?.Invoke(next.Connection.IsConnected, Handle, id, ToNumber(peer), (ushort)(peer?.Port ?? 0));
                break;
            case NetworkEventKind.Received:
                Received?.Invoke(id, next.Message.Bytes);
                break;
            case NetworkEventKind.Disconnected:
                Disconnected?.Invoke(id);
                break;
        }
    }

    static uint ToNumber(IPEndPoint? peer) => peer is { AddressFamily: AddressFamily.InterNetwork }
        ? BinaryPrimitives.ReadUInt32LittleEndian(peer.Address.GetAddressBytes())
        : 0;
}
