namespace Kelmo.Engine.Tests;

public sealed class AllocationTests : EmptyWorld
{
    [Fact]
    public void A_steady_frame_allocates_nothing()
    {
        for (var i = 0; i < 10_000; i++)
            new SceneObject("idle").AddComponent<Idle>();

        // After a full collection the engine asks how much memory is left, which is no part of a steady frame.
        GC.Collect();
        Step(3);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Step(10);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal(130_000, Idle.Steps);
    }

    sealed class Idle : ScriptComponent
    {
        public static int Steps { get; private set; }

        protected internal override void OnFrame() => Steps++;
    }
}
