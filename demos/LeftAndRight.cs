/*
 * Lets one hear whether sounds come from the correct side and with the correct volume. Build puts
 * the listener on the camera, and Pillar makes each hum together with a cylinder that stands for
 * it. The sound sits right beside the listener, while the cylinder stands on the same side,
 * further ahead, where the camera sees it.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class LeftAndRight : Demo
{
    const int Frequency = 44100;

    public override string Summary =>
        "two pillars that hum: the left one low and loud, the right one high and half as loud";

    public override void Build()
    {
        var eye = new SceneObject("Camera", typeof(Camera), typeof(AudioListener));
        eye.Transform.Position = new Vector3(0, 1, 0);
        new SceneObject("Sun", typeof(Light)).Transform.EulerAngles = new Vector3(50, 30, 0);
        Pillar(-1, 220, 0.5f);
        Pillar(1, 660, 0.25f);
    }

    /// <summary>
    /// Exactly beside the listener, so each is heard in one ear only; its twin in front only shows the side.
    /// </summary>
    static void Pillar(int side, float pitch, float volume)
    {
        var source = new SceneObject("Hum").AddComponent<AudioSource>();
        // The listener is at the same height and depth, so direction is purely left or right, and
        // both distances are 1.
        source.Transform.Position = new Vector3(side, 1, 0);
        (source.Clip, source.Loop, source.SpatialBlend, source.Volume) = (Hum(pitch), true, 1, volume);
        source.Play();
        var pillar = SceneObject.CreatePrimitive(PrimitiveKind.Cylinder).Transform;
        (pillar.Position, pillar.LocalScale) = (new Vector3(side * 2, 1, 6), new Vector3(0.5f, volume * 4, 0.5f));
    }

    /// <summary>
    /// One second of a sine wave in one channel. A whole number as pitch completes its last wave,
    /// so the loop has no jump; 220.5 would stop halfway through a wave.
    /// </summary>
    static AudioClip Hum(float pitch)
    {
        var samples = new float[Frequency];
        for (var i = 0; i < samples.Length; i++)
            samples[i] = MathF.Sin(i * pitch / Frequency * MathF.Tau);
        var clip = AudioClip.Create($"{pitch} Hz", samples.Length, 1, Frequency);
        clip.SetData(samples, 0);
        return clip;
    }
}
