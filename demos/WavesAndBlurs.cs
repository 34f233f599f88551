/*
 * Hands Turns a list of named actions, each of which starts one screen effect or a group of them.
 * Most go through one CameraEffectControl, which Ticking updates each frame from the main camera's
 * object; the last two use ScreenEffectManager and a pass on the camera itself. The shimmering air
 * also needs the noise texture, which Build makes and registers under the name that Shimmer passes
 * on.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class WavesAndBlurs : Demo
{
    /// <summary>
    /// Used as a bare name in Shimmer and as a path through PackageLayout in Build; both must come
    /// from this one constant for the texture to be found.
    /// </summary>
    const string Noise = "demo";
    /// <summary>
    /// Shimmer gives this layer both to the mask and to the object that is to shimmer, so the two
    /// agree.
    /// </summary>
    const int AirLayer = 30;

    static readonly Vector2 Middle = new(0.5f);

    readonly CameraEffectControl control = new();

    public override string Summary => "rings, waves, shimmering air and blurs over the village, one after the other";

    public override void Build()
    {
        Turns.Begin([
            ("Ring", () => control.SetScreenDistortion(true, Middle, 0.001f, 1.5f, 0.4f, 0.02f, null)),
            ("Ring of many waves", () =>
                control.SetScreenDistortion2Default(true, Middle, 0.1f, 0.001f, 2, 0.2f, 0, 1, null)),
            ("Ring like glass", () =>
                control.SetScreenDistortion3Default(true, Middle, 0.02f, 1.2f, 0.3f, 0, 1, 1.5f, null)),
            ("Ring like a lens", () =>
                control.SetScreenDistortion4(true, Middle, 0, 0.02f, 1.5f, 0.4f, 0, 1, 1.5f, 1, null)),
            ("Ripple", () => control.StartScreenWaterWave(60, -30, 1, 0.3f, 0.6f, null)),
            ("Wave", () => control.SetScreenWave(true, 1, Middle, 0.02f, 3, 1, 1.5f)),
            ("Twirls", control.AddTwirlEffects),
            ("Shimmering air", Shimmer),
            ("Blur that fades", () => control.SetMotionBlur(true, 4, 0.4f, 3, 1, 0.02f, null)),
            ("Blur that comes and goes", () =>
                control.SetMotionBlurSec(true, 4, 0.4f, 3, 0.8f, 0.8f, 2, 0.02f, null)),
            ("All of the main camera's own", static () =>
            {
                // These three start together and overlap, unlike the turns above, which start one
                // effect each.
                ScreenEffectManager.StartTimedBlur(true, 4, 0.2f, 2, 1, 0, null);
                ScreenEffectManager.StartScreenWavePass(true, 60, -30, 1, 0.3f, 0.6f, null);
                ScreenEffectManager.SetScreenWave(true, Middle, 0.01f, 3, 1, 1.5f);
            }),
            ("Depth of field", static () =>
            {
                ScreenEffectManager.SetNoOpSwitch(true);
                // The focus is a function that looks the object up by name when called, and gives
                // null while there is no such object.
                var lens = Camera.Main!.SceneObject.AddComponent<DepthOfFieldPass>();
                (lens.focus, lens.blurDistance, lens.range) = (static () => SceneObject.Find("Screen")?.Transform, 1, 0.2f);
            }),
        ]);
        Camera.Main!.SceneObject.AddComponent<Ticking>().Control = control;
        ModelResourceManager.Current.AddImageTexture(PackageLayout.EffectTexture(Noise), NoiseTexture());
    }

    /// <summary>
    /// Needs an object named Screen in the scene at the time its turn comes, not when the list is
    /// made.
    /// </summary>
    void Shimmer()
    {
        ClientParts.Of<GameDefines>().LayerDistortionMask = AirLayer;
        SceneObject.Find("Screen")!.Layer = AirLayer;
        control.SetMaskScreenDistortion(true, 0.2f, 0.03f, 0, 10, false, Noise, 4, 1);
    }

    static Texture2D NoiseTexture()
    {
        const int side = 64;
        var noise = new Texture2D(side, side, TextureFormat.Rgba32, mipChain: false);
        for (var i = 0; i < side * side; i++)
        {
            // Column and row become angles from 0 to just under a full turn. The sines below take
            // whole multiples of them, so the pattern repeats after 64 pixels and tiles without a
            // seam.
            var (x, y) = (i % side * MathF.Tau / side, i / side * MathF.Tau / side);
            // Red and green hold two different patterns. Two sines add up to between -2 and 2, so
            // a quarter of that round 0.5 stays within 0 to 1; pixel (0, 0) gets 0.5 in both.
            noise.SetPixel(i % side, i / side, new Colour(
                0.5f + 0.25f * (MathF.Sin(3 * x + MathF.Sin(2 * y) * 2) + MathF.Sin(5 * y + x)),
                0.5f + 0.25f * (MathF.Sin(4 * y + MathF.Sin(3 * x) * 2) + MathF.Sin(5 * x - y)), 0));
        }

        noise.Apply();
        return noise;
    }

    public sealed class Ticking : ScriptComponent
    {
        /// <summary>
        /// Must be set before the first frame, as OnFrame does not check for null; Build sets it
        /// right after adding the component.
        /// </summary>
        public CameraEffectControl? Control { get; set; }

        protected override void OnFrame() => Control!.Update();
    }
}
