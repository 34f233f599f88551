using System.Buffers;

namespace Kelmo.Engine;

/// <summary>One numbered pass of a shader file.</summary>
internal sealed class ShaderPass(int number, string name)
{
    static readonly SearchValues<string> LightFunctions =
        SearchValues.Create(["Sunlit", "SunSeen", "ShadowsSeen"], StringComparison.Ordinal);

    /// <summary>Callers draw passes by number, so a number never changes; there may be gaps.</summary>
    public int Number { get; } = number;

    public string Name { get; } = name;

    public DrawState State { get; set; } = DrawState.Default;

    public StencilState Stencil { get; set; }

    /// <summary>As a replacement under a tag, the pass draws only shaders that bear this value of it.</summary>
    public (string Tag, string Value)? DrawsOnly { get; set; }

    public string Vertex { get; set; } = "";

    public string Fragment
    {
        get;
        set
        {
            field = value;
            DropsPixels = value.Contains("discard", StringComparison.Ordinal);
            IsSunlit = value.AsSpan().ContainsAny(LightFunctions);
        }
    } = "";

    /// <summary>Some pixels may stay as they were.</summary>
    public bool DropsPixels { get; private set; }

    /// <summary>Lamps and shadows fall on what it draws.</summary>
    public bool IsSunlit { get; private set; }

    /// <summary>Drawn over a whole target, it leaves no pixel as it was.</summary>
    public bool Covers => State.Covers && Stencil.IsOff && !DropsPixels;
}
