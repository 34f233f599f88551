/*
 * Checks methods called by name, at once through messages or later through timed calls. A parent
 * and a child each carry a Receiver, whose Sum and Calls show which methods ran and how often.
 * Heard reads both sums, and Step moves the clock for the delayed calls.
 */
namespace Kelmo.Engine.Tests;

public sealed class MessageTests : EmptyWorld
{
    readonly SceneObject parent = new("parent", typeof(Receiver));
    readonly SceneObject child = new("child", typeof(Receiver), typeof(Deaf));

    public MessageTests() => child.Transform.Parent = parent.Transform;

    [Fact]
    public void Messages_reach_the_object_those_below_and_those_above()
    {
        // The method takes an int, so 2.9 arrives as 2.
        child.SendMessage("Hear", 2.9);
        Assert.Equal((0, 2), Heard());
        parent.SendMessageBelow("Hear", 1);
        Assert.Equal((1, 3), Heard());
        child.Transform.SendMessageAbove("Hear", 1, MessageOptions.RequireReceiver);
        Assert.Equal((2, 4), Heard());
        child.SendMessage("Hear");
        child.SendMessage("HearNothing", "left out");
        // Hear without a value adds nothing. HearNothing takes no value, so the one given is
        // dropped and the call still adds 100.
        Assert.Equal((2, 104), Heard());
        child.SetActive(false);
        child.SendMessage("Hear", 1, MessageOptions.DontRequireReceiver);
        Assert.Equal((2, 104), Heard());
    }

    [Fact]
    public void A_message_without_receiver_or_with_a_failing_one_is_logged_only()
    {
        child.SendMessage("Missing", MessageOptions.DontRequireReceiver);
        Assert.Empty(Lines);
        child.SendMessage("Missing");
        EngineEar.Expect("wanted");
        child.SendMessage("Fail");
        // The warning is for the missing method and the exception for Fail, which does not reach
        // the caller of SendMessage.
        Assert.Equal([LogKind.Warning, LogKind.Exception], Lines.Select(line => line.Kind));
    }

    [Fact]
    public void Calls_by_name_come_later_again_and_not_after_a_cancel()
    {
        var receiver = child.FindComponent<Receiver>()!;
        receiver.CallLater("HearNothing", 0.15f);
        receiver.CallRepeatedly("Hear", 0.1f, 0.2f);
        Assert.True(receiver.IsCallPending("HearNothing"));
        Step(2);
        Assert.Equal(100, receiver.Sum);
        Assert.False(receiver.IsCallPending("HearNothing"));
        Assert.True(receiver.IsCallPending());
        Step(4);
        // Hear is due at 0.1, 0.3 and 0.5 seconds, and six frames end at 0.6.
        Assert.Equal(3, receiver.Calls);
        receiver.CancelCalls("Hear");
        Assert.False(receiver.IsCallPending());

        receiver.CallLater("HearNothing", 0);
        // The call is already due, but it must not reach a component that ends before the next
        // frame.
        EngineObject.DestroyNow(receiver);
        Step();
        Assert.Equal(100, receiver.Sum);
        Assert.Throws<ArgumentOutOfRangeException>(() => receiver.CallRepeatedly("Hear", 0, 0));
        // Asking an ended component for a call logs an error instead of throwing, and nothing is
        // called.
        receiver.CallLater("HearNothing", 0);
        Step();
        Assert.Equal(100, receiver.Sum);
        Assert.Equal(LogKind.Error, Assert.Single(Lines).Kind);
    }

    [Theory]
    [InlineData(0.1f, 1)]
    [InlineData(0.3f, 3)]
    [InlineData(0.7f, 7)]
    [InlineData(3, 30)]
    public void A_delay_of_whole_frames_takes_no_frame_more(float delay, int frames)
    {
        // Starts away from time zero, where adding up tenths may leave rounding errors. A delay of
        // 0.3 must still take 3 frames, not 4.
        Step(7);
        var receiver = child.FindComponent<Receiver>()!;
        receiver.CallLater("HearNothing", delay);
        EngineObject.Destroy(parent, delay);
        Step(frames - 1);
        Assert.Equal((0, true), (receiver.Sum, parent != null));
        Step();
        // Both are due in the same frame, and the call still runs although the child ends together
        // with its parent.
        Assert.Equal((100, false), (receiver.Sum, parent != null));
    }

    (int Parent, int Child) Heard() => (parent.FindComponent<Receiver>()!.Sum, child.FindComponent<Receiver>()!.Sum);

    sealed class Receiver : ScriptComponent
    {
        public int Sum { get; set; }
        public int Calls { get; private set; }

        internal void Hear(int value)
        {
            Sum += value;
            Calls++;
        }

        /// <summary>
        /// Adds 100, so that its calls stand apart from the small values of Hear in one sum.
        /// </summary>
        internal void HearNothing() => Sum += 100;

        internal void Fail() => throw new InvalidOperationException("wanted");
    }

    sealed class Deaf : ScriptComponent;
}
