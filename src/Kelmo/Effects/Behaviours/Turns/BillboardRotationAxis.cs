namespace Kelmo;

/// <summary>The axis about which a picture turns, its own.</summary>
public enum BillboardRotationAxis
{
    X = 0,
    Y = 1,
    Z = 2,
}
