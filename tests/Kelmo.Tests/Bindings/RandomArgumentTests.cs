namespace Kelmo.Tests;

public sealed class RandomArgumentTests
{
    /// <summary>In a process of its own, for the process must outlive it. KELMO_SEED repeats a run.</summary>
    [Fact]
    public void Nothing_that_scripts_pass_does_harm()
    {
        var seconds = Endurance.Choose(2, 60);
        var seed = Environment.GetEnvironmentVariable("KELMO_SEED") ?? "1";
        var file = Path.GetTempFileName();
        using (var run = ChildProcess.Start("random", file, seed, seconds.ToString()))
        {
            Assert.True(run.WaitForExit(Patience.Limit + TimeSpan.FromSeconds(seconds * 5)));
            Assert.Equal(0, run.ExitCode);
        }

        Assert.Equal("", File.ReadAllText(file));
        File.Delete(file);
    }
}
