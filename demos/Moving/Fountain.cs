/*
 * Builds a fountain from turned outlines and two particle systems. The stone carries both the jet,
 * which starts at the top of the pillar, and the mist, which rises where the water lands.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class Fountain : Demo
{
    /// <summary>
    /// The basin's edge, the water at 0.5 and the mist at 0.52 are all reckoned from this height,
    /// so they move together.
    /// </summary>
    const float Rim = 0.62f;

    public override string Summary => "a fountain: water that rises, falls and splashes";

    public override void Build()
    {
        var material = Stage.Build(new Vector3(0, 2.6f, -7.5f), new Vector3(0, 1.35f, 0));
        var basin = new MeshBuilder { Colour = new Colour(0.72f, 0.7f, 0.66f, 0) };
        // The outline climbs the outside, crosses the rim and goes down the inner wall at radius
        // 1.5. The water disc is 1.52 wide, a little into the stone, so no gap shows.
        basin.AddLathe(default, 40, new(1.75f, 0), new(1.8f, 0.12f), new(1.62f, 0.16f), new(1.6f, Rim - 0.1f),
            new(1.78f, Rim), new(1.6f, Rim + 0.03f), new(1.5f, Rim - 0.05f), new(1.5f, 0.3f));
        basin.AddLathe(default, 24, new(0.3f, 0), new(0.16f, 0.5f), new(0.13f, 1.1f), new(0.5f, 1.3f),
            new(0.54f, 1.36f), new(0.1f, 1.3f), new(0.07f, 1.5f), new(0, 1.5f));
        var stone = Stage.Add(basin.Build("Basin"), material, default);
        var water = new MeshBuilder { Colour = new Colour(0.3f, 0.5f, 0.58f, 0) };
        Stage.Add(water.AddLathe(default, 40, new(1.52f, Rim - 0.12f), new(0, Rim - 0.12f)).Build("Water"), material,
            default);

        // About 2600 * 1.3 = 3380 drops live at once, which is below the limit of 5000. A drop
        // sent straight up at 5.2 falls back to the water after about 1.23 seconds, just before
        // its life ends.
        var jet = Stage.AddParticles(stone, new Vector3(0, 1.5f, 0), Vector3.UnitY);
        (jet.EmissionRate, jet.MaxParticles, jet.StartLifetime, jet.StartSpeed) = (2600, 5000, 1.3f, 5.2f);
        (jet.Angle, jet.Radius, jet.Gravity, jet.Variation) = (11, 0.03f, 9.81f, 0.14f);
        (jet.StartSize, jet.StartColour) = (0.06f, new Colour(0.86f, 0.94f, 1, 0.6f));
        jet.SizeOverLife = AnimationCurve.Linear(0, 0.6f, 1, 1.5f);
        jet.ColourOverLife = Fading(0.75f);

        var mist = Stage.AddParticles(stone, new Vector3(0, Rim - 0.1f, 0), Vector3.UnitY);
        (mist.EmissionRate, mist.StartLifetime, mist.StartSpeed, mist.Angle) = (160, 0.7f, 0.8f, 70);
        (mist.Radius, mist.Gravity, mist.Variation) = (1.3f, 1.2f, 0.5f);
        (mist.StartSize, mist.StartColour) = (0.3f, new Colour(0.9f, 0.95f, 1, 0.22f));
        mist.ColourOverLife = Fading(0.2f);
    }

    /// <summary>
    /// Full strength up to the given share of life, then down to nothing at the end. For the jet,
    /// 0.75 of 1.3 seconds means that fading starts near 0.98.
    /// </summary>
    static Gradient Fading(float from) => new() { AlphaKeys = [new(1, 0), new(1, from), new(0, 1)] };
}
