/*
 * Ties an event's kind to its connection; without a message, Block is null.
 */
namespace Kelmo;

internal enum NetworkEventKind
{
    Accepted,
    Connected,
    Received,
    Disconnected,
}

internal readonly record struct NetworkEvent(
    NetworkEventKind Kind, Connection Connection, ReceivedMessage Message = default);
