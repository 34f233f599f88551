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
            var key = ColourKeys[i];
            colour = key.Colour;
            if (time > key.Time)
                continue;
            if (i > 0 && !IsStepped)
                colour = Colour.Lerp(ColourKeys[i - 1].Colour, colour, Fraction(ColourKeys[i - 1].Time, key.Time, time));
            break;
        }

        colour.A = AlphaAt(time);
        return colour;
    }

    float AlphaAt(float time)
    {
        for (var i = 0; i < AlphaKeys.Length; i++)
        {
            var key = AlphaKeys[i];
            if (time > key.Time)
                continue;
            return i > 0 && !IsStepped
                ? float.Lerp(AlphaKeys[i - 1].Alpha, key.Alpha, Fraction(AlphaKeys[i - 1].Time, key.Time, time))
                : key.Alpha;
        }

        return AlphaKeys.Length > 0 ? AlphaKeys[^1].Alpha : 1;
    }

    static float Fraction(float from, float to, float time) => to > from ? (time - from) / (to - from) : 1;
}
