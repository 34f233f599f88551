namespace Kelmo.Engine;

/// <summary>Members for the host program; scripts do not see them.</summary>
public static class AudioSourceHost
{
    extension(AudioSource source)
    {
        /// <summary>It can go on from there, which one that was stopped or has ended cannot.</summary>
        public bool CanGoOn => source.IsPaused;
    }
}
