namespace Kelmo.Engine;

/// <summary>Members for the host program; scripts do not see them.</summary>
public static class GameClockHost
{
    extension(GameClock)
    {
        /// <summary>To be subtracted: after days, single precision takes two frames for one moment.</summary>
        public static double ExactRealTime => Runtime.Current.Clock.RealTime;

        public static double ExactUnscaledTime => Runtime.Current.Clock.UnscaledTime;

        /// <summary>
        /// The next fixed step is no longer than this, whatever the game has set. To be said anew in each fixed step: when nobody
        /// says it any more, the game's own length is back.
        /// </summary>
        public static void LimitNextFixedStep(float seconds) => Runtime.Current.Clock.LimitNextStep(seconds);
    }
}
