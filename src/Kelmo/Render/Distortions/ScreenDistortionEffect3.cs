namespace Kelmo;

/// <summary>A sharp front, like glass. The shape's numbers are its strength and how soon it thins out behind.</summary>
public sealed class ScreenDistortionEffect3 : RingEffect
{
    private protected override int Pass => 2;
}
