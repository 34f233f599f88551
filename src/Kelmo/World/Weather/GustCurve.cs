using Kelmo.Engine;

namespace Kelmo;

/// <summary>The wind that drives drops aside: calm, then a gust that grows, holds on and dies away.</summary>
/// <param name="weakening">How fast a gust ends, as part of the speed with which it came.</param>
sealed class GustCurve(float weakening)
{
    Phase phase;
    float timer;

    enum Phase
    {
        Calm,
        Growing,
        Strong,
        Weakening,
    }

    public bool Enabled { get; set; } = true;

    /// <summary>Metres a second that are left when a gust is over.</summary>
    public float Floor { get; set; }

    /// <summary>Metres a second at the height of a gust, and gained in each second until then.</summary>
    public float Peak { get; set; } = 6;

    /// <summary>Seconds between gusts.</summary>
    public float Calm { get; set; } = 15;

    /// <summary>Seconds for which a gust keeps its strength.</summary>
    public float Hold { get; set; } = 5;

    /// <summary>Metres a second, to the right.</summary>
    public float Drift { get; private set; }

    public void Reset() => (phase, timer, Drift) = (Phase.Calm, 0, 0);

    /// <returns>True when a gust begins.</returns>
    public bool Step()
    {
        var seconds = GameClock.FrameTime;
        switch (Enabled ? phase : null as Phase?)
        {
            case Phase.Calm when IsOver(Calm):
                phase = Phase.Growing;
                return true;
            case Phase.Growing:
                Drift += Peak * seconds;
                if (Drift < Peak)
                    break;
                (Drift, phase) = (Peak, Phase.Strong);
                break;
            case Phase.Strong when IsOver(Hold):
                phase = Phase.Weakening;
                break;
            case Phase.Weakening:
                Drift -= Peak * seconds * weakening;
                if (Drift >= Floor)
                    break;
                (Drift, phase) = (Floor, Phase.Calm);
                break;
        }

        return false;
    }

    bool IsOver(float duration)
    {
        timer += GameClock.FrameTime;
        if (timer <= duration)
            return false;
        timer = 0;
        return true;
    }
}
