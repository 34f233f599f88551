using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Four lines each way that part a picture with a border into nine fields, from the lower left.</summary>
internal readonly struct ImageGrid(Rect rect, Vector4 border, Sprite sprite)
{
    readonly Vector4 x = new(rect.X, rect.X + border.X, rect.MaxX - border.Z, rect.MaxX);
    readonly Vector4 y = new(rect.Y, rect.Y + border.Y, rect.MaxY - border.W, rect.MaxY);
    readonly Vector4 outer = sprite.OuterUv;
    readonly Vector4 inner = sprite.InnerUv;

    public bool HasArea(int column, int row) => x[column + 1] > x[column] && y[row + 1] > y[row];

    public Vector2 Corner(int column, int row) => new(x[column], y[row]);

    public Vector2 Uv(int column, int row) => new(
        column switch { 0 => outer.X, 1 => inner.X, 2 => inner.Z, _ => outer.Z },
        row switch { 0 => outer.Y, 1 => inner.Y, 2 => inner.W, _ => outer.W });
}
