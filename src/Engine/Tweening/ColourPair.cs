namespace Kelmo.Engine;

/// <summary>The colours at the two ends of a line.</summary>
public struct ColourPair(Colour start, Colour end)
{
    public Colour Start = start;
    public Colour End = end;
}
