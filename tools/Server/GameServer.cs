using System.Collections.Concurrent;
using System.Net;
using System.Text;

namespace Kelmo.Server;

/// <summary>A handler reads its fields in order; one that is not there ends the session.</summary>
public delegate void GameMessageHandler(GameSession session, MessageReader fields);

/// <summary>
/// Connections, sessions and the message loop of a game. All callbacks run on the server's own thread. Accounts have no
/// passwords: of two sessions with one name the newer connection stays.
/// </summary>
public sealed class GameServer : IDisposable
{
    readonly ConnectionManager connections = new();
    readonly Dictionary<uint, GameSession> sessions = [];
    readonly ConcurrentDictionary<int, GameMessageHandler> handlers = [];
    readonly byte[] outgoing = new byte[ConnectionManager.MaxMessageLength];
    readonly byte[] cipherText = new byte[ConnectionManager.MaxMessageLength];
    readonly Thread loop;
    volatile bool isStopping;

    public GameServer(int port)
    {
        connections.Accepted = id => sessions.Add(id, new GameSession(id));
        connections.Received = Receive;
        connections.Disconnected = id => End(sessions[id], "gone");
        connections.Start();
        var listener = connections.Listen(IPAddress.Loopback, (ushort)port, backlog: 128);
        if (listener == 0)
        {
            connections.Stop();
            throw new IOException($"Port {port} is taken.");
        }

        Port = connections.GetListenerPort(listener);

        Handle((int)GameMessage.Login, LogIn);
        Handle((int)GameMessage.KeepAlive, (_, _) => { });
        Handle((int)GameMessage.Echo, (session, fields) => Send(session, fields.Message));
        Handle((int)GameMessage.Encrypt, (session, fields) => session.IsEncrypted = fields.Read<byte>() != 0);
        loop = new Thread(Run) { IsBackground = true, Name = "game server" };
    }

    public int Port { get; }

    /// <summary>Hears of sessions that begin and end, and of what went wrong in them.</summary>
    public Action<GameSession, string>? Noted { get; set; }

    /// <summary>Somebody has logged in and knows it.</summary>
    public Action<GameSession>? Joined { get; set; }

    /// <summary>Somebody who had logged in is gone.</summary>
    public Action<GameSession>? Left { get; set; }

    /// <summary>Many times a second.</summary>
    public Action? Ticked { get; set; }

    /// <summary>Sees every message before its handler.</summary>
    public Action<GameSession, int>? Arrived { get; set; }

    /// <summary>At any time; a later handler takes the place of the one before.</summary>
    public void Handle(int message, GameMessageHandler handler) => handlers[message] = handler;

    public void Start() => loop.Start();

    public void Dispose()
    {
        isStopping = true;
        if (loop.IsAlive)
            loop.Join();
        connections.Stop();
    }

    /// <summary>The buffer for the next message; what it held before is gone.</summary>
    public MessageWriter Begin(int message)
    {
        var writer = new MessageWriter(outgoing);
        writer.Write(message);
        return writer;
    }

    public void Send(GameSession session, ReadOnlySpan<byte> message)
    {
        if (session.IsEncrypted)
            message = cipherText.AsSpan(0, MessageCipher.Encrypt(message, cipherText));
        connections.Send(session.Connection, message);
    }

    void Run()
    {
        string? trouble = null;
        while (!isStopping)
        {
            try
            {
                connections.Update();
                Ticked?.Invoke();
            }
            catch (Exception exception)
            {
                // Most come again with each tick.
                var next = exception.ToString();
                if (next != trouble)
                    Console.Error.WriteLine($"The server goes on after a mistake of its own: {next}");
                trouble = next;
            }

            Thread.Sleep(1);
        }
    }

    void Receive(uint connection, Span<byte> message)
    {
        var session = sessions[connection];
        try
        {
            if (session.IsEncrypted)
                message = message[..MessageCipher.Decrypt(message)];
            var fields = new MessageReader(message);
            var id = fields.Read<int>();
            Arrived?.Invoke(session, id);
            if (!handlers.TryGetValue(id, out var handler))
                Noted?.Invoke(session, $"sent the unknown message {id}");
            else if (session.Name == null && id > (int)GameMessage.Encrypt)
                Noted?.Invoke(session, $"sent message {id} before it logged in");
            else
                handler(session, fields);
        }
        catch (InvalidDataException exception)
        {
            Close(session, exception.Message);
        }
        catch (Exception exception)
        {
            Console.Error.WriteLine($"The session of {session.Name} ends by a mistake of the server: {exception}");
            Close(session, exception.Message);
        }
    }

    void LogIn(GameSession session, MessageReader fields)
    {
        var name = Encoding.UTF8.GetString(fields.ReadText(WorldFile.LongestName)).Trim();

        // Bytes that are no text become longer ones, which no message could carry on. After a pause, what a player has tried
        // meanwhile arrives at once, in any order.
        var isWelcome = name.Length > 0 && Encoding.UTF8.GetByteCount(name) <= WorldFile.LongestName
            && !sessions.Values.Any(other => other.Name == name && other.Connection > session.Connection);
        if (isWelcome)
        {
            if (sessions.Values.FirstOrDefault(other => other != session && other.Name == name) is { } former)
            {
                // Else it would come back at once.
                Answer(former, isWelcome: false);
                Close(former, "replaced");
            }

            session.Name = name;
            Noted?.Invoke(session, "logged in");
        }

        Answer(session, isWelcome);
        if (isWelcome)
            Joined?.Invoke(session);
    }

    void Answer(GameSession session, bool isWelcome)
    {
        var answer = Begin((int)GameMessage.Login);
        answer.Write(isWelcome ? (byte)1 : (byte)0);
        answer.Write(session.Connection);
        Send(session, answer.Message);
    }

    void Close(GameSession session, string reason)
    {
        connections.Disconnect(session.Connection);
        End(session, reason);
    }

    void End(GameSession session, string reason)
    {
        sessions.Remove(session.Connection);
        Noted?.Invoke(session, reason);
        if (session.Name != null)
            Left?.Invoke(session);
    }
}
