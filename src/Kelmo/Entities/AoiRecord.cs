using System.Numerics;

namespace Kelmo;

/// <summary>One tracked object: a watcher, or a marker that watchers see.</summary>
internal sealed class AoiRecord(AoiType type, int id, Vector2 position, bool isWatcher)
{
    public readonly AoiType Type = type;
    public readonly int Id = id;
    public Vector2 Position = position;

    /// <summary>Where it last counted as moved.</summary>
    public Vector2 CountedPosition = position;

    public bool IsWatcher = isWatcher;
    public bool HasMoved = true;
    public bool IsRemoved;

    /// <summary>The one watcher that sees this marker.</summary>
    public AoiRecord? SeenBy;

    /// <summary>The markers that this watcher sees.</summary>
    public readonly List<AoiRecord> Seen = [];
}
