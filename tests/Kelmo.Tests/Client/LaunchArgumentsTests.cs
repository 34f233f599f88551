/*
 * Checks how LaunchArguments reads pairs like --name=value, from one text with Parse or from
 * separate words with Take, for Get to find.
 */
namespace Kelmo.Tests;

public sealed class LaunchArgumentsTests
{
    /// <summary>
    /// --quiet has no value and ends the reading, so the guest after it is lost; "--guest=" has an
    /// empty one and does not. Of two equal names the last counts.
    /// </summary>
    [Theory]
    [InlineData("game --launch=village --guest=a=b", true, "village", "a=b")]
    [InlineData("--launch=one word --guest=2", true, "one", "2")]
    [InlineData("--launch=x --quiet --guest=2", false, "x", "")]
    [InlineData("--guest= --launch=a --launch=b", true, "b", "")]
    [InlineData("--guest=2 before--launch=to the end", true, "to", "2")]
    public void Pairs_are_read_up_to_one_without_value(string text, bool isWhole, string launch, string guest)
    {
        LaunchArguments.Parse("--old=1");
        Assert.Equal(isWhole, LaunchArguments.Parse(text));
        Assert.Equal(
            (launch, guest, ""),
            (LaunchArguments.Get("launch"), LaunchArguments.Get("guest"), LaunchArguments.Get("old")));
        // A text without pairs leaves the former ones in place.
        Assert.False(LaunchArguments.Parse("no pair - at all"));
        Assert.Equal(launch, LaunchArguments.Get("launch"));
    }

    [Fact]
    public void A_value_of_the_command_line_may_hold_anything()
    {
        Assert.True(LaunchArguments.Take(["--launch=a  b --guest=1 ", "--guest=2"]));
        Assert.Equal(("a  b --guest=1 ", "2"), (LaunchArguments.Get("launch"), LaunchArguments.Get("guest")));
    }
}
