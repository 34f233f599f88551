namespace Kelmo.Engine;

/// <summary>Colours along 0 to 1; colour and alpha have keys of their own.</summary>
public sealed class Gradient
{
    /// <summary>Sorted by time. The alpha of these colours is not used.</summary>
    public GradientColourKey[] ColourKeys = [new(Colour.White, 0), new(Colour.White, 1)];

    /// <summary>Sorted by time.</summary>
    public GradientAlphaKey[] AlphaKeys = [new(1, 0), new(1, 1)];

    /// <summary>Each key's colour reaches back to the key before it, without blending.</summary>
    public bool IsStepped;

    public Colour Evaluate(float time)
    {
        var colour = Colour.White;
        for (var i = 0; i < ColourKeys.Length; i++)
        {
            colour = ColourKeys[i].Colour;
            if (time > ColourKeys[i].Time)
                continue;
            if (i > 0 && !IsStepped)
                colour = Colour.Lerp(ColourKeys[i - 1].Colour, colour, Fraction(ColourKeys[i - 1].Time, ColourKeys[i].Time, time));
            break;
        }

        colour.A = 1;
        for (var i = 0; i < AlphaKeys.Length; i++)
        {
            colour.A = AlphaKeys[i].Alpha;
            if (time > AlphaKeys[i].Time)
                continue;
            if (i > 0 && !IsStepped)
                colour.A = float.Lerp(AlphaKeys[i - 1].Alpha, colour.A, Fraction(AlphaKeys[i - 1].Time, AlphaKeys[i].Time, time));
            break;
        }

        return colour;
    }

    static float Fraction(float from, float to, float time) => to > from ? (time - from) / (to - from) : 1;
}
