namespace Kelmo;

public partial class ScreenEffectManager
{
    /// <summary>
    /// Blurs what is nearer or farther than an entity, while that is close. See <see cref="DepthOfFieldPass"/>.
    /// </summary>
    public static void SetDepthOfField(
        bool enable, SceneEntity? focus, float blurDistance, float range, float blurSpread, int iterations, int samples)
    {
        if (enable && focus == null)
            ClientLog.Warning("There is no depth of field without an entity in focus");
        if (MainPicture.Switch<DepthOfFieldPass>(enable && focus != null) is not { Enabled: true } pass)
            return;
        var held = new HeldEntity(focus);
        pass.focus = () => held.Root;
        (pass.blurDistance, pass.range, pass.spread) = (blurDistance, range, blurSpread);
        (pass.iterations, pass.divisor) = (iterations, samples);
    }
}
