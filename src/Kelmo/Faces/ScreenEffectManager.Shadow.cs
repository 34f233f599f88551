using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

public partial class ScreenEffectManager
{
    static readonly ClientValue<bool> showsDisc = new(false);

    /// <summary>The shadow of the main role, by a light that goes with an entity; or only the entity's disc.</summary>
    /// <param name="offset">Of the light from the entity's middle.</param>
    /// <param name="shadowColour">Its red part says how dark the shadow is.</param>
    /// <param name="mapSize">Pixels on each side of the shadow's map; 0 chooses the disc.</param>
    /// <param name="orthographicSize">Metres around the entity; 0 chooses them by its size.</param>
    public static void EnableShadow(
        SceneEntity? target, Vector3 offset, Colour shadowColour, int mapSize = 512, float orthographicSize = 0)
    {
        if (mapSize == 0)
        {
            showsDisc.Value |= target != null;
            target?.SetBlobShadow(true);
            return;
        }

        ArgumentNullException.ThrowIfNull(target);
        showsDisc.Value = false;
        if (MainPicture.Switch<ShadowMapPass>(true) is { } pass)
            pass.Follow(target, offset, shadowColour.R, mapSize, orthographicSize);
    }

    /// <summary>Whoever got a disc after the map loses both.</summary>
    public static void DisableShadow(SceneEntity? target)
    {
        if (showsDisc.Value)
            target?.SetBlobShadow(false);
        if (MainPicture.Present is { } stack && stack.SceneObject.FindComponent<ShadowMapPass>() is { } map
            && (!showsDisc.Value || map.Follows(target)))
            map.Enabled = false;
    }
}
