using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets players turn an object that has a collider, by dragging it.</summary>
public sealed class ModelDragRotate : ScriptComponent
{
    /// <summary>Degrees for ten pixels.</summary>
    public float rotationSpeed = 3;

    /// <summary>Upwards and downwards, too.</summary>
    public bool isRotateYAxis;

    protected override void OnPointerDrag()
    {
        Transform.Rotate(-Vector3.UnitY, Input.Axis("Pointer X") * rotationSpeed, Space.Self);
        if (isRotateYAxis)
            Transform.Rotate(Vector3.UnitX, Input.Axis("Pointer Y") * rotationSpeed, Space.Self);
    }
}
