/*
 * Holds one flag, false at first, which WetEffectSetting reads when enabled and on each frame.
 */
namespace Kelmo;

/// <summary>Whether scenes are wet.</summary>
static class WetWeather
{
    static readonly ClientValue<bool> isOn = new(false);

    public static bool IsOn
    {
        get => isOn.Value;
        set => isOn.Value = value;
    }
}
