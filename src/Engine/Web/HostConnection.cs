using System.Net;
using System.Net.Sockets;

namespace Kelmo.Engine;

/// <summary>
/// Connects to a host by the address that answers first: where a network loses what goes to one of them, the others still
/// lead there.
/// </summary>
public static class HostConnection
{
    /// <summary>For so long an address is waited for before the next one is tried beside it.</summary>
    static readonly TimeSpan HeadStart = TimeSpan.FromMilliseconds(300);

    /// <param name="prepare">For each socket before it connects.</param>
    public static async Task<Socket> Open(
        IPAddress[] addresses, int port, CancellationToken stop, Action<Socket>? prepare = null)
    {
        using var race = CancellationTokenSource.CreateLinkedTokenSource(stop);
        var first = new TaskCompletionSource<Socket>(TaskCreationOptions.RunContinuationsAsynchronously);
        var failure = new SocketException((int)SocketError.HostNotFound);
        var attempts = new List<Task>();
        foreach (var address in addresses)
        {
            attempts.Add(Try(address));
            await Task.WhenAny(first.Task, attempts[^1], Task.Delay(HeadStart, race.Token)).ConfigureAwait(false);
            if (first.Task.IsCompleted)
                break;
        }

        await Task.WhenAny(first.Task, Task.WhenAll(attempts)).ConfigureAwait(false);
        race.Cancel();
        if (first.Task.IsCompleted)
            return first.Task.Result;
        stop.ThrowIfCancellationRequested();
        throw failure;

        async Task Try(IPAddress address)
        {
            Socket? socket = null;
            try
            {
                socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
                prepare?.Invoke(socket);
                await socket.ConnectAsync(address, port, race.Token).ConfigureAwait(false);
                if (first.TrySetResult(socket))
                    return;
            }
            catch (SocketException e)
            {
                failure = e;
            }
            catch (OperationCanceledException)
            {
                // Another one was faster, or nobody waits any more.
            }

            socket?.Dispose();
        }
    }
}
