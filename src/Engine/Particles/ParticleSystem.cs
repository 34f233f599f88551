using System.Numerics;
using System.Runtime.CompilerServices;

namespace Kelmo.Engine;

/// <summary>
/// Throws out particles that fly, age and vanish. A <see cref="ParticleRenderer"/> on the same object shows them.
/// </summary>
public partial class ParticleSystem : Component
{
    /// <summary>A frame is never cut finer than this, however fast the system plays.</summary>
    const int MostSteps = 16;

    Particle[] particles = [];
    Random? random;
    double time;
    double due;
    bool isEmitting;
    bool isPaused;

    /// <summary>Seconds of one round, its delay apart.</summary>
    [Stored]
    public float Duration { get; set; } = 5;

    /// <summary>Rounds follow each other until somebody stops the system.</summary>
    [Stored]
    public bool Loop { get; set; } = true;

    /// <summary>Each time that the object becomes active.</summary>
    [Stored]
    public bool PlayOnActivation { get; set; } = true;

    /// <summary>Seconds from play to the first particle.</summary>
    [Stored]
    public float StartDelay { get; set; }

    [Stored]
    public float StartLifetime { get; set; } = 5;

    [Stored]
    public float StartSpeed { get; set; } = 5;

    [Stored]
    public float StartSize { get; set; } = 1;

    [Stored]
    public Colour StartColour { get; set; } = Colour.White;

    /// <summary>
    /// By how much lifetime, speed and size may fall short of their start values, each by chance, 0 to 1.
    /// </summary>
    [Stored]
    public float Variation { get; set; }

    /// <summary>Degrees between forward and the outermost way that particles take; 180 is everywhere.</summary>
    [Stored]
    public float Angle { get; set; } = 180;

    /// <summary>Of the disc, facing forward, on which particles begin.</summary>
    [Stored]
    public float Radius { get; set; }

    /// <summary>Metres a second, each second, down in the world; below 0 particles rise.</summary>
    [Stored]
    public float Gravity { get; set; }

    /// <summary>Off: only bursts by <see cref="Emit"/> come.</summary>
    [Stored]
    public bool Emitting { get; set; } = true;

    /// <summary>Particles a second.</summary>
    [Stored]
    public float EmissionRate { get; set; } = 10;

    [Stored]
    public ParticleBurst[] Bursts { get; set => field = value ?? []; } = [];

    /// <summary>While so many live, no more come.</summary>
    [Stored]
    public int MaxParticles { get; set; } = 1000;

    [Stored]
    public float PlaybackSpeed { get; set; } = 1;

    /// <summary>Particles stay where they are when the object moves.</summary>
    [Stored]
    public bool InWorldSpace { get; set; }

    /// <summary>Factor on each particle's colour over its life.</summary>
    [Stored]
    public Gradient? ColourOverLife { get; set; }

    /// <summary>Factor on each particle's size over its life, from 0 to 1.</summary>
    [Stored]
    public AnimationCurve? SizeOverLife { get; set; }

    /// <summary>Seconds since the round began, its delay included.</summary>
    public float Time
    {
        get => (float)time;
        set => time = float.IsFinite(value) ? value : 0;
    }

    /// <summary>True until the system is stopped or the last particle of the last round is gone.</summary>
    public bool IsPlaying { get; private set; }

    public bool IsPaused => isPaused;

    public int Count { get; private set; }

    /// <summary>The living ones, oldest first. Good until the system's next step.</summary>
    public Span<Particle> Particles => particles.AsSpan(0, Count);

    /// <summary>Living particles of all systems.</summary>
    public static int TotalCount => Runtime.Current.Particles.LiveCount;

    /// <summary>In the world: the larger the object, the larger the particles and the ways between it and them.</summary>
    internal bool GrowsWithObject { get; set; }

    /// <summary>Around all particles, in their space.</summary>
    internal Bounds Bounds { get; private set; }

    /// <summary>
    /// Goes on after a pause, else begins a round unless one is running. On inactive objects nothing begins.
    /// </summary>
    public void Play(bool withChildren = true) => Each(withChildren, static system =>
    {
        var goesOn = system.isPaused || system is { IsPlaying: true, isEmitting: true };
        system.isPaused = false;
        if (!system.IsRunning || goesOn)
            return;
        system.IsPlaying = system.isEmitting = true;
        system.time = system.due = 0;
    });

    public void Pause(bool withChildren = true) =>
        Each(withChildren, static system => system.isPaused = system.IsPlaying);

    /// <summary>No more particles come; those that live stay until their end.</summary>
    public void Stop(bool withChildren = true) =>
        Each(withChildren, static system => system.IsPlaying = system.isEmitting = system.isPaused = false);

    public void Clear(bool withChildren = true) => Each(withChildren, static system => system.Count = 0);

    /// <summary>Throws out some particles at once.</summary>
    public void Emit(int count) => Emit(count, 0, 0);

    internal void Advance(double seconds, double longestStep)
    {
        seconds *= PlaybackSpeed;
        if (isPaused || !(IsPlaying || Count > 0) || !(seconds > 0) || !double.IsFinite(seconds))
            return;
        var steps = Math.Clamp((int)Math.Ceiling(seconds / longestStep), 1, MostSteps);
        for (var i = 0; i < steps; i++)
            Step(seconds / steps);
        Bounds = Measure();
        if (IsPlaying && !isEmitting && Count == 0)
            IsPlaying = false;
    }

    internal override long HeldBytes => particles.Length * (long)Unsafe.SizeOf<Particle>();

    private protected override void OnActivated()
    {
        Runtime.Current.Particles.Add(this);
        if (PlayOnActivation)
            Play(withChildren: false);
    }

    private protected override void OnDeactivated()
    {
        Runtime.Current.Particles.Remove(this);
        Stop(withChildren: false);
        Clear(withChildren: false);
    }

    void Each(bool withChildren, Action<ParticleSystem> action)
    {
        action(this);
        if (withChildren)
            EachBelow(SceneObject.Node, action);
    }

    static void EachBelow(Node node, Action<ParticleSystem> action)
    {
        foreach (var child in node.Children)
        {
            foreach (var part in child.Owner.Parts)
                if (part is ParticleSystem system)
                    action(system);
            EachBelow(child, action);
        }
    }
}
