namespace Kelmo.Engine;

/// <summary>Members for the host program; scripts do not see them.</summary>
public static class AnimationHost
{
    extension(Animation animation)
    {
        /// <summary>Puts back what clips have changed, until the next step.</summary>
        public void WriteDefaults() => animation.WriteRest();
    }
}
