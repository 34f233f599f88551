using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Streams log lines to a listener: for each a 32-bit length, lowest byte first, and the text in UTF-8. Every
/// connection begins with a line that names the platform. Lines wait while there is no connection, up to a limit.
/// After a broken connection the lines of its last second are sent again, since nobody knows which of them were read.
/// </summary>
internal sealed class RemoteLogClient
{
    const int FrameLength = 8192;
    const int MaxWaitingCharacters = 4 << 20;
    const int SendTimeout = 10_000;
    const int FirstPause = 250;
    const int LongestPause = 8_000;
    const int Unconfirmed = 1_000;
    const int ResetDelay = 100;

    // Guards the fields up to the worker. Nothing is logged while it is held: logging comes back here.
    readonly object gate = new();
    readonly Queue<string> waiting = [];
    int waitingCharacters;
    IPEndPoint? listener;
    bool listenerChanged;
    Thread? worker;

    // Only the worker touches these.
    readonly Queue<(string Text, long Time)> sent = [];
    readonly Queue<string> again = [];
    readonly byte[] frame = new byte[FrameLength];

    public static RemoteLogClient Current => ClientParts.Of<RemoteLogClient>();

    public void Connect(string address, int port)
    {
        if (!IPAddress.TryParse(address, out var parsed) || port is < 1 or > IPEndPoint.MaxPort)
        {
            ClientLog.WarnLocally($"Remote log: '{address}:{port}' is no address.");
            return;
        }

        lock (gate)
        {
            listener = new IPEndPoint(parsed, port);
            listenerChanged = true;
            if (worker == null)
            {
                worker = new Thread(Work) { IsBackground = true, Name = "Remote log" };
                worker.Start();
            }

            Monitor.Pulse(gate);
        }
    }

    /// <summary>When the room is used up, the oldest lines go.</summary>
    public void Enqueue(LogKind kind, string? text)
    {
        var line = $"{kind}: {text}";
        lock (gate)
        {
            waiting.Enqueue(line);
            waitingCharacters += line.Length;
            while (waitingCharacters > MaxWaitingCharacters && waiting.Count > 1)
                waitingCharacters -= waiting.Dequeue().Length;
            Monitor.Pulse(gate);
        }
    }

    void Work()
    {
        var pause = FirstPause;
        var reported = false;
        while (true)
        {
            WaitForLine();
            try
            {
                using var socket = Open();
                (pause, reported) = (FirstPause, false);
                SendLines(socket);
            }
            catch (Exception exception) when (exception is SocketException or OperationCanceledException)
            {
                SendLastLinesAgain();
                if (!reported)
                    ClientLog.WarnLocally($"Remote log: {exception.Message}");
                reported = true;
            }

            // Lines pile up meanwhile and share the next connection.
            Thread.Sleep(pause);
            pause = Math.Min(2 * pause, LongestPause);
        }
    }

    Socket Open()
    {
        IPEndPoint target;
        lock (gate)
        {
            target = listener!;
            listenerChanged = false;
        }

        var socket = new Socket(target.AddressFamily, SocketType.Stream, ProtocolType.Tcp)
        {
            NoDelay = true,
            SendTimeout = SendTimeout,
        };
        try
        {
            using var limit = new CancellationTokenSource(SendTimeout);
            socket.ConnectAsync(target, limit.Token).AsTask().GetAwaiter().GetResult();
            Send(socket, $"Platform: {Application.Platform}");
            return socket;
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    /// <summary>Until the listener closes the connection or another one is named.</summary>
    void SendLines(Socket socket)
    {
        while (WaitForLine() && !IsClosed(socket))
        {
            var line = TakeLine();
            var now = Environment.TickCount64;
            while (sent.TryPeek(out var oldest) && oldest.Time < now - Unconfirmed)
                sent.Dequeue();
            sent.Enqueue((line, now));
            Send(socket, line);
        }

        sent.Clear();
    }

    bool WaitForLine()
    {
        lock (gate)
        {
            while (!listenerChanged && waiting.Count == 0 && again.Count == 0)
                Monitor.Wait(gate);
            return !listenerChanged;
        }
    }

    string TakeLine()
    {
        if (again.TryDequeue(out var line))
            return line;
        lock (gate)
        {
            line = waiting.Dequeue();
            waitingCharacters -= line.Length;
            return line;
        }
    }

    void SendLastLinesAgain()
    {
        var rest = again.ToArray();
        again.Clear();
        foreach (var (line, _) in sent)
            again.Enqueue(line);
        foreach (var line in rest)
            again.Enqueue(line);
        sent.Clear();
    }

    /// <summary>
    /// A listener that left says so before the next line is lost on it. Raises an exception when it left lines unread.
    /// </summary>
    static bool IsClosed(Socket socket)
    {
        Span<byte> ignored = stackalloc byte[256];
        while (socket.Poll(0, SelectMode.SelectRead))
        {
            if (socket.Receive(ignored) > 0)
                continue;
            // The news that lines lay unread follows the end of the connection.
            Thread.Sleep(ResetDelay);
            var error = (int)socket.GetSocketOption(SocketOptionLevel.Socket, SocketOptionName.Error)!;
            return error == 0 ? true : throw new SocketException(error);
        }

        return false;
    }

    /// <summary>A text too long for one frame goes on in the next.</summary>
    void Send(Socket socket, string text)
    {
        var encoder = Encoding.UTF8.GetEncoder();
        var rest = text.AsSpan();
        while (!rest.IsEmpty)
        {
            encoder.Convert(rest, frame.AsSpan(4), flush: true, out var taken, out var length, out _);
            rest = rest[taken..];
            BinaryPrimitives.WriteInt32LittleEndian(frame, length);
            for (var start = 0; start < length + 4;)
                start += socket.Send(frame.AsSpan(start, length + 4 - start));
        }
    }
}
