/*
 * Checks which frame SpriteTimes gives for each step, counted from 0, and whether and when the
 * order ends. The expected text also sets how many steps are asked for, so rows that loop for ever
 * just run past a wrap.
 */
namespace Kelmo.Tests;

public sealed class SpriteTimesTests
{
    /// <summary>
    /// With 6 frames, a loop of 3 from frame 2 and a count of 2, the order is 0 1, then 2 3 4
    /// twice, then 5; a count of 0 never leaves the loop. PINGPONG shows its turning frames once.
    /// </summary>
    [Theory]
    [InlineData(SpritePlayMode.DEFAULT, 4, false, 0, 4, 0, "0 1 2 3", true)]
    [InlineData(SpritePlayMode.DEFAULT, 4, true, 0, 4, 0, "0 1 2 3 0 1 2", false)]
    [InlineData(SpritePlayMode.DEFAULT, 6, true, 2, 3, 0, "0 1 2 3 4 2 3 4 2", false)]
    [InlineData(SpritePlayMode.DEFAULT, 6, true, 2, 3, 2, "0 1 2 3 4 2 3 4 5", true)]
    [InlineData(SpritePlayMode.INVERSE, 4, true, 0, 4, 0, "3 2 1 0 3 2", false)]
    [InlineData(SpritePlayMode.PINGPONG, 4, false, 0, 4, 0, "0 1 2 3 2 1 0", true)]
    [InlineData(SpritePlayMode.PINGPONG, 4, true, 0, 4, 0, "0 1 2 3 2 1 0 1 2", false)]
    [InlineData(SpritePlayMode.PINGPONG, 1, true, 0, 1, 0, "0 0 0", false)]
    public void Frames_follow_in_their_order(
        SpritePlayMode mode, int count, bool loops, int loopStart, int loopFrames, int loopCount, string expected, bool ends)
    {
        var times = new SpriteTimes(mode, count, 10, loops, loopStart, loopFrames, loopCount);
        var length = expected.Split(' ').Length;
        Assert.Equal(expected, string.Join(' ', Enumerable.Range(0, length).Select(times.Frame)));
        Assert.Equal(ends, times.Ends);
        // Total counts steps, not seconds, and is compared only for orders that end.
        if (ends)
            Assert.Equal(length, times.Total);
    }
}
