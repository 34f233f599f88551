namespace Kelmo.Engine;

/// <summary>Special values of <see cref="Screen.SleepTimeout"/>; others are seconds.</summary>
public static class SleepTimeout
{
    public const int Never = -1;
    public const int SystemSetting = -2;
}
