/*
 * Draws through a GroundProjector part that the first successful show adds and later ones reuse.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

public partial class SceneEntity
{
    /// <summary>Throws a picture on the ground around the entity.</summary>
    public void ShowGroundProjector(
        float size, float brightness, float farClip, int ignoreLayers, Colour colour, float aspect, Vector3 offset)
    {
        // With projectors switched off no part is made, and one already showing is left as it is.
        if (NeedsModel() && !GameDefines.Current.GroundProjectorsOff)
            Use<GroundProjector>().Show(size, brightness, farClip, ignoreLayers, colour, aspect, offset);
    }

    public void HideGroundProjector() => Find<GroundProjector>()?.Hide();
}
