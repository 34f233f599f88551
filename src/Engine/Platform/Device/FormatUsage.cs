namespace Kelmo.Engine;

/// <summary>What a picture in some format is wanted for.</summary>
public enum FormatUsage
{
    Sample = 0,
    Render = 1,
    Blend = 2,
}
