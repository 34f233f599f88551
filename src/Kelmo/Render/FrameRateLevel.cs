namespace Kelmo;

/// <summary>How smoothly the client runs, against the limits that the scripts set.</summary>
public enum FrameRateLevel
{
    SHigh = 0,
    SMedium = 1,
    SLow = 2,
}
