/*
 * Leads a swordsman through a round of five seconds, worked out anew each frame from the game
 * clock. The animator gets only a speed and an attack trigger; position and heading are set here.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Runs half the way round the middle, stops, turns to it and strikes.</summary>
public sealed class Practice : ScriptComponent
{
    /// <summary>
    /// The speed is chosen so that one run covers exactly 180 degrees, whatever its length.
    /// </summary>
    const float Round = 5, Running = 2.2f, Away = 1.1f, Speed = 180 / Running, TurnSpeed = 420;

    float angle = 90;
    int strikes;

    public ParticleSystem? Straw { get; set; }

    /// <summary>Called by the clip when the sword arrives.</summary>
    public void Hit() => Straw?.Emit(14);

    protected override void OnFrame()
    {
        var animator = this.FindComponent<Animator>()!;
        var time = GameClock.Time % Round;
        var isRunning = time < Running;
        if (isRunning)
            (angle, strikes) = (angle + Speed * GameClock.FrameTime, 0);
        animator.SetFloat("speed", isRunning ? 1 : 0);
        // Counting the strikes lets each trigger fire once: they come at 2.7, 3.7 and 4.7 seconds,
        // and the next run sets the count back.
        if (time > Running + 0.5f + strikes)
        {
            strikes++;
            animator.SetTrigger("attack");
        }

        var (sine, cosine) = MathF.SinCos(angle * Maths.DegreesToRadians);
        Transform.Position = new Vector3(sine * Away, 0.05f, cosine * Away);
        var wanted = isRunning ? angle + 90 : angle + 180;
        // Takes the shorter way round: from 350 to a wanted 30 the difference is -320, which
        // becomes 40.
        var missing = MathF.IEEERemainder(wanted - Transform.EulerAngles.Y, 360);
        var turn = Math.Clamp(missing, -TurnSpeed * GameClock.FrameTime, TurnSpeed * GameClock.FrameTime);
        Transform.EulerAngles = new Vector3(0, Transform.EulerAngles.Y + turn, 0);
    }
}
