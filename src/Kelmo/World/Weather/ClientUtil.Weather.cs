namespace Kelmo;

public partial class ClientUtil
{
    static readonly ClientValue<bool> isWet = new(false);

    internal static bool IsWet => isWet.Value;

    /// <summary>For scenes that are entered from now on; switched off, it also dries the present one.</summary>
    public static void SetWetWeather(bool wet) => isWet.Value = wet;
}
