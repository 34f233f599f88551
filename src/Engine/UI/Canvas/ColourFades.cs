/*
 * Start notes a fade's colours and starting time, and Step works out each colour anew from the
 * time passed, so uneven frames add up no error.
 */
namespace Kelmo.Engine;

/// <summary>Tints that run towards a colour. They act where meshes are joined, so nothing is filled anew.</summary>
internal sealed class ColourFades
{
    readonly List<Fade> running = [];

    /// <summary>A new fade of a renderer ends the one before.</summary>
    public void Start(
        CanvasRenderer renderer, Colour target, float duration, bool ignoreTimeScale, bool useAlpha, bool useRgb)
    {
        // Goes before the immediate case too, or an older fade would overwrite the colour at the
        // next step.
        running.RemoveAll(fade => ReferenceEquals(fade.Renderer, renderer));
        var from = renderer.Colour;
        // Channels not asked for keep their present value: with useAlpha alone, only A moves.
        var to = useRgb ? target with { A = from.A } : from;
        if (useAlpha)
            to.A = target.A;
        // Written as a negation so that NaN also counts as no duration; Step divides by it.
        if (!(duration > 0))
            renderer.Colour = to;
        else if (from != to)
            running.Add(new Fade(renderer, from, to, Now(ignoreTimeScale), duration, ignoreTimeScale));
    }

    public void Step()
    {
        // Runs backwards because RemoveAt shifts the later entries down.
        for (var i = running.Count - 1; i >= 0; i--)
        {
            var fade = running[i];
            var fraction = (float)((Now(fade.IgnoresTimeScale) - fade.Began) / fade.Duration);
            if (fade.Renderer.IsAlive)
                fade.Renderer.Colour = Colour.Lerp(fade.From, fade.To, Math.Clamp(fraction, 0, 1));
            if (fraction >= 1 || !fade.Renderer.IsAlive)
                running.RemoveAt(i);
        }
    }

    static double Now(bool ignoresTimeScale) =>
        ignoresTimeScale ? Runtime.Current.Clock.UnscaledTime : Runtime.Current.Clock.GameTime;

    readonly record struct Fade(
        CanvasRenderer Renderer, Colour From, Colour To, double Began, float Duration, bool IgnoresTimeScale);
}
