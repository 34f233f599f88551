using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>
/// What the sun sees around the main camera, as depths in one texture: in its left half finely what lies before the camera, in
/// the right one coarsely all around it. Drawn once a frame, for the first camera that sees something that shadows fall on.
/// </summary>
internal sealed class SunShadows(RenderSystem system)
{
    /// <summary>Pixels from side to side of each half.</summary>
    public const int Side = 2048;

    /// <summary>Metres from the middle of each half to its sides: floats hold the width of such pixels exactly.</summary>
    public const float FineReach = 16, Reach = 80;

    /// <summary>How far toward the sun something may be and still cast a shadow, in metres.</summary>
    public const float Height = 1000;

    /// <summary>
    /// The texture moves by so many pixels at once: edges stand still, and so do the patterns in which things are thinned out.
    /// </summary>
    const int Step = 4;

    /// <summary>How far before the camera the middle of the fine half lies.</summary>
    const float Ahead = 12;

    static readonly RenderTextureDescriptor Descriptor = new()
    {
        Width = Side * 2,
        Height = Side,
        Format = GraphicsFormat.Depth,
    };

    RenderTexture? map;
    Matrix toSun;
    Vector3 middle, fineMiddle;
    float strength;

    /// <summary>Whether a camera there sees any.</summary>
    public bool FallAround(Vector3 position) =>
        system.Light.MainLight is { ShadowStrength: > 0 } && Camera.Main is { } viewer && system.Device.FillsPixels
        && Vector3.Distance(position, PoseOf(viewer).Translation) <= Reach;

    /// <summary>Where they do. There are none when the graphics memory has no room for them.</summary>
    public void Write(ref LightValues values, in Matrix pixelToEye, Vector3 position)
    {
        var isNew = map == null;
        map ??= system.Temporaries.Take(Descriptor);
        var depths = map.Ready(system.Device);
        if (depths.Size == 0)
            return;
        if (isNew)
            Draw(system.Light.MainLight!, Camera.Main!);
        system.Device.BindShadows(depths);
        values.PixelToSun = pixelToEye * toSun;
        values.PixelToSun.Translation += Vector3.Transform(position, toSun) - middle;
        values.Shadow = new Vector4((fineMiddle - middle).X, (fineMiddle - middle).Y, strength, 0);
    }

    /// <summary>Things may have moved since they were drawn, unless a camera is at work just now.</summary>
    public void Forget()
    {
        if (map == null || system.Current != null)
            return;
        system.Temporaries.Return(map);
        map = null;
    }

    static Matrix PoseOf(Camera viewer) => Maths.Invert(viewer.WorldToCameraMatrix);

    void Draw(Light sun, Camera viewer)
    {
        var eye = PoseOf(viewer);
        strength = Math.Min(sun.ShadowStrength, 1);
        toSun = Maths.ViewOf(default, sun.Transform.Rotation);
        var forward = -Maths.SafeNormalize(new Vector3(eye.M31, eye.M32, eye.M33));
        (middle, fineMiddle) = (Snapped(eye.Translation, Reach), Snapped(eye.Translation + forward * Ahead, FineReach));
        DrawHalf(viewer, 0, fineMiddle, FineReach);
        DrawHalf(viewer, Side, middle, Reach);
    }

    void DrawHalf(Camera viewer, int left, Vector3 around, float reach)
    {
        var view = toSun * Matrix.CreateTranslation(-around.X, -around.Y, -middle.Z);
        system.DrawCasters(new DrawTarget(map!), new PixelArea(left, 0, Side, Side), viewer, view,
            Maths.Orthographic(-reach, reach, -reach, reach, -Height, Reach), isNear: reach == FineReach);
    }

    /// <summary>Seen from the sun.</summary>
    Vector3 Snapped(Vector3 place, float reach)
    {
        var step = reach * 2 / Side * Step;
        place = Vector3.Transform(place, toSun) / step;
        return new Vector3(MathF.Round(place.X), MathF.Round(place.Y), MathF.Round(place.Z)) * step;
    }
}
