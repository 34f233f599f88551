/*
 * Listens on a Unix socket at a given path and passes each line received to the send callback. The
 * constructor binds the socket and starts Accept in the background, which starts a Read for each
 * connection. The callback therefore runs on pool threads, possibly several at once. Dispose ends
 * the accepting and removes the socket's file.
 */
using System.Net.Sockets;

namespace Kelmo.Desktop;

/// <summary>A local socket whose lines are messages to the client.</summary>
internal sealed class ControlSocket : IDisposable
{
    readonly Socket listener = new(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
    readonly string path;
    readonly Action<string, string?> send;

    public ControlSocket(string path, Action<string, string?> send)
    {
        (this.path, this.send) = (path, send);
        // Binding fails where a file exists already, such as one left by a run that was cut short.
        File.Delete(path);
        listener.Bind(new UnixDomainSocketEndPoint(path));
        // Set before Listen, so no one can connect until only the owner has access. Windows does
        // not support these modes.
        if (!OperatingSystem.IsWindows())
            File.SetUnixFileMode(path, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        listener.Listen();
        Task.Run(Accept);
    }

    public void Dispose()
    {
        listener.Dispose();
        File.Delete(path);
    }

    async Task Accept()
    {
        try
        {
            // Read is not awaited, so one open connection does not keep others waiting.
            while (true)
                _ = Read(await listener.AcceptAsync());
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException)
        {
            // The program ends.
        }
    }

    async Task Read(Socket socket)
    {
        using var reader = new StreamReader(new NetworkStream(socket, ownsSocket: true));
        while (await reader.ReadLineAsync() is { } line)
        {
            // "Name a b" sends "Name" and "a b"; "Name" alone sends null as its text, and "Name "
            // an empty one.
            var end = line.IndexOf(' ');
            send(end < 0 ? line : line[..end], end < 0 ? null : line[(end + 1)..]);
        }
    }
}
