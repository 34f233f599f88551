namespace Kelmo;

/// <summary>How alpha changes: from one value to another.</summary>
public enum AlphaChangeMode
{
    FromTo = 0,
}
