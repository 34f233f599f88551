namespace Kelmo.Engine;

/// <summary>Times for who subtracts them: after days, single precision takes two frames for one moment.</summary>
public static class GameClockHost
{
    extension(GameClock)
    {
        public static double ExactRealTime => Runtime.Current.Clock.RealTime;

        public static double ExactUnscaledTime => Runtime.Current.Clock.UnscaledTime;
    }
}
