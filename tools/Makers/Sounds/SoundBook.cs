/*
 * Composes sounds by laying voices from Voices over one another in a Sound, each with its own
 * start, length and volume. Effects gives short named sounds one by one, each worked out only when
 * the caller asks for it; Music fills one long stereo loop with chords, plucked notes and a tune,
 * then adds the echo. Save scales a sound to its loudest sample, so volumes here matter only
 * against each other within one sound.
 */
namespace Kelmo.Makers;

/// <summary>The sounds and the music of the sample game.</summary>
internal static class SoundBook
{
    /// <summary>
    /// Start plus duration stays within the length of each Sound, since Add would carry the rest
    /// round to the beginning. Noise and Slide remember their state between samples, so every Add
    /// needs a fresh one.
    /// </summary>
    public static IEnumerable<(string Name, Sound Sound)> Effects()
    {
        yield return ("click",
            new Sound(0.09f).Add(0, 0.09f, Voices.Slide(900, 620, 0.05f, 60)).Add(0, 0.03f,
            Voices.Noise(0.6f, static t => MathF.Exp(-t * 200)), 0.4f));
        yield return ("open",
            new Sound(0.4f).Add(0, 0.4f, Voices.Pluck(Voices.Pitch(3))).Add(0.07f, 0.33f,
            Voices.Pluck(Voices.Pitch(10)), 0.8f));
        yield return ("close",
            new Sound(0.4f).Add(0, 0.4f, Voices.Pluck(Voices.Pitch(10)), 0.8f).Add(0.07f, 0.33f,
            Voices.Pluck(Voices.Pitch(3))));
        // Noise has no fade-in of its own; t * 300 raises it over the first 1/300 second, so that
        // it does not start with a crack.
        yield return ("step",
            new Sound(0.16f).Add(0, 0.16f,
            Voices.Noise(0.16f, static t => MathF.Exp(-t * 38) * MathF.Min(1, t * 300))).Add(0, 0.1f,
            Voices.Slide(130, 70, 0.06f, 45), 0.5f));
        // The swell peaks at 0.16 seconds and ends at 0.32. Min holds it there, as the sine would
        // turn negative afterwards.
        yield return ("swing",
            new Sound(0.34f).Add(0, 0.34f,
            Voices.Noise(0.35f, static t => MathF.Pow(MathF.Sin(MathF.PI * MathF.Min(1, t / 0.32f)), 3))));
        yield return ("hit",
            new Sound(0.3f).Add(0, 0.3f, Voices.Slide(220, 60, 0.12f, 16)).Add(0, 0.14f,
            Voices.Noise(0.5f, static t => MathF.Exp(-t * 42)), 0.9f));
        // With both pitches equal, Slide holds a steady tone.
        yield return ("coin",
            new Sound(0.6f).Add(0, 0.6f, Voices.Slide(1568, 1568, 1, 9)).Add(0.08f, 0.5f,
            Voices.Slide(2093, 2093, 1, 8)));
        yield return ("skill",
            new Sound(1.2f).Add(0, 1.1f, Voices.Slide(260, 1040, 0.6f, 2.4f), 0.5f).Add(0, 1.2f,
            Voices.Noise(0.25f, static t => MathF.Sin(MathF.PI * MathF.Min(1, t / 1.1f)))).Add(0.5f, 0.7f,
            Voices.Pluck(Voices.Pitch(15)), 0.9f));
        yield return ("done",
            new Sound(1.6f).Add(0, 1.2f, Voices.Pluck(Voices.Pitch(5))).Add(0.12f, 1.2f, Voices.Pluck(Voices.Pitch(9))).Add(
            0.24f, 1.2f, Voices.Pluck(Voices.Pitch(12))).Add(0.4f, 1.2f, Voices.Pluck(Voices.Pitch(17)), 1.2f));
        // Flute falls silent after its own duration, so only 0.3 of each 0.5 seconds sounds.
        yield return ("whole",
            new Sound(3.2f).Add(0, 0.5f, Voices.Flute(Voices.Pitch(5), 0.3f)).Add(0.2f, 0.5f,
            Voices.Flute(Voices.Pitch(9), 0.3f)).Add(0.4f, 0.5f, Voices.Flute(Voices.Pitch(12), 0.3f)).Add(0.6f, 2.4f,
            Voices.Flute(Voices.Pitch(17), 1.6f), 1.2f).Add(0.6f, 2.4f, Voices.Pluck(Voices.Pitch(5))).Add(0.66f, 2.4f,
            Voices.Pluck(Voices.Pitch(9))).Add(0.72f, 2.4f, Voices.Pluck(Voices.Pitch(12))));
        yield return ("drink",
            new Sound(0.6f).Add(0, 0.14f, Voices.Slide(240, 420, 0.1f, 14)).Add(0.16f, 0.14f,
            Voices.Slide(260, 460, 0.1f, 14)).Add(0.32f, 0.2f, Voices.Slide(290, 540, 0.12f, 12)));
        yield return ("mount",
            new Sound(0.5f).Add(0, 0.2f, Voices.Slide(170, 80, 0.08f, 22)).Add(0.13f, 0.2f, Voices.Slide(150, 70, 0.08f, 22),
            0.8f).Add(0, 0.45f, Voices.Noise(0.2f, static t => MathF.Exp(-t * 9) * MathF.Min(1, t * 60)), 0.5f));
        yield return ("rise",
            new Sound(1.1f).Add(0, 1, Voices.Flute(Voices.Pitch(0), 0.5f), 0.8f).Add(0.22f, 0.8f,
            Voices.Flute(Voices.Pitch(7), 0.7f)));
        yield return ("fall",
            new Sound(0.9f).Add(0, 0.9f, Voices.Slide(320, 90, 0.7f, 3)).Add(0.62f, 0.28f,
            Voices.Noise(0.12f, static t => MathF.Exp(-t * 22))));
    }

    /// <summary>Sixteen bars in D, lute and flute over soft strings; the end leads into the beginning.</summary>
    public static Sound Music()
    {
        // Seconds for one beat at 84 a minute, about 0.714; the 64 beats last some 45.7 seconds.
        const float Beat = 60 / 84f;
        // Half steps as Pitch takes them: -7, -3, 0 is D, F sharp, A. The eight bars are played
        // twice.
        int[][] chords =
            [[-7, -3, 0], [-10, -7, -3], [-12, -8, -5], [-5, -2, 2], [-7, -3, 0], [-10, -7, -3], [-12, -8, -5],
            [-7, -3, 0]];
        (float Length, int Step)[] tune =
        [
            (1.5f, 5), (0.5f, 7), (1, 9), (1, 12), (2, 9), (1, 7), (1, 5), (1.5f, 4), (0.5f, 5), (1, 7), (1, 4),
                (3, 2), (1, 0),
            (1.5f, 5), (0.5f, 7), (1, 9), (1, 14), (2, 12), (1, 9), (1, 7), (1, 5), (1, 7), (1, 4), (1, 2), (4, 5),
        ];
        var music = new Sound(64 * Beat, 2);
        for (var bar = 0; bar < 16; bar++)
        {
            var chord = chords[bar % 8];
            var start = bar * 4 * Beat;
            // Each chord lasts 4.6 beats in a bar of 4 and so blends into the next; the last one
            // runs over into the first bar. The pan must stay within -1 and 1, because Add takes
            // roots of 1 - pan and 1 + pan.
            foreach (var note in chord)
                music.Add(start, 4.6f * Beat, Voices.Pad(Voices.Pitch(note - 12), 4.6f * Beat), 0.05f, note * 0.05f);
            for (var eighth = 0; eighth < 8; eighth++)
            {
                // Bar 0 picks the chord notes 0, 2, 1, 0, 2, 1, 0, 2, with the fourth and eighth
                // an octave up; each bar shifts the pattern by one.
                var note = chord[(eighth * 2 + bar) % 3] + (eighth % 4 == 3 ? 12 : 0);
                music.Add(start + eighth * Beat / 2, 1.6f, Voices.Pluck(Voices.Pitch(note)),
                    eighth == 0 ? 0.3f : 0.19f, -0.35f);
            }

            music.Add(start, 2.2f, Voices.Pluck(Voices.Pitch(chord[0] - 12)), 0.4f, 0.15f);
        }

        // The tune enters in the ninth bar, and its lengths add up to the 32 beats that are left.
        var at = 32 * Beat;
        foreach (var (length, step) in tune)
        {
            if (at > 64 * Beat)
                break;
            music.Add(at, length * Beat, Voices.Flute(Voices.Pitch(step), length * Beat), 0.13f, 0.3f);
            at += length * Beat;
        }

        // Comes last, because only what is already in the samples gets repeated.
        return music.Echo(0.31f, 0.28f);
    }
}
