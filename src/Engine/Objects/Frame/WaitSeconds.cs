namespace Kelmo.Engine;

/// <summary>A routine that yields this goes on after so many game seconds.</summary>
public sealed class WaitSeconds(float seconds)
{
    public float Seconds => seconds;
}
