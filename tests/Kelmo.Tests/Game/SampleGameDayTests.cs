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

        static float Brightness(string picture) => SampleGame.BrightnessOf($"{SampleGameTests.Pictures}/{picture}.png", 200, 60, 300, 200);
    }

    /// <summary>By the evening's table of colours, which has 16 steps of each.</summary>
    [Theory]
    [InlineData(14, 13, 5, true)] // a lamp
    [InlineData(12, 13, 5, false)] // a sunny hill, or the leaves of a birch
    [InlineData(14, 13, 8, false)] // sand
    public void Only_what_burns_shines_in_the_evening(int red, int green, int blue, bool shines)
    {
        var table = new Texture2D(2, 2);
        Assert.True(table.LoadImage(File.ReadAllBytes(
            Path.Combine(SampleGame.SourceFolder(), "../../../game/ui/texture/moods/evening.png"))));
        var evening = table.GetPixel(blue * table.Height + red, green);
        Assert.Equal(shines, evening.R > 0.5f * red / (table.Height - 1));
    }
}
