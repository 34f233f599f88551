/*
 * A growable colour list that also accepts appends by reference.
 */
using Kelmo.Engine;

namespace Kelmo;

public sealed class Colour32List : FastList<Colour32>
{
    /// <summary>
    /// The base version silently drops the item.
    /// </summary>
    public override void AddRef(in Colour32 item) => Add(item);
}
