/*
 * Puts a swordsman on the stage who is moved by a Move component, and shows him twice: normally on
 * the left, and through DebugOverdrawMode on the right. Both cameras follow him with the same
 * settings, so the halves can be compared point by point. A ribbon hangs on his sword hand, and a
 * fire nearby adds more see-through layers.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class BladeWalk : Demo
{
    /// <summary>
    /// Has to match the bone names in Swordsman, as the hand is looked up by this path from the
    /// figure's root.
    /// </summary>
    const string Hand = "Hips/Chest/RightArm/Hand";

    public override string Summary =>
        "a swordsman to lead by W A S D, with a ribbon behind his blade; on the right, how often each point is drawn";

    public override void Build()
    {
        var material = Stage.Build(default, Vector3.UnitZ);
        // These are the names Stage gives its two ground meshes. The collider takes the very mesh
        // that is drawn, so the two agree in shape.
        foreach (var name in (string[])["Grass", "Paving"])
        {
            var ground = SceneObject.Find(name)!;
            ground.Layer = ClientParts.Of<GameDefines>().LayerGround;
            ground.AddComponent<MeshCollider>().Mesh = ground.FindComponent<MeshFilter>()!.SharedMesh;
        }

        var hero = Swordsman.Add(material);
        // Replaces the controller that Swordsman.Add has set. This one has no transitions, so the
        // states must be chosen from outside.
        hero.Controller = Swordsman.Walker();
        hero.SceneObject.AddComponent<Move>();
        AddRibbon(hero.Transform.Find(Hand)!);
        AddFire(new Vector3(2.2f, 0.05f, 1.5f));

        var left = Camera.Main!;
        EngineObject.Destroy(left.SceneObject.FindComponent<AfternoonLight>());
        var right = new SceneObject("How often", typeof(Camera), typeof(DebugOverdrawMode)).FindComponent<Camera>()!;
        (left.ViewportRect, right.ViewportRect) = (new Rect(0, 0, 0.5f, 1), new Rect(0.5f, 0, 0.5f, 1));
        foreach (var camera in (Camera[])[left, right])
        {
            camera.FieldOfView = 40;
            var follow = camera.SceneObject.AddComponent<CameraFollow>();
            (follow.role, follow.initialDistance, follow.initialAngle, follow.initialHeight) = (hero.Transform, 7, 25, 0.8f);
        }
    }

    static void AddRibbon(Transform hand)
    {
        var edge = new SceneObject("Edge");
        edge.Transform.SetParent(hand, keepWorld: false);
        // The hand joint is at height 0.74, so this lies at 0.56, the height of the blade. The
        // blade reaches from 0.13 to 0.87 in front of the hand; the ribbon starts at 0.2 and its
        // tip size of 0.65 takes it to 0.85.
        edge.Transform.LocalPosition = new Vector3(0, -0.18f, 0.2f);
        edge.AddComponent<MeshRenderer>().SharedMaterial =
            new Material(ShaderHost.ReadEmbedded(typeof(Stage).Assembly, "Glow.shader"));
        // Stays off until the ribbon has all its values, so that it doesn't start with its
        // defaults.
        edge.SetActive(false);
        var ribbon = edge.AddComponent<NcTrailTexture>();
        (ribbon.m_TipAxis, ribbon.m_fTipSize, ribbon.m_fLifeTime) = (BillboardAxis.AXIS_FORWARD, 0.65f, 0.5f);
        (ribbon.m_fMinVertexDistance, ribbon.m_bInterpolation, ribbon.m_nMaxSmoothCount) = (0.05f, true, 40);
        ribbon.m_Colors = [new Colour(0.5f, 0.65f, 0.8f, 0.7f), new Colour(0.3f, 0.5f, 1, 0)];
        edge.SetActive(true);
    }

    /// <summary>Bursts of sparks, with rests between them.</summary>
    static void AddFire(Vector3 place)
    {
        var fire = Stage.AddParticles(new SceneObject("Fire").Transform, place, Vector3.UnitY);
        (fire.StartLifetime, fire.StartSpeed, fire.StartSize) = (1.3f, 1.4f, 0.35f);
        (fire.Angle, fire.Radius, fire.EmissionRate, fire.Variation) = (15, 0.2f, 60, 0.4f);
        fire.StartColour = new Colour(1, 0.6f, 0.25f, 0.5f);
        var times = fire.SceneObject.AddComponent<NcParticleSystem>();
        (times.m_fEmitTime, times.m_fSleepTime) = (2, 0.7f);
    }
}
