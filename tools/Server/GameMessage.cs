namespace Kelmo.Server;

/// <summary>The first word of every message between game and server.</summary>
public enum GameMessage
{
    /// <summary>
    /// To the server: name (s32). Back: 1 or 0 for refused (C), number of the session (I). Who is replaced is refused too.
    /// </summary>
    Login = 1,

    /// <summary>Nothing; it keeps the connection in use.</summary>
    KeepAlive = 2,

    /// <summary>Anything; it comes back unchanged.</summary>
    Echo = 3,

    /// <summary>To the server: 1 or 0 (C). All later messages, both ways, are encrypted or not.</summary>
    Encrypt = 4,

    /// <summary>Nothing. Back: the newest release of the game (I), and the MD5 of its list of files (s32).</summary>
    Release = 5,
}
