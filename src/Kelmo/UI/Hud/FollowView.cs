using System.Numerics;
using Kelmo.Engine;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo;

/// <summary>
/// The way from the world of one camera to the screen and into the space of a UI camera, within one frame.
/// </summary>
sealed class FollowView
{
    /// <summary>Outside the screen by half its size.</summary>
    static readonly Vector3 parked = new(-2, -2, 0);

    /// <summary>A point beside the camera would have no place at all.</summary>
    const float Nearest = 1e-6f;

    Camera? world;
    Camera? ui;
    Matrix toPicture;
    Matrix toUi;
    Vector3 scale;
    Vector3 offset;

    public int Frame { get; private set; } = -1;

    /// <summary>From the middle to the edges, in the units of the canvas.</summary>
    public Vector3 HalfCanvas { get; private set; }

    /// <summary>The camera shows its picture on a part of the screen only.</summary>
    bool IsPart => scale.X < 1 || scale.Y < 1;

    public bool IsOf(Camera worldCamera, Camera uiCamera, int frame) =>
        Frame == frame && ReferenceEquals(world, worldCamera) && ReferenceEquals(ui, uiCamera);

    public void Take(Camera worldCamera, Camera uiCamera, int frame)
    {
        (world, ui, Frame) = (worldCamera, uiCamera, frame);
        var area = world.ViewportRect;
        scale = new Vector3(area.Width, area.Height, 1);
        offset = new Vector3(area.X + area.MaxX - 1, area.Y + area.MaxY - 1, 0);
        toPicture = ViewProjection(world);
        Matrix fromScreen = Engine.Matrix4x4.InverseOf(ViewProjection(ui));
        toUi = toPicture * Matrix.CreateScale(scale) * Matrix.CreateTranslation(offset) * fromScreen;
        HalfCanvas = new Vector3(CanvasSize(ui.Aspect) / 2, 0);
    }

    /// <summary>
    /// From -1 to 1 across the screen. What the camera does not see goes on beyond the edge, unless that is another
    /// picture's place, or the point is behind the camera.
    /// </summary>
    public Vector3 ToScreen(Vector3 point)
    {
        var seen = Project(point, toPicture);
        if (!(Math.Abs(seen.Z) <= 1) || IsPart && (Math.Abs(seen.X) > 1 || Math.Abs(seen.Y) > 1))
            return parked;
        return (seen * scale + offset) with { Z = 0 };
    }

    public Vector3 ToUi(Vector3 point) => Project(point, toUi);

    static Matrix ViewProjection(Camera camera) => (Matrix)camera.WorldToCameraMatrix * (Matrix)camera.ProjectionMatrix;

    static Vector3 Project(Vector3 point, in Matrix matrix)
    {
        var result = Vector4.Transform(point, matrix);
        return new Vector3(result.X, result.Y, result.Z) / (Math.Abs(result.W) < Nearest ? Nearest : result.W);
    }

    /// <summary>The reference resolution, which scripts may change, made wider or higher to have the screen's shape.</summary>
    static Vector2 CanvasSize(float aspect)
    {
        var reference = UIRoot.Current.GetCanvasScaler().OrNull()?.ReferenceResolution ?? UIConstants.ReferenceResolution;
        return Vector2.Max(reference, new Vector2(reference.Y * aspect, reference.X / aspect));
    }
}
