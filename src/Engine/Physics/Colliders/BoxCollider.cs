/*
 * Describes a box by centre and size in the object's space. Setting either marks the collider as
 * old, and MakePart builds the box with the scale applied.
 */
using System.Numerics;

namespace Kelmo.Engine;

public class BoxCollider : Collider
{
    Vector3 centre;
    Vector3 size = Vector3.One;

    /// <summary>In the object's space, as the size.</summary>
    [Stored]
    public Vector3 Centre
    {
        get => centre;
        set
        {
            centre = Maths.Finite(value);
            MarkOld();
        }
    }

    [Stored]
    public Vector3 Size
    {
        get => size;
        set
        {
            size = Maths.Finite(value);
            MarkOld();
        }
    }

    internal override Vector3 Origin => centre;

    private protected override Bounds LocalBounds => new(centre, Vector3.Abs(size));

    internal override IColliderPart MakePart(Vector3 scale)
    {
        // The part takes half sizes without sign: (2, -4, 6) at scale 1 becomes (1, 2, 3).
        var part = new BoxPart(this, Vector3.Abs(size * scale) / 2);
        part.Put(centre * scale, Quaternion.Identity);
        return part;
    }
}
