using Kelmo.Engine;

namespace Kelmo.Tests;

[LongTests]
public sealed class SampleGameDayTests
{
    /// <summary>
    /// The whole day passes in a few seconds, three frames a second of it, also while the game is loaded: hours are frames. The
    /// game's own clock is late, as after a pause or many long frames.
    /// </summary>
    [Fact]
    public void It_rains_and_becomes_evening()
    {
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, "Engine.Time.TimeScale = 0.5"));
        Directory.CreateDirectory(SampleGameTests.Pictures);
        game.Play("player", SampleGame.LogIn + $"""
            seconds 2
            picture {SampleGameTests.Pictures}/13-day.png
            at 420
            picture {SampleGameTests.Pictures}/14-rain.png
            at 960
            picture {SampleGameTests.Pictures}/15-evening.png
            at 1380
            picture {SampleGameTests.Pictures}/16-morning.png
            quit
            """, "--fixed-fps", "3");
        Assert.DoesNotContain(" ERROR ", game.Log("player"));
        Assert.InRange(Brightness("15-evening"), 0.2f * Brightness("16-morning"), 0.7f * Brightness("16-morning"));

        // Of the paving, where no lamp is near.
        static float Brightness(string picture) => SampleGame.BrightnessOf($"{SampleGameTests.Pictures}/{picture}.png", 60, 5, 250, 50);
    }
}
