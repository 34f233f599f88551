namespace Kelmo.Server;

/// <summary>One connected client; it has a name once it has logged in.</summary>
public sealed class GameSession(uint connection)
{
    public uint Connection => connection;

    public string? Name { get; internal set; }

    public bool IsEncrypted { get; internal set; }
}
