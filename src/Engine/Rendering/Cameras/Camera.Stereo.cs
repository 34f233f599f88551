/*
 * Keeps optional view and projection matrices for each eye; while an eye has none of its own,
 * reading gives the camera's matrix as it is at that moment.
 */
namespace Kelmo.Engine;

/// <content>Values for two eyes are kept for whoever asks; there is one picture for both.</content>
public sealed partial class Camera
{
    EyeMatrices left;
    EyeMatrices right;

    public float StereoSeparation { get; set; } = 0.022f;

    public float StereoConvergence { get; set; } = 10;

    /// <summary>One bit for each eye.</summary>
    public int StereoTargetEye { get; set; } = 3;

    public bool StereoEnabled => false;

    public bool StereoViewsCloseEnough => false;

    public Eye ActiveEye => Eye.Mono;

    public Matrix4x4 StereoProjectionUnjittered(Eye eye) => Of(eye).Unjittered ?? UnjitteredProjectionMatrix;

    public Matrix4x4 StereoView(Eye eye) => Of(eye).View ?? WorldToCameraMatrix;

    /// <summary>
    /// Stores a fixed value even if the eye only followed the camera: later changes to
    /// ProjectionMatrix no longer reach the unjittered one until ResetStereoProjections.
    /// </summary>
    public void CopyStereoProjectionToUnjittered(Eye eye) => Of(eye).Unjittered = StereoProjection(eye);

    public Matrix4x4 StereoProjection(Eye eye) => Of(eye).Projection ?? ProjectionMatrix;

    public void SetStereoProjection(Eye eye, Matrix4x4 matrix) => Of(eye).Projection = matrix;

    public void ResetStereoProjections()
    {
        (left.Projection, left.Unjittered) = (null, null);
        (right.Projection, right.Unjittered) = (null, null);
    }

    public void SetStereoView(Eye eye, Matrix4x4 matrix) => Of(eye).View = matrix;

    public void ResetStereoViews() => (left.View, right.View) = (null, null);

    /// <summary>
    /// Returns a reference because EyeMatrices is a struct, so that assignments land in the field
    /// itself. Every eye but Right, Mono included, shares the left slot.
    /// </summary>
    ref EyeMatrices Of(Eye eye) => ref eye == Eye.Right ? ref right : ref left;

    struct EyeMatrices
    {
        public Matrix4x4? View;
        public Matrix4x4? Projection;
        public Matrix4x4? Unjittered;
    }
}
