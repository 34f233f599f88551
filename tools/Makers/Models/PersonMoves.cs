/*
 * Holds the clips for people, each a method that turns a moment t into bone rotations in degrees
 * and offsets in pose.Moves. The bone names are those of Person.MakeRig. Here t is a share of the
 * clip, so the lengths in All can change without touching the curves. Run and Wave first call
 * another move and then overwrite some bones, so that order matters. A move gives no value to the
 * bones it doesn't name.
 */
namespace Kelmo.Makers;

/// <summary>How people move. Positive pitch tips forward; a hanging arm or leg with positive pitch swings
/// back.</summary>
internal static class PersonMoves
{
    public static Clip[] All { get; } =
    [
        new("idle", 2.5f, Idle),
        new("walk", 0.9f, (pose, t) => Walk(pose, t, 30, 0.02f, 4)),
        new("run", 0.6f, Run),
        new("attack", 0.75f, Attack),
        new("skill", 1.1f, Skill),
        new("hit", 0.4f, Hit),
        new("die", 1.3f, Die),
        new("ride", 1.2f, Ride),
        new("wave", 1.6f, Wave),
    ];

    /// <summary>
    /// The hips' offset stays below zero, so breathing never lifts them above their rest height.
    /// The head turns against the chest with a slight delay, which keeps it nearly level.
    /// </summary>
    static void Idle(Pose pose, float t)
    {
        var breath = Ease.Wave(t);
        pose.Moves["hips"] = new(0, -0.008f + 0.006f * breath, 0);
        pose["chest"] = new(1.5f * breath, 0, 0);
        pose["head"] = new(-1.5f * Ease.Wave(t, -0.08f), 5 * Ease.Wave(t, 0.2f), 0);
        pose["arm_l"] = new(2 * breath, 0, 2 + 2 * breath);
        pose["arm_r"] = new(2 * breath, 0, -2 - 2 * breath);
        pose["elbow_l"] = pose["elbow_r"] = new(-12, 0, 0);
        pose["cape"] = new(3 + 2 * breath, 0, 0);
        pose["hem"] = new(3 * Ease.Wave(t, -0.2f), 0, 0);
    }

    /// <summary>
    /// Walk and run share this. Stride is the swing of the legs in degrees, bounce the rise of the
    /// hips and lean the forward tilt.
    /// </summary>
    static void Walk(Pose pose, float t, float stride, float bounce, float lean)
    {
        var swing = Ease.Wave(t);
        // The absolute value makes two rises in a cycle, one for each step. Taking off 0.9 keeps
        // the hips mostly below rest height: a bounce of 0.07 goes from -0.063 to 0.007.
        pose.Moves["hips"] = new(0.012f * Ease.Wave(t), bounce * (MathF.Abs(Ease.Wave(t, 0.25f)) - 0.9f), 0);
        pose["hips"] = new(lean, -6 * swing, 0);
        pose["chest"] = new(lean * 0.4f, 12 * swing, 0);
        // Rotations add up along the chain. The yaws of hips, chest and head are -6, 12 and -6
        // times swing, which cancel, so the face keeps looking ahead.
        pose["head"] = new(-lean, -6 * swing, 0);
        Leg("_r", t);
        Leg("_l", t + 0.5f);
        // Each arm moves in step with the opposite leg, hence the half cycle. Its elbow bends most
        // when the arm is in front.
        pose["arm_r"] = new(stride * 0.9f * Ease.Wave(t + 0.5f), 0, -4);
        pose["arm_l"] = new(stride * 0.9f * Ease.Wave(t), 0, 4);
        pose["elbow_r"] = new(-18 - 12 * Ease.Wave(t), 0, 0);
        pose["elbow_l"] = new(-18 - 12 * Ease.Wave(t + 0.5f), 0, 0);
        pose["cape"] = new(10 + lean + 4 * Ease.Wave(t * 2), 0, 2 * swing);
        pose["hem"] = new(8 + 6 * Ease.Wave(t * 2, -0.2f), 0, 0);

        void Leg(string side, float phase)
        {
            // The knee bends while the leg comes forward.
            pose["leg" + side] = new(stride * Ease.Wave(phase) - lean, 0, 0);
            // Only the positive half of the wave counts, so the leg is nearly straight while it
            // carries the weight. At full lift the knee reaches 6 + 51 = 57 degrees in a walk and
            // 91 in a run.
            var lift = MathF.Max(0, Ease.Wave(phase, -0.22f));
            pose["knee" + side] = new(6 + stride * 1.7f * lift, 0, 0);
            pose["foot" + side] = new(-4 + stride * 0.5f * Ease.Wave(phase, 0.1f), 0, 0);
        }
    }

    /// <summary>
    /// Walk has to come first: the lines after it replace its elbows, cape and hem, and a later
    /// call would undo them.
    /// </summary>
    static void Run(Pose pose, float t)
    {
        Walk(pose, t, 50, 0.07f, 13);
        pose["elbow_r"] = new(-75 - 15 * Ease.Wave(t), 0, 0);
        pose["elbow_l"] = new(-75 - 15 * Ease.Wave(t + 0.5f), 0, 0);
        pose["cape"] = new(44 + 5 * Ease.Wave(t * 2), 0, 0);
        pose["hem"] = new(14 + 12 * Ease.Wave(t * 2, -0.2f), 0, 0);
    }

    /// <summary>
    /// Draw winds up until 0.3 and cut takes over until 0.5; they overlap up to 0.48, so the arm
    /// doesn't pass through rest between them.
    /// </summary>
    static void Attack(Pose pose, float t)
    {
        var draw = Ease.Bump(0, 0.3f, 0.48f, t);
        var cut = Ease.Bump(0.3f, 0.5f, 1, t);
        pose.Moves["hips"] = new(0, -0.03f * cut - 0.01f * draw, 0.06f * cut - 0.03f * draw);
        // Hips and chest twist the same way and the head turns against them. At the height of the
        // draw, 24 + 34 - 40 leaves 18 degrees, so the eyes stay near the target.
        pose["hips"] = new(10 * cut - 4 * draw, 24 * draw - 22 * cut, 0);
        pose["chest"] = new(12 * cut - 6 * draw, 34 * draw - 34 * cut, 0);
        pose["head"] = new(-8 * cut, -40 * draw + 44 * cut, 0);
        pose["arm_r"] = new(-150 * draw - 62 * cut, -20 * cut, -24 * draw);
        pose["elbow_r"] = new(-68 * draw - 8 * cut, 0, 0);
        pose["hand_r"] = new(-30 * draw + 20 * cut, 0, 0);
        pose["arm_l"] = new(-30 * draw + 38 * cut, 0, 22 * (draw + cut) / 2);
        pose["elbow_l"] = new(-50 * draw - 30 * cut - 12, 0, 0);
        pose["leg_r"] = new(24 * cut + 8 * draw, 0, 0);
        pose["leg_l"] = new(-36 * cut, 0, 0);
        pose["knee_r"] = new(14 * cut + 10 * draw, 0, 0);
        pose["knee_l"] = new(30 * cut, 0, 0);
        pose["cape"] = new(6 + 22 * cut, 0, 10 * draw - 10 * cut);
        pose["hem"] = new(14 * Ease.Bump(0.4f, 0.65f, 1, t), 0, 0);
    }

    /// <summary>
    /// The crouch peaks at 0.22 and the leap at 0.5. In the crouch, leg, knee and foot add up to
    /// -42 + 80 - 38 = 0, which keeps the soles level; change one of them and the others must make
    /// up for it.
    /// </summary>
    static void Skill(Pose pose, float t)
    {
        var crouch = Ease.Bump(0, 0.22f, 0.4f, t);
        var rise = Ease.Bump(0.25f, 0.5f, 0.95f, t);
        pose.Moves["hips"] = new(0, -0.1f * crouch + 0.16f * rise, 0);
        pose["chest"] = new(22 * crouch - 14 * rise, 0, 0);
        pose["head"] = new(12 * crouch - 14 * rise, 0, 0);
        pose["arm_r"] = new(-40 * crouch - 168 * rise, 0, 20 * crouch - 10 * rise);
        pose["arm_l"] = new(-40 * crouch - 168 * rise, 0, -20 * crouch + 10 * rise);
        pose["elbow_r"] = pose["elbow_l"] = new(-70 * crouch - 10 * rise - 8, 0, 0);
        pose["leg_r"] = new(-42 * crouch + 12 * rise, 0, 0);
        pose["leg_l"] = new(-42 * crouch - 14 * rise, 0, 0);
        pose["knee_r"] = new(80 * crouch + 18 * rise, 0, 0);
        pose["knee_l"] = new(80 * crouch + 34 * rise, 0, 0);
        pose["foot_r"] = pose["foot_l"] = new(-38 * crouch + 24 * rise, 0, 0);
        pose["cape"] = new(8 + 34 * Ease.Bump(0.35f, 0.7f, 1, t), 0, 0);
        pose["hem"] = new(26 * Ease.Bump(0.4f, 0.78f, 1, t), 0, 0);
    }

    /// <summary>
    /// One push that is gone at 1. What remains then is the slight bend of 12 degrees in the elbows
    /// and 3 in the cape, as in Idle.
    /// </summary>
    static void Hit(Pose pose, float t)
    {
        var push = Ease.Bump(0, 0.25f, 1, t);
        pose.Moves["hips"] = new(0, -0.03f * push, -0.07f * push);
        pose["hips"] = new(-8 * push, 10 * push, 0);
        pose["chest"] = new(-14 * push, 12 * push, 0);
        pose["head"] = new(18 * push, 10 * push, 0);
        pose["arm_r"] = new(-34 * push, 0, -22 * push);
        pose["arm_l"] = new(-44 * push, 0, 26 * push);
        pose["elbow_r"] = pose["elbow_l"] = new(-12 - 50 * push, 0, 0);
        pose["leg_r"] = new(22 * push, 0, 0);
        pose["leg_l"] = new(-10 * push, 0, 0);
        pose["knee_l"] = new(20 * push, 0, 0);
        pose["cape"] = new(3 - 6 * push, 0, 0);
    }

    /// <summary>
    /// The knees give way first, then the body falls on its back. The factor sink * (1 - fall)
    /// fades the crouch out as the fall takes over, since sink itself stays at 1. At the end the
    /// hips lie at 0.5 - 0.37 = 0.13, and the small bounce comes only after the fall ends at 0.75.
    /// </summary>
    static void Die(Pose pose, float t)
    {
        var sink = Ease.Step(0, 0.4f, t);
        var fall = Ease.Step(0.3f, 0.75f, t);
        var bounce = Ease.Bump(0.75f, 0.82f, 0.92f, t);
        pose.Moves["hips"] = new(0, -0.12f * sink * (1 - fall) - 0.37f * fall + 0.03f * bounce, -0.12f * fall);
        pose["hips"] = new(12 * sink * (1 - fall) - 86 * fall, 0, 6 * fall);
        pose["chest"] = new(16 * sink * (1 - fall) - 3 * fall, 0, 0);
        pose["head"] = new(20 * sink * (1 - fall) + 12 * fall, 18 * fall, 0);
        pose["arm_r"] = new(-20 * sink, 0, -46 * fall);
        pose["arm_l"] = new(-30 * sink, 0, 58 * fall);
        pose["elbow_r"] = pose["elbow_l"] = new(-30 * sink + 14 * fall, 0, 0);
        pose["hand_r"] = new(84 * fall, 0, 0);
        pose["leg_r"] = new(-40 * sink * (1 - fall) - 10 * fall, 0, -10 * fall);
        pose["leg_l"] = new(-40 * sink * (1 - fall) - 24 * fall, 0, 12 * fall);
        pose["knee_r"] = new(70 * sink * (1 - fall) + 8 * fall, 0, 0);
        pose["knee_l"] = new(70 * sink * (1 - fall) + 40 * fall, 0, 0);
        pose["cape"] = new(4 + 6 * fall, 0, 0);
        pose["hem"] = new(6 * fall, 0, 0);
    }

    /// <summary>
    /// The hips sink from 0.5 to about 0.08 and the legs go forward and apart, so the feet end
    /// below the root's ground level. The root therefore belongs near the seat, not on the ground.
    /// </summary>
    static void Ride(Pose pose, float t)
    {
        var sway = Ease.Wave(t);
        pose.Moves["hips"] = new(0, -0.42f + 0.01f * sway, 0);
        pose["chest"] = new(5 + 2 * sway, 0, 0);
        pose["head"] = new(-4 - 2 * sway, 0, 0);
        pose["leg_r"] = new(-66, 44, 0);
        pose["leg_l"] = new(-66, -44, 0);
        pose["knee_r"] = pose["knee_l"] = new(58, 0, 0);
        pose["arm_r"] = new(-34 + 3 * sway, 0, 6);
        pose["arm_l"] = new(-34 + 3 * sway, 0, -6);
        pose["elbow_r"] = pose["elbow_l"] = new(-36, 0, 0);
        pose["cape"] = new(12 + 4 * sway, 0, 0);
        pose["hem"] = new(6 * Ease.Wave(t, -0.2f), 0, 0);
    }

    /// <summary>
    /// Idle fills in the whole body first; the right arm, its elbow and the head are then replaced.
    /// </summary>
    static void Wave(Pose pose, float t)
    {
        Idle(pose, t);
        // Rises during the first fifth, holds at 1 and falls during the last fifth, so the arm is
        // down at both ends of the clip.
        var up = Ease.Step(0, 0.2f, t) * (1 - Ease.Step(0.8f, 1, t));
        pose["arm_r"] = new(-20 * up, 0, 118 * up);
        // The pitch fades from Idle's bend of -12 to 0 as the arm goes up. Three times in a clip
        // the forearm swings between 4 and 52 degrees.
        pose["elbow_r"] = new(-12 * (1 - up), 0, (28 + 24 * Ease.Wave(t * 3)) * up);
        pose["head"] = new(0, 0, -8 * up);
    }
}
