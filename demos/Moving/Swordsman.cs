/*
 * Builds a whole animated figure in code: a skeleton, one mesh bound to it, and the clips with
 * their controller. The Bones table ties them together: its order gives the bone numbers in the
 * mesh, the bind poses and the renderer's bone list, and its paths are the names by which the
 * clips find what they move. Add joins all this and returns the animator, which plays idle, run or
 * attack by the parameters "speed" and "attack". Whoever adds the figure drives those parameters,
 * or puts in the controller from Walker.
 */
using System.Numerics;
using Kelmo.Engine;
using Matrix4x4 = Kelmo.Engine.Matrix4x4;

namespace Kelmo.Demos;

/// <summary>A small fighter: one skinned mesh, and clips made of curves.</summary>
internal static class Swordsman
{
    static readonly Colour Skin = new(0.95f, 0.77f, 0.62f, 0), Hair = new(0.36f, 0.2f, 0.13f, 0),
        Steel = new(0.78f, 0.82f, 0.86f, 0);
    static readonly Colour Cloth = new(0.2f, 0.42f, 0.4f, 0), Red = new(0.7f, 0.2f, 0.17f, 0),
        Leather = new(0.4f, 0.25f, 0.16f, 0);

    /// <summary>Path and joint of each bone, parents first.</summary>
    static readonly (string Path, Vector3 Joint)[] Bones =
    [
        ("Hips", new(0, 0.6f, 0)),
        ("Hips/Chest", new(0, 0.72f, 0)),
        ("Hips/Chest/Head", new(0, 1.02f, 0)),
        ("Hips/Chest/Cape", new(0, 0.98f, -0.15f)),
        ("Hips/Chest/LeftArm", new(-0.22f, 0.95f, 0)),
        ("Hips/Chest/LeftArm/Hand", new(-0.22f, 0.74f, 0)),
        ("Hips/Chest/RightArm", new(0.22f, 0.95f, 0)),
        ("Hips/Chest/RightArm/Hand", new(0.22f, 0.74f, 0)),
        ("Hips/LeftLeg", new(-0.1f, 0.58f, 0)),
        ("Hips/LeftLeg/Foot", new(-0.1f, 0.32f, 0)),
        ("Hips/RightLeg", new(0.1f, 0.58f, 0)),
        ("Hips/RightLeg/Foot", new(0.1f, 0.32f, 0)),
    ];

    public static Animator Add(Material material)
    {
        var figure = new SceneObject("Swordsman");
        var bones = new Transform[Bones.Length];
        for (var i = 0; i < bones.Length; i++)
        {
            var path = Bones[i].Path;
            // For "Hips/Chest/Head" the last part is the name and "Hips/Chest" the parent. "Hips"
            // has no slash, so the index is -1: the name starts at 0 and the parent is the figure
            // itself.
            var parent = path.LastIndexOf('/');
            bones[i] = new SceneObject(path[(parent + 1)..]).Transform;
            // The parent is looked up among the objects made so far, which is why a bone must
            // stand after its parent in the table.
            bones[i].SetParent(parent < 0 ? figure.Transform : figure.Transform.Find(path[..parent]), false);
            // Joints are given in the space of the figure, which still stands at the origin, so
            // the world position is set and only after the parent. The chest at 0.72 thus ends up
            // 0.12 above the hips.
            bones[i].Position = Bones[i].Joint;
        }

        var skin = figure.AddComponent<SkinnedMeshRenderer>();
        (skin.SharedMesh, skin.SharedMaterial, skin.Bones) = (BuildMesh(), material, bones);
        var animator = figure.AddComponent<Animator>();
        animator.Controller = BuildController();
        return animator;
    }

    /// <summary>For whoever chooses between standing and running himself.</summary>
    public static Controller Walker() =>
        new([new("moving", ParameterKind.Bool)], [new ControllerLayer("base", new("idle", Idle()), new("run", Run()))]);

    /// <summary>
    /// Every part belongs wholly to one bone, so parts overlap at the joints to hide the gaps when
    /// limbs bend. Coordinates are those of the resting figure, with the feet at height 0.
    /// </summary>
    static Mesh BuildMesh()
    {
        var builder = new MeshBuilder();
        Part("Hips", Leather, default, new(0.165f, 0.58f), new(0.18f, 0.62f), new(0.17f, 0.7f));
        Part("Hips", Cloth, default, new(0.23f, 0.46f), new(0.16f, 0.66f));
        Part("Chest", Cloth, default, new(0.16f, 0.66f), new(0.19f, 0.8f), new(0.19f, 0.92f), new(0.08f, 1.02f));
        Part("Chest", Red, default, new(0.1f, 0.96f), new(0.17f, 0.99f), new(0.1f, 1.06f));
        Part("Head", Skin, default, Figure.Ball(1.24f, 0.24f, 0.22f));
        Part("Head", Hair, new Vector3(0, 0, -0.035f), new(0.2f, 1.16f), new(0.262f, 1.27f), new(0.23f, 1.4f),
            new(0.12f, 1.5f), new(0, 1.53f));
        foreach (var side in (int[])[-1, 1])
            Box("Head", Hair, new Vector3(0.085f * side, 1.21f, 0.225f), new Vector3(0.035f, 0.075f, 0.03f));
        Box("Cape", Red, new Vector3(0, 0.72f, -0.17f), new Vector3(0.34f, 0.52f, 0.03f));
        // The side mirrors the limbs: -1 puts the left ones at negative X, where the table has
        // their joints.
        foreach (var (name, side) in ((string, int)[])[("Left", -1), ("Right", 1)])
        {
            var (arm, leg) = (new Vector3(0.22f * side, 0, 0), new Vector3(0.1f * side, 0, 0));
            Part(name + "Arm", Steel, arm, Figure.Ball(0.94f, 0.085f, 0.075f));
            Part(name + "Arm", Cloth, arm, new(0.05f, 0.71f), new(0.065f, 0.93f));
            Part(name + "Arm/Hand", Cloth, arm, new(0.062f, 0.6f), new(0.05f, 0.76f));
            Part(name + "Arm/Hand", Skin, arm, Figure.Ball(0.57f, 0.055f, 0.06f));
            Part(name + "Leg", Leather, leg, new(0.07f, 0.3f), new(0.085f, 0.6f));
            Part(name + "Leg/Foot", Leather, leg, new(0.07f, 0.05f), new(0.08f, 0.3f), new(0.095f, 0.34f),
                new(0.06f, 0.35f));
            Box(name + "Leg/Foot", Leather, leg + new Vector3(0, 0.045f, 0.045f), new Vector3(0.14f, 0.09f, 0.25f));
        }

        // The centre of the right fist. The blade is 0.74 long about a point 0.5 ahead, so it runs
        // from 0.13 to 0.87, just in front of the guard at 0.1.
        var hand = new Vector3(0.22f, 0.56f, 0);
        Box("RightArm/Hand", Steel, hand + new Vector3(0, 0, 0.5f), new Vector3(0.02f, 0.07f, 0.74f));
        Box("RightArm/Hand", Leather, hand + new Vector3(0, 0, 0.1f), new Vector3(0.05f, 0.2f, 0.04f));
        var mesh = builder.Build("Swordsman");
        // In the resting pose no bone is turned, so moving by the negative joint is the whole
        // inverse. A point of the head at height 1.24 becomes 0.22 above its joint at 1.02.
        mesh.BindPoses = Array.ConvertAll(Bones, static bone => Matrix4x4.Translate(-bone.Joint));
        return mesh;

        // Each outline point is a radius and a height, turned about the centre in 14 sides.
        void Part(string bone, Colour colour, Vector3 centre, params Vector2[] outline)
        {
            Choose(bone, colour);
            builder.AddLathe(centre, 14, outline);
        }

        void Box(string bone, Colour colour, Vector3 centre, Vector3 size)
        {
            Choose(bone, colour);
            builder.AddBox(centre, size);
        }

        // The builder keeps bone and colour for whatever is added next, so this must run before
        // each shape. The bone is the first whose path ends in the text: "Hand" alone would find
        // the left one, so the arm is named too. A text that fits none gives -1.
        void Choose(string bone, Colour colour)
        {
            builder.Bone = Array.FindIndex(Bones, one => one.Path.EndsWith(bone, StringComparison.Ordinal));
            builder.Colour = colour;
        }
    }

    static Controller BuildController()
    {
        // Times are in seconds. The body draws back until about 0.2, strikes at 0.36 and is back
        // at its start by 0.75. No loop is set here, unlike in the other two clips.
        var attack = new AnimationClip { Name = "attack" };
        Move(attack, "Hips", "LocalPosition.Z", (0, 0), (0.2f, -0.05f), (0.36f, 0.16f), (0.75f, 0));
        Turn(attack, "Hips", 'Y', (0, 0), (0.22f, 28), (0.36f, -30), (0.5f, -26), (0.75f, 0));
        Turn(attack, "Hips/Chest", 'Y', (0, 0), (0.22f, 34), (0.36f, -36), (0.5f, -30), (0.75f, 0));
        Turn(attack, "Hips/Chest", 'X', (0, 0), (0.2f, -8), (0.36f, 22), (0.75f, 0));
        // The head turns against hips and chest so that he keeps his eyes on the target: while he
        // draws back, 28 + 34 - 50 leaves 12 degrees, and at the strike -30 - 36 + 50 leaves -16.
        Turn(attack, "Hips/Chest/Head", 'Y', (0, 0), (0.22f, -50), (0.36f, 50), (0.5f, 40), (0.75f, 0));
        // The arm starts and ends at -12 and the hand at -25, so the sword comes back to where it
        // began.
        Turn(attack, "Hips/Chest/RightArm", 'X', (0, -12), (0.2f, -185), (0.36f, -62), (0.5f, -50), (0.75f, -12));
        Turn(attack, "Hips/Chest/RightArm/Hand", 'X', (0, -25), (0.2f, -50), (0.36f, 18), (0.5f, 10), (0.75f, -25));
        Turn(attack, "Hips/Chest/LeftArm", 'X', (0, 0), (0.2f, -40), (0.36f, 50), (0.75f, 0));
        Turn(attack, "Hips/Chest/Cape", 'X', (0, 6), (0.25f, 4), (0.42f, 40), (0.75f, 6));
        Turn(attack, "Hips/LeftLeg", 'X', (0, 0), (0.36f, -42), (0.5f, -38), (0.75f, 0));
        Turn(attack, "Hips/LeftLeg/Foot", 'X', (0, 0), (0.36f, 34), (0.75f, 0));
        Turn(attack, "Hips/RightLeg", 'X', (0, 0), (0.36f, 32), (0.75f, 0));
        // Fires just before the arm reaches its lowest point at 0.36. The name must be that of a
        // method on the figure's object, as with Practice.Hit.
        attack.AddEvent(new AnimationEvent(0.34f, "Hit"));

        // Exactly 0.1 meets neither condition, so the state then stays as it is.
        var running = new ControllerCondition("speed", ConditionTest.Above, 0.1f);
        var standing = new ControllerCondition("speed", ConditionTest.Below, 0.1f);
        return new Controller(
            [new("speed", ParameterKind.Float), new("attack", ParameterKind.Trigger)],
            [
                new ControllerLayer("base", new("idle", Idle()), new("run", Run()), new("attack", attack))
                {
                    // The attack names no state to come from, so it can break into running as well
                    // as standing. It leads back only to idle, without a condition; a figure that
                    // should run after a strike therefore passes through idle first.
                    Transitions =
                    [
                        new("attack") { Duration = 0.1f, Conditions = [new("attack")] },
                        new("run") { From = "idle", Duration = 0.2f, Conditions = [running] },
                        new("idle") { From = "run", Duration = 0.25f, Conditions = [standing] },
                        new("idle") { From = "attack", Duration = 0.2f, After = 0.85f },
                    ],
                },
            ]);
    }

    /// <summary>
    /// All curves share the length of 2.2 seconds and end on their first value, so the loop has no
    /// jump.
    /// </summary>
    static AnimationClip Idle()
    {
        var clip = new AnimationClip { Name = "idle", WrapMode = AnimationWrapMode.Loop };
        // The key is the local position itself, not an offset: 0.6 is the height of the hip joint,
        // and he sinks by 0.015 as he breathes.
        Move(clip, "Hips", "LocalPosition.Y", (0, 0.6f), (1.1f, 0.585f), (2.2f, 0.6f));
        Turn(clip, "Hips/Chest", 'X', (0, 0), (1.1f, 3), (2.2f, 0));
        Turn(clip, "Hips/Chest/Head", 'Y', (0, -4), (1.1f, 8), (2.2f, -4));
        Turn(clip, "Hips/Chest/Cape", 'X', (0, 5), (1.1f, 9), (2.2f, 5));
        Turn(clip, "Hips/Chest/LeftArm", 'Z', (0, -6), (1.1f, -9), (2.2f, -6));
        Turn(clip, "Hips/Chest/RightArm", 'Z', (0, 6), (1.1f, 9), (2.2f, 6));
        Turn(clip, "Hips/Chest/RightArm/Hand", 'X', (0, -25), (1.1f, -30), (2.2f, -25));
        return clip;
    }

    static AnimationClip Run()
    {
        // One step of one leg. The loop takes two of them, 0.58 seconds, so every curve ends at
        // step * 2; changing this alters the pace of the whole clip.
        const float step = 0.29f;
        var clip = new AnimationClip { Name = "run", WrapMode = AnimationWrapMode.Loop };
        // The hips rise and fall once per step, so twice in the loop.
        Move(clip, "Hips", "LocalPosition.Y", (0, 0.57f), (step / 2, 0.64f), (step, 0.57f), (step * 1.5f, 0.64f),
            (step * 2, 0.57f));
        // Two equal keys hold a fixed lean over the whole loop. The head's -12 takes nearly all of
        // it back, so he looks ahead.
        Turn(clip, "Hips", 'X', (0, 14), (step * 2, 14));
        Turn(clip, "Hips/Chest", 'Y', (0, -12), (step, 12), (step * 2, -12));
        Turn(clip, "Hips/Chest/Head", 'X', (0, -12), (step * 2, -12));
        Turn(clip, "Hips/Chest/Cape", 'X', (0, 52), (step / 2, 60), (step, 52), (step * 1.5f, 60), (step * 2, 52));
        // The way gives the two sides opposite phases: the left leg starts at 52 and the right at
        // -52, and after one step they have changed over.
        foreach (var (side, way) in ((string, int)[])[("Left", 1), ("Right", -1)])
        {
            Turn(clip, $"Hips/{side}Leg", 'X', (0, 52 * way), (step, -58 * way), (step * 2, 52 * way));
            // The left knee goes through 50, 95, 10, 12 and 50, the right through 10, 12, 50, 95
            // and 10: the same bend, one step later.
            Turn(clip, $"Hips/{side}Leg/Foot", 'X', (0, 30 + 20 * way), (step / 2, way > 0 ? 95 : 12),
                (step, 30 - 20 * way), (step * 1.5f, way > 0 ? 12 : 95), (step * 2, 30 + 20 * way));
            // Each arm swings against the leg on its own side: the left one starts at -50 while
            // the left leg is at 52.
            Turn(clip, $"Hips/Chest/{side}Arm", 'X', (0, -50 * way), (step, 50 * way), (step * 2, -50 * way));
            Turn(clip, $"Hips/Chest/{side}Arm/Hand", 'X', (0, -70), (step * 2, -70));
        }

        return clip;
    }

    /// <summary>
    /// Angles are in degrees, and the axis must be a capital X, Y or Z, since it completes the
    /// property's name.
    /// </summary>
    static void Turn(AnimationClip clip, string bone, char axis, params (float Time, float Value)[] keys) =>
        Move(clip, bone, "LocalEulerAngles." + axis, keys);

    /// <summary>
    /// The bone is a path from the object with the animator, spelled as in the Bones table. Each
    /// call makes one curve for one property, so a bone that turns about two axes needs two calls.
    /// </summary>
    static void Move(AnimationClip clip, string bone, string property, params (float Time, float Value)[] keys)
    {
        var curve = new AnimationCurve();
        foreach (var (time, value) in keys)
            curve.AddKey(new Keyframe(time, value));
        clip.SetCurve(bone, typeof(Transform), property, curve);
    }
}
