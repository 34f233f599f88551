/*
 * Fills a FastList of Vector2 from whole vectors or loose coordinates; each override ends in Add.
 */
using System.Numerics;

namespace Kelmo;

public sealed class Vector2List : FastList<Vector2>
{
    public override void AddRef(in Vector2 item) => Add(item);

    public override void AddXyRef(in float x, in float y) => Add(new Vector2(x, y));

    public override void AddXy(float x, float y) => Add(new Vector2(x, y));
}
