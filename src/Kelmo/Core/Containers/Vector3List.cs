/*
 * Appends points to a FastList of Vector3, given whole or as coordinates; each override ends in
 * Add.
 */
using System.Numerics;

namespace Kelmo;

/// <summary>Takes points without z as lying at z 0.</summary>
public sealed class Vector3List : FastList<Vector3>
{
    public override void AddXyzRef(in float x, in float y, in float z) => Add(new Vector3(x, y, z));

    public override void AddRef(in Vector3 item) => Add(item);

    public override void AddXyz(float x, float y, float z) => Add(new Vector3(x, y, z));

    public override void AddXyRef(in float x, in float y) => Add(new Vector3(x, y, 0));

    /// <summary>
    /// Coordinates 2 and 5 are stored as (2, 5, 0).
    /// </summary>
    public override void AddXy(float x, float y) => Add(new Vector3(x, y, 0));
}
