using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets somebody walk over the ground by the arrow keys, where no game does.</summary>
public sealed class Move : ScriptComponent
{
    const float WalkSpeed = 5, RunSpeed = 10, DegreesPerMetre = 10;
    const string Moving = "moving", Run = "run", Idle = "idle";

    /// <summary>Metres a second. Left shift doubles it.</summary>
    public float MoveSpeed = WalkSpeed;

    /// <summary>Kept for scenes that hold it, like the next one.</summary>
    public float Onetime = 1;

    public float show;

    Animator? animator;

    protected override void OnStart() => animator = SceneObject.FindComponent<Animator>();

    protected override void OnFrame()
    {
        var way = MoveSpeed * GameClock.FrameTime;
        Transform.Translate(0, 0, Input.Axis("Vertical") * way);
        Transform.Rotate(0, Input.Axis("Horizontal") * way * DegreesPerMetre, 0);
        MoveSpeed = Input.IsKeyHeld(KeyCode.LeftShift) ? RunSpeed : WalkSpeed;
        var place = Transform.Position;
        if (Ground.Find(place.X, place.Z, out var ground))
            Transform.Position = place with { Y = ground.Point.Y };
        if (animator == null)
            return;
        animator.SetBool(Moving, true);
        var state = Input.IsKeyHeld(KeyCode.W) || Input.IsKeyHeld(KeyCode.S) ? Run : Idle;
        if (!animator.CurrentState(0).IsName(state))
            animator.Play(state);
    }
}
