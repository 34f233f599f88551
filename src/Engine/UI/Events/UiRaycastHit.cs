using System.Globalization;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>An object under a pointer, and what it was found by.</summary>
public struct UiRaycastHit
{
    public UiRaycaster? Raycaster;
    public float Distance;

    /// <summary>Place among all hits of the pointer.</summary>
    public float Index;

    /// <summary>Drawing order within the canvas.</summary>
    public int Depth;
    public int SortingLayer;
    public int SortingOrder;
    public Vector3 WorldPosition;
    public Vector3 WorldNormal;
    public Vector2 ScreenPosition;
    public SceneObject? SceneObject;

    public readonly bool IsValid => Raycaster != null && SceneObject != null;

    public void Clear() => this = new UiRaycastHit { WorldNormal = Vector3.UnitY };

    public readonly string Describe() => IsValid
        ? string.Create(
            CultureInfo.InvariantCulture,
            $"{SceneObject!.Name} at {ScreenPosition}, distance {Distance}, depth {Depth}, "
            + $"layer {SortingLayer}, order {SortingOrder}")
        : "nothing";
}
