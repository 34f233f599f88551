/*
 * Builds the scene for a sword exercise: a post wrapped in straw, a particle system for the chips
 * and a swordsman driven by Practice. Practice sits on the same object as the animator, so the
 * attack clip's event can reach its Hit method.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class Fighter : Demo
{
    public override string Summary =>
        "a swordsman who runs round a post, stops and strikes: states that fade into each other";

    public override void Build()
    {
        var material = Stage.Build(new Vector3(0, 1.7f, -4.7f), new Vector3(0, 0.8f, 0));
        var post = new MeshBuilder { Colour = new Colour(0.45f, 0.3f, 0.2f, 0) };
        post.AddLathe(default, 12, new(0.2f, 0), new(0.13f, 0.15f), new(0.12f, 1.5f), new(0, 1.55f));
        post.Colour = new Colour(0.85f, 0.7f, 0.42f, 0);
        post.AddLathe(default, 14, new(0.14f, 0.55f), new(0.22f, 0.65f), new(0.24f, 0.95f), new(0.2f, 1.2f),
            new(0.13f, 1.25f));
        var target = Stage.Add(post.Build("Post"), material, default);

        // The emission rate is zero, so straw flies only when Practice.Hit asks for a burst.
        var straw = Stage.AddParticles(target, new Vector3(0, 0.95f, 0), Vector3.UnitY);
        (straw.EmissionRate, straw.StartLifetime, straw.StartSpeed, straw.Angle) = (0, 0.7f, 2.6f, 80);
        (straw.Gravity, straw.Variation, straw.StartSize) = (7, 0.6f, 0.09f);
        (straw.Radius, straw.StartColour) = (0.2f, new Colour(0.97f, 0.82f, 0.45f));

        var fighter = Swordsman.Add(material);
        fighter.SceneObject.AddComponent<Practice>().Straw = straw;
    }
}
