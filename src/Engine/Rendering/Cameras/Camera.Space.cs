using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Matrices, and the way between the world, the viewport (0 to 1) and the screen (pixels). z is the distance.</summary>
public sealed partial class Camera
{
    float? aspect;
    Matrix? view;
    Matrix? projection;
    Matrix? culling;
    Vector3 lastPosition;
    Matrix lastViewProjection = Matrix.Identity;
    int lastFrame;

    /// <summary>Metres a second between the last two frames that it drew.</summary>
    public Vector3 Velocity { get; private set; }

    /// <summary>Width through height. Follows the target until it is set.</summary>
    public float Aspect
    {
        get
        {
            if (aspect is { } chosen)
                return chosen;
            var rect = PixelRect;
            return rect.Width > 0 && rect.Height > 0 ? rect.Width / rect.Height : 1;
        }
        set => aspect = value;
    }

    /// <summary>Follows the transform until it is set. The camera looks along -z in its own space.</summary>
    public Matrix4x4 WorldToCameraMatrix
    {
        get => view ?? Maths.ViewOf(Transform.Position, Transform.Rotation);
        set => view = value;
    }

    /// <summary>From the world to the picture, as it was when the camera drew the frame before.</summary>
    public Matrix4x4 PreviousViewProjectionMatrix { get; private set; } = Matrix.Identity;

    public Matrix4x4 CameraToWorldMatrix => Matrix4x4.InverseOf(WorldToCameraMatrix);

    /// <summary>Follows the settings until it is set. Depth runs from -1 to 1.</summary>
    public Matrix4x4 ProjectionMatrix
    {
        get => projection ?? OwnProjection;
        set => projection = value;
    }

    public Matrix4x4 UnjitteredProjectionMatrix
    {
        get => ProjectionMatrix;
        set => ProjectionMatrix = value;
    }

    /// <summary>What lies outside is not drawn. Follows view and projection until it is set.</summary>
    public Matrix4x4 CullingMatrix
    {
        get => culling ?? Matrix4x4.Multiply(ProjectionMatrix, WorldToCameraMatrix);
        set => culling = value;
    }

    Matrix OwnProjection
    {
        get
        {
            if (!Orthographic)
                return Maths.Perspective(FieldOfView, Aspect, NearClip, FarClip);
            var (width, height) = (OrthographicSize * Aspect, OrthographicSize);
            return Maths.Orthographic(-width, width, -height, height, NearClip, FarClip);
        }
    }

    public void ResetAspect() => aspect = null;

    public void ResetCullingMatrix() => culling = null;

    public void ResetWorldToCameraMatrix() => view = null;

    public void ResetProjectionMatrix() => projection = null;

    /// <summary>The projection with its near plane moved to the given one, in camera space: for mirrors and water.</summary>
    public Matrix4x4 ObliqueMatrix(Vector4 plane)
    {
        var matrix = ProjectionMatrix;
        var corner = Matrix4x4.Multiply(matrix.Inverse, new Vector4(Math.Sign(plane.X), Math.Sign(plane.Y), 1, 1));
        var scaled = plane * (2 / Vector4.Dot(plane, corner));
        matrix.SetRow(2, scaled - matrix.GetRow(3));
        return matrix;
    }

    public Vector3 WorldToScreen(Vector3 point, Eye eye = Eye.Mono) => ViewportToScreen(WorldToViewport(point, eye));

    public Vector3 WorldToViewport(Vector3 point, Eye eye = Eye.Mono)
    {
        var seen = Vector3.Transform(point, WorldToCameraMatrix);
        var clip = Vector4.Transform(seen, ProjectionMatrix);
        return new Vector3(clip.X / clip.W * 0.5f + 0.5f, clip.Y / clip.W * 0.5f + 0.5f, -seen.Z);
    }

    public Vector3 ViewportToWorld(Vector3 point, Eye eye = Eye.Mono) =>
        Vector3.Transform(ViewportToCamera(point), CameraToWorldMatrix);

    public Vector3 ScreenToWorld(Vector3 point, Eye eye = Eye.Mono) => ViewportToWorld(ScreenToViewport(point), eye);

    public Vector3 ScreenToViewport(Vector3 point)
    {
        var rect = PixelRect;
        return new Vector3((point.X - rect.X) / rect.Width, (point.Y - rect.Y) / rect.Height, point.Z);
    }

    public Vector3 ViewportToScreen(Vector3 point)
    {
        var rect = PixelRect;
        return new Vector3(rect.X + point.X * rect.Width, rect.Y + point.Y * rect.Height, point.Z);
    }

    /// <summary>Starts on the near plane.</summary>
    public Ray ViewportToRay(Vector3 point, Eye eye = Eye.Mono)
    {
        var start = ViewportToWorld(point with { Z = NearClip }, eye);
        return new Ray(start, ViewportToWorld(point with { Z = NearClip + 1 }, eye) - start);
    }

    public Ray ScreenToRay(Vector3 point, Eye eye = Eye.Mono) => ViewportToRay(ScreenToViewport(point), eye);

    /// <summary>Bottom left, top left, top right, bottom right, in the space of the camera's transform.</summary>
    public void FrustumCorners(Rect viewport, float distance, Eye eye, Vector3[] into)
    {
        ReadOnlySpan<Vector2> corners =
        [
            new(viewport.X, viewport.Y), new(viewport.X, viewport.MaxY),
            new(viewport.MaxX, viewport.MaxY), new(viewport.MaxX, viewport.Y),
        ];
        for (var i = 0; i < Math.Min(corners.Length, into.Length); i++)
            into[i] = ViewportToCamera(new Vector3(corners[i], distance)) * new Vector3(1, 1, -1);
    }

    void NoteMove(Vector3 position, in Matrix viewProjection)
    {
        var clock = Runtime.Current.Clock;
        if (lastFrame == clock.FrameCount)
            return;
        Velocity = lastFrame > 0 && clock.FrameTime > 0 ? (position - lastPosition) / (float)clock.FrameTime : Vector3.Zero;
        PreviousViewProjectionMatrix = lastFrame > 0 ? lastViewProjection : viewProjection;
        (lastPosition, lastViewProjection, lastFrame) = (position, viewProjection, clock.FrameCount);
    }

    /// <summary>What the camera sees, as shaders want to know it.</summary>
    internal void Write(ref CameraValues values)
    {
        values.View = WorldToCameraMatrix;
        values.Projection = ProjectionMatrix;
        values.ViewProjection = values.View * values.Projection;
        values.Position = new Vector4(Maths.Invert(values.View).Translation, Orthographic ? 1 : 0);
        values.Planes = new Vector4(NearClip, FarClip, 1 / NearClip, 1 / FarClip);
    }

    /// <summary>Hands the view to a draw, once the callbacks have had their say.</summary>
    internal void Describe(CameraDraw draw, CameraValues values)
    {
        Write(ref values);
        NoteMove(new Vector3(values.Position.X, values.Position.Y, values.Position.Z), values.ViewProjection);
        draw.SetView(values, culling ?? values.ViewProjection);
        Choose(draw);
        (draw.Replacement, draw.ReplacementTag) = (replacement.OrNull(), replacementTag);
    }

    /// <summary>Tells a draw which layers are seen, and how far.</summary>
    internal void Choose(CameraDraw draw)
    {
        draw.CullingMask = CullingMask;
        draw.LayerDistances = layerCullDistances.AsSpan().ContainsAnyExcept(0) ? layerCullDistances : null;
        draw.LayersAreSpheres = SphericalLayerCull;
    }

    /// <summary>Solves the projection for a point at a known distance.</summary>
    Vector3 ViewportToCamera(Vector3 point)
    {
        Matrix matrix = ProjectionMatrix;
        var z = -point.Z;
        var w = matrix.M34 * z + matrix.M44;
        return new Vector3(
            ((point.X * 2 - 1) * w - matrix.M31 * z - matrix.M41) / matrix.M11,
            ((point.Y * 2 - 1) * w - matrix.M32 * z - matrix.M42) / matrix.M22,
            z);
    }
}
