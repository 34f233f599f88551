using System.Numerics;
using Kelmo.Engine;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo;

/// <summary>What a camera sees in a flat mirror: a picture, drawn by a second camera.</summary>
/// <param name="name">Of the second camera.</param>
sealed class MirrorView(string name, FilterMode filter)
{
    /// <summary>From the world to the place in the picture: the camera may have moved since it was taken.</summary>
    static readonly int MirrorPlace = Shader.PropertyId("_MirrorPlace");

    /// <summary>Nearer to its plane, in metres, a mirror is seen edge on.</summary>
    const float EdgeOn = 0.01f;

    Camera? eye;
    RenderTexture? picture;
    Matrix place;

    /// <summary>The second camera: whoever prepares it says what it sees, and before what background.</summary>
    public Camera Prepare(int width, int height, int depthBits)
    {
        if (eye == null)
        {
            eye = new SceneObject(name).AddComponent<Camera>();
            eye.Enabled = false;
        }

        if (picture == null)
            picture = new RenderTexture(width, height, depthBits) { Name = name, FilterMode = filter };
        picture.Descriptor = picture.Descriptor with { Width = width, Height = height };
        eye.TargetTexture = picture;
        return eye;
    }

    /// <summary>
    /// False for a camera that is not in front of the mirror, or while nobody looks at the screen: nothing is drawn then.
    /// </summary>
    /// <param name="margin">Metres in front of the surface where the mirror begins, so that waves show no gap.</param>
    public bool Draw(Camera main, Vector3 point, Vector3 normal, float margin = 0)
    {
        Matrix view = main.WorldToCameraMatrix, projection = main.ProjectionMatrix;
        var start = point + normal * margin;
        if (eye == null || !(Vector3.Dot(Maths.Invert(view).Translation - start, normal) > EdgeOn))
            return false;
        place = view * projection;
        var mirrored = Matrix.CreateReflection(new System.Numerics.Plane(normal, -Vector3.Dot(start, normal))) * view;
        var surface = Vector3.TransformNormal(normal, mirrored);

        (eye.NearClip, eye.FarClip, eye.Aspect) = (main.NearClip, main.FarClip, main.Aspect);
        (eye.FieldOfView, eye.Orthographic, eye.OrthographicSize) =
            (main.FieldOfView, main.Orthographic, main.OrthographicSize);
        (eye.WorldToCameraMatrix, eye.ProjectionMatrix, eye.CullingMatrix) = (mirrored, projection, mirrored * projection);

        // Nothing from behind the surface may come between.
        eye.ProjectionMatrix = eye.ObliqueMatrix(
            new Vector4(surface, -Vector3.Dot(Vector3.Transform(start, mirrored), surface)));
        var before = Graphics.InvertCulling;
        Graphics.InvertCulling = !before;
        try
        {
            return FirstSight.Render(eye);
        }
        finally
        {
            Graphics.InvertCulling = before;
        }
    }

    /// <summary>Lets a material show the last picture, if it knows the property.</summary>
    public void ShowIn(Material? material, int property)
    {
        if (material == null || !material.HasProperty(property))
            return;
        material.SetTexture(property, picture);
        material.SetMatrix(MirrorPlace, place);
    }

    public void Release()
    {
        EngineObject.DestroyNow(picture, assets: true);
        EngineObject.DestroyNow(eye.OrNull()?.SceneObject);
        (picture, eye) = (null, null);
    }
}
