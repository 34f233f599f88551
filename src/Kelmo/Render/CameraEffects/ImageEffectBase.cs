using Kelmo.Engine;

namespace Kelmo;

/// <summary>Those effects that <see cref="CameraEffectControl.RemoveAllEffects"/> takes away.</summary>
public abstract class ImageEffectBase : CameraEffect
{
    /// <summary>A new one counts from the next switching on. With none, the effect goes back to its own.</summary>
    public Shader? shader
    {
        get => Chosen;
        set => Chosen = value;
    }
}
