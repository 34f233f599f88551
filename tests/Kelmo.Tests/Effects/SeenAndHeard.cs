using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>One thing in the world that a player sees or hears.</summary>
/// <param name="Numbers">Colour, place and size, as far as they are the same each time.</param>
sealed record SeenAndHeard(string Name, float[] Numbers)
{
    const float LeastAlpha = 0.05f;

    /// <summary>Sounds last as long as they do, however fast the frames come.</summary>
    public bool IsHeard { get; init; }

    public static List<SeenAndHeard> All()
    {
        var found = new List<SeenAndHeard>();
        foreach (var component in Resources.FindAll(typeof(Component)).Cast<Component>())
            if (component.SceneObject.Active && Describe(component) is { } thing)
                found.Add(thing);
        return found;
    }

    /// <summary>Nearly, since times are added up from other numbers each time.</summary>
    public bool IsLike(SeenAndHeard other) => Name == other.Name && Numbers.Length == other.Numbers.Length
        && Numbers.Zip(other.Numbers).All(static pair => !(MathF.Abs(pair.First - pair.Second) > 0.02f + MathF.Abs(pair.First) / 50));

    public override string ToString() => $"{Name} {string.Join(' ', Numbers.Select(static number => $"{number:0.00}"))}";

    static SeenAndHeard? Describe(Component component)
    {
        var thing = component switch
        {
            ParticleRenderer => null,
            Renderer { Enabled: true } renderer when EffectColours.Read(renderer) is { A: > LeastAlpha } colour =>
                new SeenAndHeard($"{component} {renderer.SharedMaterial}", [colour.R, colour.G, colour.B, colour.A < 1 - LeastAlpha ? 0 : 1]),
            ParticleSystem { Count: > 0 } or Light { Enabled: true } => new SeenAndHeard($"{component}", []),
            AudioSource { IsPlaying: true } source => new SeenAndHeard($"{component} {source.Clip}", []) { IsHeard = true },
            _ => null,
        };

        return thing == null || IsMovedByPhysics(component) ? thing
            : thing with { Numbers = [.. thing.Numbers, .. List(component.Transform.Position), .. List(component.Transform.LossyScale)] };
    }

    /// <summary>Physics goes on in steps of its own, also for parts that follow a body from outside.</summary>
    static bool IsMovedByPhysics(Component component) => component.FindComponentAbove<Rigidbody>() != null
        || component.FindComponentAbove<NcDetachParent>() is { Home: { } home } && IsMovedByPhysics(home);

    static float[] List(Vector3 place) => [place.X, place.Y, place.Z];
}
