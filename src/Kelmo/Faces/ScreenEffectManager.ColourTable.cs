namespace Kelmo;

public partial class ScreenEffectManager
{
    /// <summary>Another mood by a table of colours, see <see cref="ColourTablePass"/>.</summary>
    /// <param name="bundleName">A folder of textures.</param>
    /// <param name="blend">How much of the new colour comes in, from 0 to 1.</param>
    public static void SetLut(bool enable, string? bundleName, string? textureName, float blend)
    {
        if (MainPicture.Switch<ColourTablePass>(enable) is not { } pass || !enable)
            return;
        pass.Use(bundleName ?? "", textureName ?? "");
        pass.blend = blend;
    }
}
