using System.Numerics;

namespace Kelmo.Engine;

/// <content>Pictures of everything around the camera, one for each face of a cube map.</content>
public sealed partial class Camera
{
    const int AllFaces = (1 << CubeMap.FaceCount) - 1;

    /// <summary>Right, left, up, down, forward, back: where the camera looks, and what is up there.</summary>
    static readonly (Vector3 Forward, Vector3 Up)[] FaceViews =
    [
        (Vector3.UnitX, Vector3.UnitY), (-Vector3.UnitX, Vector3.UnitY),
        (Vector3.UnitY, -Vector3.UnitZ), (-Vector3.UnitY, Vector3.UnitZ),
        (Vector3.UnitZ, Vector3.UnitY), (-Vector3.UnitZ, Vector3.UnitY),
    ];

    /// <summary>False when there is nothing to draw with.</summary>
    public bool RenderCubeMap(CubeMap texture) => RenderCubeMap(texture, AllFaces);

    /// <summary>False when the texture is no cube, too.</summary>
    public bool RenderCubeMap(RenderTexture texture) => RenderCubeMap(texture, AllFaces);

    /// <param name="faces">One bit for each face.</param>
    public bool RenderCubeMap(RenderTexture texture, int faces)
    {
        if (!texture.IsCube || !texture.Create())
            return false;
        RenderFaces(faces, face => new DrawTarget(texture, texture, face), static _ => { });
        return true;
    }

    public bool RenderCubeMap(CubeMap texture, int faces)
    {
        if (GraphicsDevice.Current == null)
            return false;
        var picture = Rendering.Temporaries.Take(
            new RenderTextureDescriptor { Width = texture.Width, Height = texture.Height, DepthBits = 24 });
        RenderFaces(faces, _ => new DrawTarget(picture), face => texture.Take(face, picture));
        Rendering.Temporaries.Return(picture);
        return true;
    }

    public bool RenderCubeMap(RenderTexture texture, int faces, Eye eye) => RenderCubeMap(texture, faces);

    void RenderFaces(int faces, Func<int, DrawTarget> targetOf, Action<int> onDrawn)
    {
        var before = (view, projection, culling, targetTexture, buffers, ViewportRect);
        var position = Maths.Invert(WorldToCameraMatrix).Translation;
        Rendering.Shadows.Forget();
        Rendering.InvertsCulling = !Rendering.InvertsCulling;
        try
        {
            (targetTexture, culling, ViewportRect) = (null, null, new Rect(0, 0, 1, 1));
            // Faces are stored upside down: shaders count their rows from the top.
            projection = Maths.Perspective(90, 1, NearClip, FarClip) * System.Numerics.Matrix4x4.CreateScale(1, -1, 1);
            for (var face = 0; face < CubeMap.FaceCount; face++)
            {
                if ((faces >> face & 1) == 0)
                    continue;
                view = Maths.ViewOf(position, Maths.LookRotation(FaceViews[face].Forward, FaceViews[face].Up));
                buffers = targetOf(face);
                Rendering.Draw(this);
                onDrawn(face);
            }
        }
        finally
        {
            Rendering.InvertsCulling = !Rendering.InvertsCulling;
            (view, projection, culling, targetTexture, buffers, ViewportRect) = before;
        }
    }
}
