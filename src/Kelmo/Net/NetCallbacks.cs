using System.Net;

namespace Kelmo;

/// <summary>Hands the events of all connections on to the scripts. An error in a script ends only that event.</summary>
internal static class NetCallbacks
{
    /// <summary>Takes the id of a message that the codec holds ready, and its connection.</summary>
    public static Action<int, int>? Receiver { get; set; }

    public static void OnAccept(uint connection) => ClientLog.Info("Network: connection {0} accepted", connection);

    public static void OnConnect(bool success, int manager, uint connection, uint address, ushort port)
    {
        ClientLog.Info(
            "Network: connected {0}, manager {1}, connection {2}, {3}:{4}",
            success, manager, connection, new IPAddress(address), port);
    }

    public static void OnDisconnect(uint connection) => ClientLog.Info("Network: connection {0} closed", connection);

    public static void OnReceive(uint connection, Span<byte> message)
    {
        if (!MessageCodec.Receive(message))
            return;
        try
        {
            Receiver?.Invoke(MessageCodec.mMsgId, (int)connection);
        }
        catch (Exception e)
        {
            ClientLog.Error("Message {0} failed: {1}", MessageCodec.mMsgId, e);
        }
    }
}
