using System.Buffers;
using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// One TCP connection of a <see cref="ConnectionManager"/>, from the first attempt to the closed socket.
/// Sending only appends; one work item at a time writes what has gathered.
/// </summary>
internal sealed class Connection(ConnectionManager manager, uint id) : IThreadPoolWorkItem
{
    const int MaxWaitingBytes = 8 << 20;
    const int MaxUnsentBytes = 64 << 20;
    const int SmallestSendBuffer = 4 << 10;

    readonly Lock sendLock = new();
    readonly CancellationTokenSource attempt = new();
    Socket? socket;
    Task reading = Task.CompletedTask;
    byte[] unsent = [];
    byte[] beingSent = [];
    int unsentCount;
    int sendingCount;
    bool isWriting;
    bool takesNoMore;
    int waitingBytes;
    volatile bool isAbandoned;

    public uint Id => id;

    /// <summary>The address connected, before that one of those tried.</summary>
    public IPEndPoint? Peer { get; private set; }

    public bool IsConnected { get; private set; }

    /// <summary>Closed on this side: what still waits of it is void.</summary>
    public bool IsAbandoned => isAbandoned;

    public async Task<bool> OpenAsync(Func<CancellationToken, Task<IPAddress[]>> resolve, int port, TimeSpan timeout)
    {
        var cancelled = attempt.Token;
        attempt.CancelAfter(timeout);
        try
        {
            var addresses = await resolve(cancelled).ConfigureAwait(false);
            Peer = addresses is [.., var last] ? new IPEndPoint(last, port) : null;
            return Attach(await HostConnection.Open(addresses, port, cancelled).ConfigureAwait(false));
        }
        catch (Exception e) when (e is SocketException or OperationCanceledException or ArgumentException)
        {
            // No such host, or no answer from the name server in time: the same as nobody answering there.
            return false;
        }
        finally
        {
            attempt.CancelAfter(Timeout.InfiniteTimeSpan);
        }
    }

    /// <summary>False when the connection was closed here before it came up.</summary>
    public bool Attach(Socket connected)
    {
        connected.NoDelay = true;
        lock (sendLock)
        {
            if (takesNoMore)
            {
                connected.Dispose();
                return false;
            }

            Peer = (IPEndPoint?)connected.RemoteEndPoint;
            socket = connected;
            IsConnected = true;
            return true;
        }
    }

    public void StartReading()
    {
        lock (sendLock)
        {
            if (!takesNoMore)
                reading = Task.Run(() => ReadAsync(socket!));
        }
    }

    public bool Send(ReadOnlySpan<byte> message)
    {
        lock (sendLock)
        {
            var end = unsentCount + MessageStream.PrefixLength + message.Length;
            if (!IsConnected || takesNoMore || end > MaxUnsentBytes || !manager.Room.Take(end - unsentCount))
                return false;

            if (end > unsent.Length)
                GrowUnsent(end);
            BinaryPrimitives.WriteInt32LittleEndian(unsent.AsSpan(unsentCount), message.Length);
            message.CopyTo(unsent.AsSpan(unsentCount + MessageStream.PrefixLength));
            unsentCount = end;
            StartWriting();
            return true;
        }
    }

    /// <summary>Sends what still waits, says goodbye, and closes when its manager's time is over.</summary>
    public async Task CloseAsync()
    {
        isAbandoned = true;
        Task lastRead;
        lock (sendLock)
        {
            takesNoMore = true;
            if (IsConnected)
                StartWriting();
            lastRead = reading;
        }

        attempt.Cancel();
        await Task.WhenAny(lastRead, Task.Delay(manager.CloseTime)).ConfigureAwait(false);
        socket?.Dispose();
    }

    /// <summary>A message that waited in the queue has been dealt with.</summary>
    public void Consumed(in ReceivedMessage message) => Interlocked.Add(ref waitingBytes, -message.Cost);

    void IThreadPoolWorkItem.Execute() => _ = WriteAsync();

    void StartWriting()
    {
        if (isWriting)
            return;
        isWriting = true;
        ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
    }

    async Task WriteAsync()
    {
        try
        {
            for (var bytes = TakeUnsent(); !bytes.IsEmpty; bytes = TakeUnsent())
            {
                while (!bytes.IsEmpty)
                    bytes = bytes[await socket!.SendAsync(bytes).ConfigureAwait(false)..];
            }
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            // The reader sees the end of the connection too and reports it.
            lock (sendLock)
            {
                takesNoMore = true;
                manager.Room.Return(sendingCount + unsentCount);
            }
        }
    }

    ReadOnlyMemory<byte> TakeUnsent()
    {
        lock (sendLock)
        {
            ArrayPool<byte>.Shared.Return(beingSent);
            manager.Room.Return(sendingCount);
            var taken = unsent.AsMemory(0, unsentCount);
            (beingSent, sendingCount) = (unsent, unsentCount);
            (unsent, unsentCount) = ([], 0);
            isWriting = taken.Length > 0;
            if (!isWriting && takesNoMore)
                socket!.Shutdown(SocketShutdown.Send);
            return taken;
        }
    }

    void GrowUnsent(int size)
    {
        var larger = ArrayPool<byte>.Shared.Rent(Math.Max(Math.Max(size, SmallestSendBuffer), 2 * unsent.Length));
        unsent.AsSpan(0, unsentCount).CopyTo(larger);
        ArrayPool<byte>.Shared.Return(unsent);
        unsent = larger;
    }

    async Task ReadAsync(Socket source)
    {
        using var stream = new MessageStream();
        try
        {
            while (!stream.IsBroken)
            {
                var count = await source.ReceiveAsync(stream.GetFreeBytes()).ConfigureAwait(false);
                if (count == 0)
                    break;
                stream.Advance(count);
                while (stream.TryTake(out var message))
                {
                    Interlocked.Add(ref waitingBytes, message.Cost);
                    manager.Enqueue(new NetworkEvent(NetworkEventKind.Received, this, message));
                }

                while (Volatile.Read(ref waitingBytes) >= MaxWaitingBytes && !isAbandoned)
                    await Task.Delay(10).ConfigureAwait(false);
            }
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            // A connection that breaks ends like one that the peer closed.
        }

        lock (sendLock)
            takesNoMore = true;
        source.Dispose();
        manager.Enqueue(new NetworkEvent(NetworkEventKind.Disconnected, this));
    }
}
