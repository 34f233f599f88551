/*
 * Feeds CommandLine.Parse with words it must refuse and looks for the telling part of the
 * ArgumentException's message.
 */
using Kelmo.Desktop;

namespace Kelmo.Tests;

public sealed class CommandLineTests
{
    /// <summary>
    /// The first value is what the message must contain; the others are the words of the command
    /// line.
    /// </summary>
    [Theory]
    [InlineData("--picture", "--picture-at", "5")]
    [InlineData("no folder", "--picture", "/none/here/a.png")]
    [InlineData("/none.ogg", "--microphone", "/none.ogg")]
    [InlineData("/none.txt", "--input", "/none.txt")]
    [InlineData("above 0", "--frames", "0")]
    [InlineData("--offscren", "--offscren")]
    public void Options_that_cannot_work_are_named(string expected, params string[] words)
    {
        var error = Assert.Throws<ArgumentException>(() => CommandLine.Parse(words));
        Assert.Contains(expected, error.Message, StringComparison.Ordinal);
    }
}
