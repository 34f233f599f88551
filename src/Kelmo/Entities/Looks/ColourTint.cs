using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets the colour of an entity swing between two others. All swing together, since the clock leads them.</summary>
sealed class ColourTint : PassingLook
{
    Colour low;
    Colour high;
    float speed;

    /// <param name="newSpeed">Half swings a second; 0 and below stand still, in the middle.</param>
    public void Start(Colour newLow, Colour newHigh, float newSpeed)
    {
        (low, high, speed) = (newLow, newHigh, MathF.Max(newSpeed, 0));
        if (Looks.Whole is [var body, ..] && body.HasProperty(ShaderRegistry.ColorId))
        {
            Begin();
            return;
        }

        Entity.Warn("its material has no colour to change");
        Stop();
    }

    protected override bool GoOn()
    {
        Looks.SetTint(Colour.Lerp(low, high, 0.5f + 0.5f * (float)Math.Sin(Math.PI * speed * GameClock.RealTime)));
        return true;
    }

    protected override void TakeOff() => Looks.SetTint(null);
}
