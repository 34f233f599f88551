using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>An object with two arms that clips move: how far a clip has gone shows in their height.</summary>
internal static class Puppet
{
    /// <summary>Idle moves the left arm only; walk and hit, one second long each, both.</summary>
    public static readonly ParameterInfo[] Parameters =
    [
        new("loop", ParameterKind.Bool), new("go", ParameterKind.Trigger), new("speed", ParameterKind.Float, 1),
    ];

    public static Animator Add(Controller controller)
    {
        var root = new SceneObject("puppet");
        foreach (var name in (string[])["left", "right"])
            new SceneObject(name).Transform.SetParent(root.Transform);
        var animator = root.AddComponent<Animator>();
        animator.Controller = controller;
        return animator;
    }

    public static Controller Controller(params ControllerTransition[] transitions) => new(Parameters,
    [
        new ControllerLayer("base", State("idle", Clip(0, 0, "left")), State("walk", Clip(0, 1)),
            State("hit", Clip(10, 20)))
        {
            Transitions = transitions,
        },
        new ControllerLayer("upper", State("none", null), State("wave", Clip(50, 50, "right"))),
    ]);

    public static ControllerState State(string name, AnimationClip? clip) => new(name, clip) { LoopParameter = "loop" };

    /// <summary>Lifts arms evenly from one height to another.</summary>
    public static AnimationClip Clip(float from, float to, params string[] arms) => Clip(from, to, 1, arms);

    public static AnimationClip Clip(float from, float to, float seconds, params string[] arms)
    {
        var clip = new AnimationClip { Name = $"{from} to {to}" };
        foreach (var arm in arms.Length == 0 ? ["left", "right"] : arms)
            clip.SetCurve(arm, typeof(Transform), "LocalPosition.Y", AnimationCurve.Linear(0, from, seconds, to));
        return clip;
    }

    public static float Left(Component puppet) => Height(puppet, "left");

    public static float Right(Component puppet) => Height(puppet, "right");

    static float Height(Component puppet, string arm) => puppet.Transform.Find(arm)!.LocalPosition.Y;
}
