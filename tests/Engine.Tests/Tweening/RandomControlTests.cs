/*
 * Builds random trees of tweens and sequences whose callbacks kill, rewind, restart or otherwise
 * steer them, and checks that each tween tells its end once and nothing after it. Each run clears
 * the shared lists, fills them through Make and Watch, then alternates Control with manual
 * updates. Hear may call Control again, so commands also arrive in the middle of an update or of
 * another command.
 */
namespace Kelmo.Engine.Tests;

/// <summary>Callbacks that control any tween, also their own: none comes after that of the end, which comes once.</summary>
public sealed class RandomControlTests : EmptyWorld
{
    static readonly int Runs = Endurance.Choose(2000, 200_000);

    readonly Random random = new(6);
    readonly List<Tween> tweens = [];
    /// <summary>
    /// Counts the OnKill calls of each tween; once a key is here, Hear fails on any further
    /// callback of that tween.
    /// </summary>
    readonly Dictionary<Tween, int> ended = [];

    [Fact]
    public void The_end_is_the_last_that_a_tween_tells()
    {
        TweenManager.DefaultUpdate = TweenUpdate.Manual;
        for (var run = 0; run < Runs; run++)
        {
            TweenManager.Clear();
            tweens.Clear();
            ended.Clear();
            for (var i = random.Next(1, 5); i > 0; i--)
                Watch(Make(2));
            for (var step = 0; step < 12; step++)
            {
                Control();
                TweenManager.ManualUpdate(random.Next(4) / 4f, 0.25f);
            }

            // This ends whatever still lives, so each watched tween, nested ones included, must
            // now have a count of 1: 0 would be an end untold, 2 an end told twice.
            TweenManager.KillAll();
            Assert.All(tweens, tween => Assert.Equal(1, ended.GetValueOrDefault(tween)));
            tweens.ForEach(static tween => EngineObject.DestroyNow((tween.target as Transform).OrNull()?.SceneObject));
        }
    }

    /// <summary>
    /// Depth 0 gives a plain tween, so a call with 2 nests at most two levels of sequences.
    /// </summary>
    Tween Make(int depth)
    {
        if (depth == 0 || random.Next(2) == 0)
        {
            var target = new SceneObject("target").Transform;
            return TweenManager.To(() => 0, _ => Perhaps(target), 1, random.Next(4) / 2f).SetTarget(target);
        }

        var sequence = TweenManager.Sequence();
        for (var i = 0; i < 3; i++)
            sequence.Append(Watch(Make(depth - 1)));
        return sequence;
    }

    /// <summary>Half of the tweens stay when they are complete, so that they can be played again.</summary>
    Tween Watch(Tween tween)
    {
        // The index in the list becomes the id by which Control picks a tween; inner tweens are
        // added before the sequence that holds them.
        tweens.Add(tween);
        return tween.SetId($"{tweens.Count - 1}").SetLoops(random.Next(1, 3)).SetAutoKill(random.Next(2) == 0)
            .OnStart(() => Hear("start")).OnPlay(() => Hear("play")).OnPause(() => Hear("pause"))
            .OnRewind(() => Hear("rewind")).OnUpdate(() => Hear("update")).OnStepComplete(() => Hear("step"))
            .OnComplete(() => Hear("complete"))
            .OnKill(() => ended[tween] = ended.GetValueOrDefault(tween) + 1);

        void Hear(string what)
        {
            Assert.False(ended.ContainsKey(tween), $"{what} after the end");
            Perhaps(tween.target as Transform);
        }
    }

    void Perhaps(Transform? target)
    {
        if (random.Next(12) == 0)
            Control();
        if (random.Next(60) == 0)
            EngineObject.DestroyNow(target.OrNull()?.SceneObject);
    }

    void Control()
    {
        var id = $"{random.Next(tweens.Count)}";
        _ = random.Next(9) switch
        {
            0 => TweenManager.Kill(id, random.Next(2) == 0),
            1 => TweenManager.Rewind(id),
            2 => TweenManager.Restart(id),
            3 => TweenManager.Complete(id, true),
            4 => TweenManager.GoTo(id, random.Next(8) / 4f, random.Next(2) == 0),
            5 => TweenManager.Pause(id),
            6 => TweenManager.Play(id),
            7 => TweenManager.PlayBackwards(id),
            _ => TweenManager.SmoothRewind(id),
        };
    }
}
