namespace Kelmo;

/// <summary>Names of the effects of which a chain of lights is made.</summary>
/// <param name="Activate">Played once on each light that is lit.</param>
/// <param name="Link">Has a line.</param>
readonly record struct LightEffects(string? Dark, string? Lit, string? Next, string? Activate, string? Link)
{
    public bool IsComplete => !string.IsNullOrEmpty(Dark) && !string.IsNullOrEmpty(Lit) && !string.IsNullOrEmpty(Next)
        && !string.IsNullOrEmpty(Activate) && !string.IsNullOrEmpty(Link);

    public string? Of(LightState state) => state switch
    {
        LightState.Lit => Lit,
        LightState.Next => Next,
        _ => Dark,
    };
}
