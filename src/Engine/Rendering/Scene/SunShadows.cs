using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>
/// What the sun sees around the main camera, as depths in one texture: in its left half finely what lies before the camera, in
/// the right one coarsely all around it. Drawn once a frame, when the first camera asks for it.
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
    public bool FallAround(Vector3 position)
    {
        if (system.Light.MainLight is not { ShadowStrength: > 0 } sun || Camera.Main is not { } viewer || !system.Device.FillsPixels)
            return false;
        var eye = Maths.Invert(viewer.WorldToCameraMatrix);
        if (Vector3.Distance(position, eye.Translation) > Reach)
            return false;
        if (map == null)
            Draw(sun, viewer, eye);
        return true;
    }

    public void Write(ref LightValues values, in Matrix pixelToEye, Vector3 position)
    {
        system.Device.BindShadows(map!.Ready(system.Device));
        values.PixelToSun = pixelToEye * toSun;
        values.PixelToSun.Translation += Vector3.Transform(position, toSun) - middle;
        values.Shadow = new Vector4((fineMiddle - middle).X, (fineMiddle - middle).Y, strength, 0);
    }

    /// <summary>Things may move from now on.</summary>
    public void Forget()
    {
        if (map != null)
            system.Temporaries.Return(map);
        map = null;
    }

    void Draw(Light sun, Camera viewer, in Matrix eye)
    {
        strength = Math.Min(sun.ShadowStrength, 1);
        toSun = Maths.ViewOf(default, sun.Transform.Rotation);
        var forward = -Maths.SafeNormalize(new Vector3(eye.M31, eye.M32, eye.M33));
        (middle, fineMiddle) = (Snapped(eye.Translation, Reach), Snapped(eye.Translation + forward * Ahead, FineReach));
        map = system.Temporaries.Take(Descriptor);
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
