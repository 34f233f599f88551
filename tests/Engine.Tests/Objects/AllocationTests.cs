/*
 * Steps 10 000 components through frames that must allocate nothing, and counts their calls to
 * prove that they ran.
 */
namespace Kelmo.Engine.Tests;

public sealed class AllocationTests : EmptyWorld
{
    [Fact]
    public void A_steady_frame_allocates_nothing()
    {
        for (var i = 0; i < 10_000; i++)
            new SceneObject("idle").AddComponent<Idle>();
        Step(3);
        Assert.Equal(0, Allocations.OfTenFrames(Runtime.Current.Step));
        // 10 000 components times 23 frames, those before the measuring included.
        Assert.Equal(230_000, Idle.Steps);
    }

    sealed class Idle : ScriptComponent
    {
        public static int Steps { get; private set; }

        protected internal override void OnFrame() => Steps++;
    }
}
