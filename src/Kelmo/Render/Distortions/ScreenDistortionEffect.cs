namespace Kelmo;

/// <summary>One swell that runs faster and faster.</summary>
public sealed class ScreenDistortionEffect : RingEffect
{
    private protected override int Pass => 0;

    private protected override bool Accelerates => true;
}
