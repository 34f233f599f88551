/*
 * Moves a particle system on by one step: Step first flies the living particles, then throws new
 * ones if the system still emits. New particles come after the flight because Emit already carries
 * each of them forward by its own age. Living particles fill the front of one array, oldest first,
 * and Count marks their end. The system's clock includes the start delay, while the fraction of a
 * particle still owed passes from step to step in due.
 */
using System.Numerics;

namespace Kelmo.Engine;

// How particles come, fly and go.
public partial class ParticleSystem
{
    /// <summary>Places that a system keeps when none of its particles lives.</summary>
    const int MostKept = 1000;

    /// <summary>Gravity in the space of the particles.</summary>
    Vector3 Pull
    {
        get
        {
            var down = new Vector3(0, -Gravity, 0);
            // The object's inverse rotation brings the world's down into local space.
            return InWorldSpace || Gravity == 0 ? down
                : Vector3.Transform(down, Quaternion.Conjugate(Transform.Rotation));
        }
    }

    void Step(double seconds)
    {
        Fly((float)seconds);
        if (isEmitting)
            Throw(seconds);
    }

    /// <summary>Keeps the order: overlapping particles would flicker otherwise.</summary>
    void Fly(float seconds)
    {
        var pull = Pull * seconds;
        // Half of gravity times the step squared, which makes the path exact under constant pull
        // whatever the step length.
        var half = pull * (seconds / 2);
        var kept = 0;
        var living = Particles;
        for (var i = 0; i < living.Length; i++)
        {
            ref var particle = ref living[i];
            particle.Remaining -= seconds;

            // What is no number dies as well.
            if (!(particle.Remaining > 0))
                continue;
            particle.Position += particle.Velocity * seconds + half;
            particle.Velocity += pull;
            // Survivors close the gaps in place; kept never passes i, so nothing unread is
            // overwritten.
            if (kept != i)
                living[kept] = particle;
            kept++;
        }

        Count = kept;
        if (kept == 0 && particles.Length > MostKept)
            particles = [];
    }

    void Throw(double seconds)
    {
        var from = time - StartDelay;
        time += seconds;
        var to = time - StartDelay;
        if (!(to > 0))
            return;
        // A round lasts at least one step, so a Duration of 0 cannot make the remainder below
        // divide by zero.
        var end = Math.Max(Duration, seconds);
        if (!(to >= end))
        {
            Throw(Math.Max(from, 0), to, to - from);
            return;
        }

        Throw(Math.Max(from, 0), end, to - from);
        if (!Loop)
        {
            isEmitting = false;
            return;
        }

        // The round wraps: with no delay, a Duration of 5 and a step from 4.9 to 5.2, the old
        // round gets 4.9 to 5 and the new one 0 to 0.2.
        var rest = (to - end) % end;
        time = StartDelay + rest;
        Throw(0, rest, rest);
    }

    /// <summary>What comes between two moments of a round.</summary>
    /// <param name="ago">Seconds since the first of them.</param>
    void Throw(double from, double to, double ago)
    {
        if (!Emitting)
            return;
        // The start counts and the end does not, so a burst on the border of two steps comes once.
        foreach (var burst in Bursts)
            if (burst.Time >= from && burst.Time < to)
                Emit(burst.Count, 0, 0);
        if (!(EmissionRate > 0))
            return;
        var interval = 1 / EmissionRate;
        // Age of the first particle at the step's end. At 10 a second, with 0.5 due and a step of
        // 0.2, it is 0.2 - 0.05 = 0.15; due becomes 2.5, so two come, aged 0.15 and 0.05, and 0.5
        // stays due.
        var first = ago - (1 - due) * interval;
        due += (to - from) * EmissionRate;
        var count = (int)Math.Min(due, MaxParticles);
        due = due > MaxParticles ? 0 : due - count;
        Emit(count, (float)first, interval);
    }

    /// <param name="age">Of the first; each later one is younger by the interval.</param>
    void Emit(int count, float age, float interval)
    {
        count = Math.Min(count, MaxParticles - Count);
        // The budget shared by all systems may grant fewer than asked, or none.
        if (count <= 0 || (count = Runtime.Current.Particles.Take(count)) == 0)
            return;
        if (particles.Length < Count + count)
            Array.Resize(ref particles, Math.Min(Math.Max(Count + count, particles.Length * 2), MaxParticles));

        // Of its own kind for each system, and the same again in a repeated run.
        random ??= new Random(InstanceId());
        var place = InWorldSpace ? Transform.Position : Vector3.Zero;
        var rotation = InWorldSpace ? Transform.Rotation : Quaternion.Identity;
        var colour = (Colour32)StartColour;
        var pull = Pull;
        var narrowest = MathF.Cos(Math.Clamp(Angle, 0, 180) * Maths.DegreesToRadians);
        for (var i = 0; i < count; i++, age -= interval)
        {
            var lived = Math.Max(age, 0);
            var lifetime = StartLifetime * Chance();
            // One whose life would be over already takes no place in the array.
            if (!(lifetime > lived))
                continue;
            var start = place + Vector3.Transform(OnDisc(), rotation);
            var velocity = Vector3.Transform(Direction(narrowest), rotation) * (StartSpeed * Chance());
            particles[Count++] = new Particle
            {
                Position = start + velocity * lived + pull * (lived * lived / 2),
                Velocity = velocity + pull * lived,
                Size = StartSize * Chance(),
                Colour = colour,
                Lifetime = lifetime,
                Remaining = lifetime - lived,
            };
        }
    }

    /// <summary>
    /// A Variation of 0.4 gives factors above 0.6 and up to 1.
    /// </summary>
    float Chance() => Variation > 0 ? 1 - random!.NextSingle() * Math.Min(Variation, 1) : 1;

    /// <summary>All directions inside the cone are equally likely.</summary>
    Vector3 Direction(float narrowest)
    {
        // Equal slices of height on a sphere have equal area, so an even z spreads directions
        // evenly. At 180 degrees narrowest is -1 and z covers the whole sphere.
        var z = float.Lerp(1, narrowest, random!.NextSingle());
        var (sine, cosine) = MathF.SinCos(random.NextSingle() * MathF.Tau);
        var side = MathF.Sqrt(Math.Max(0, 1 - z * z));
        return new Vector3(side * cosine, side * sine, z);
    }

    Vector3 OnDisc()
    {
        if (Radius == 0)
            return default;
        var (sine, cosine) = MathF.SinCos(random!.NextSingle() * MathF.Tau);
        // The root evens out the area: a quarter of the particles fall within half the radius.
        return new Vector3(cosine, sine, 0) * (Radius * MathF.Sqrt(random.NextSingle()));
    }

    /// <summary>How large a particle may become in its life, counted in its size.</summary>
    float Growth()
    {
        var growth = 1f;
        for (var i = 0; i < (SizeOverLife?.Length ?? 0); i++)
            growth = Math.Max(growth, SizeOverLife![i].Value);
        return growth;
    }

    Bounds Measure()
    {
        if (Count == 0)
            return default;
        var (min, max, size) = (new Vector3(float.MaxValue), new Vector3(float.MinValue), 0f);
        foreach (ref readonly var particle in Particles)
        {
            min = Vector3.Min(min, particle.Position);
            max = Vector3.Max(max, particle.Position);
            size = Math.Max(size, particle.Size);
        }

        // A corner lies about 0.71 sizes from the centre, so a whole size covers the picture
        // however it is turned.
        size *= Growth();
        return Bounds.MinMax(min - new Vector3(size), max + new Vector3(size));
    }
}
