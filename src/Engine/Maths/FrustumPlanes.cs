namespace Kelmo.Engine;

/// <summary>Edges of the near plane, and the distances of near and far plane.</summary>
public struct FrustumPlanes(float left, float right, float bottom, float top, float near, float far)
{
    public float Left = left;
    public float Right = right;
    public float Bottom = bottom;
    public float Top = top;
    public float Near = near;
    public float Far = far;
}
