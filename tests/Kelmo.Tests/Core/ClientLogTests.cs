/*
 * Checks what the client's log leaves on disk: which lines reach client.log, how the previous
 * run's file is kept as last_client.log, and how the log copes with long lines, bad formats, huge
 * files and missing folders. Most tests go through Start, which loads a separate copy of the
 * client's assembly over the test's folder, so that one test can play several runs in a row.
 * Formatting, file trimming and the worker thread's log are tested directly on their classes.
 * After the writing, the tests read the files back and compare lines or bytes.
 */
namespace Kelmo.Tests;

public sealed class ClientLogTests : IDisposable
{
    const string Prefix = @"^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3} ";

    readonly TemporaryFolder folder = new();

    public void Dispose() => folder.Dispose();

    /// <summary>
    /// Init is accepted once per run, so a second start needs a new ClientRun with statics of its
    /// own. The 5 is the highest level that still gets written: level 6 is dropped.
    /// </summary>
    ClientRun Start()
    {
        var run = new ClientRun(folder.Root);
        run.Log("Init", 5);
        return run;
    }

    string[] Lines(string name = "client.log") => File.ReadAllLines(folder[name]);

    /// <summary>
    /// Both settings of the file switch must give the same two lines, so the LuaLog line may not
    /// appear twice when the switch is on. Without a list of arguments "{0}" is plain text and
    /// stays as it is.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_second_run_keeps_the_first_ones_log_byte_for_byte(bool fileSwitch)
    {
        using (var run = Start())
        {
            run.Info("boot line of an agent");
            run.Set("ClientLog", "FileLogEnabled", fileSwitch);
            run.Log("LuaLog", 3, "Grüße {0} 你好 \ud83d\ude00");
            run.Log("Shutdown");
        }

        var first = File.ReadAllBytes(folder["client.log"]);
        using (var run = Start())
        {
            // Init leaves the old client.log as it was; the first line written afterwards starts
            // it afresh.
            Assert.Equal(first, File.ReadAllBytes(folder["client.log"]));
            run.Info("new");
        }

        Assert.Equal(first, File.ReadAllBytes(folder["last_client.log"]));
        Assert.Equal(["new"], Lines());
        Assert.Equal(2, Lines("last_client.log").Length);
        Assert.EndsWith("Grüße {0} 你好 \ud83d\ude00", Lines("last_client.log")[1]);
    }

    /// <summary>
    /// Six calls give five lines, as level 6 is above the 5 given to Init. Level -1 still counts as
    /// INFO, and an empty list of arguments leaves braces alone. StatLog and DebugFormat lines
    /// carry no time or level, and the DebugFormat line also goes to debug.log.
    /// </summary>
    [Fact]
    public void With_the_file_switch_every_channel_lands_in_one_file_once()
    {
        using var run = Start();
        run.Set("ClientLog", "FileLogEnabled", true);

        run.Log("Info", "{0} of {1}", new object[] { 1, 2.5 });
        run.Log("Write", -1, "braces {0}", Array.Empty<object>());
        run.Log("Write", 6, "above the highest level", Array.Empty<object>());
        run.Log("Error", "", Array.Empty<object>());
        run.Log("StatLog", "plain");
        run.Log("DebugFormat", 5, "LuaLog", new object[] { "a", 1 });

        var lines = Lines();
        Assert.Equal(5, lines.Length);
        Assert.Matches(Prefix + "INFO 1 of 2.5$", lines[0]);
        Assert.Matches(Prefix + @"INFO braces \{0\}$", lines[1]);
        Assert.Matches(Prefix + "ERROR $", lines[2]);
        Assert.Equal(["plain", "LuaLog a 1"], lines[3..]);
        Assert.Equal(["LuaLog a 1"], Lines("debug.log"));
    }

    [Fact]
    public void Long_lines_reach_an_agent_in_pieces_that_split_no_character()
    {
        using var run = Start();

        foreach (var length in new[] { 2048, 2049, 4096, 5000 })
            run.Info(new string('x', length));
        // This text has 2049 UTF-16 units, and a cut at 2048 would split the surrogate pair. The
        // first piece therefore ends at 2047 and the pair moves whole into the next, which gives
        // the final 2047 and 2. The empty text after it adds no line.
        run.Info(new string('x', 2047) + "\ud83d\ude00");
        run.Info("");

        Assert.Equal(
            [2048, 2048, 1, 2048, 2048, 2048, 2048, 904, 2047, 2], Lines().Select(line => line.Length));
        Assert.Equal("\ud83d\ude00", Lines()[^1]);
    }

    /// <summary>
    /// Two lines remain, "one" and "two". Those in between are dropped, first by LogEnabled, then
    /// because Shutdown has taken the agent away; the file switch brings lines back without another
    /// Init.
    /// </summary>
    [Fact]
    public void Switches_and_mistakes()
    {
        using var run = Start();
        run.Info("one");

        Assert.Throws<InvalidOperationException>(() => run.Log("Init", 5));
        Assert.Throws<FormatException>(() => run.Log("Info", "{1}", new object[] { 1 }));
        run.Set("ClientLog", "LogEnabled", false);
        run.Info("nothing");
        run.Set("ClientLog", "LogEnabled", true);
        run.Log("Shutdown");
        run.Info("no agent");
        run.Set("ClientLog", "FileLogEnabled", true);
        run.Info("two");

        Assert.Equal(2, Lines().Length);
        Assert.EndsWith("INFO two", Lines()[1]);
    }

    /// <summary>A line of chat may have got into a format.</summary>
    [Theory]
    [InlineData("{0:F999999999}", 101)]
    [InlineData("{0,999999} {0}", 1_000_001)]
    [InlineData("{1}{1}{1}{1}{1}{1}{1}{1}{1}{1}", 4_000_004)]
    [InlineData("{0:0000.0000} {0:X2}", 12)]
    public void No_format_makes_a_line_without_end(string format, int length)
    {
        // The count includes the argument of a million characters, about 2 MB. Ten copies of it
        // would make ten million characters, but the result stops near four million. A wide but
        // bounded alignment is still obeyed: 999,999 places, a space and "1" make 1,000,001.
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Equal(length, LogLine.Expand(format, [1, new string('x', 1_000_000)])!.Length);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 40 << 20);
    }

    [Fact]
    public void Of_a_long_log_only_the_end_stays()
    {
        // 30,000 lines of about 1,000 characters exceed these 17 MiB, so the file has to be cut
        // while it is being written, not only on closing.
        const int most = 17 << 20;
        var log = new LogFile(folder["long.log"]);
        for (var i = 0; i < 30_000; i++)
        {
            log.WriteLine($"{i} {new string('x', 1000)}");
            if (i % 1000 == 0)
                Assert.InRange(new FileInfo(folder["long.log"]).Length, 1000, most);
        }

        log.WriteLine(new string('y', 100 << 20));
        log.Close();
        var lines = Lines("long.log");
        var first = int.Parse(lines[0].Split(' ')[0]);
        Assert.InRange(lines.Length, 8000, 17_000);
        // Unbroken numbers from the first line on show that cuts fall between lines and only at
        // the start. The last line is left out, being what remains of the 100 MiB of "y".
        Assert.Equal(Enumerable.Range(first, lines.Length - 1), lines[..^1].Select(line => int.Parse(line.Split(' ')[0])));

        // Ten GiB made by setting the length alone. Start must pick out the last line by itself,
        // as nothing is logged before last_client.log is read.
        using (var huge = File.OpenWrite(folder["client.log"]))
            huge.SetLength(10L << 30);
        File.AppendAllText(folder["client.log"], "\nlast");
        using var run = Start();
        Assert.Equal(["last"], Lines("last_client.log"));
    }

    [Fact]
    public void The_folder_may_be_missing_or_emptied_meanwhile()
    {
        folder.Dispose();
        using var run = Start();
        run.Info("one");
        // The log lets go of its file here, so the next line has to create both folder and file
        // again.
        run.Log("CloseFiles");
        Directory.Delete(folder.Root, recursive: true);
        run.Info("two");

        Assert.Equal(["two"], Lines());
    }

    [Fact]
    public void A_folder_that_cannot_hold_a_log_stops_nobody()
    {
        // A folder takes the file's name, so the log cannot be opened. The test passes if no call
        // throws.
        Directory.CreateDirectory(folder["client.log"]);

        using var run = Start();
        run.Info("lost");
        run.Set("ClientLog", "FileLogEnabled", true);
        run.Info("lost");
    }

    [Fact]
    public void Lines_of_many_threads_stay_whole()
    {
        using var run = Start();

        Parallel.For(0, 8, thread =>
        {
            for (var i = 0; i < 200; i++)
                run.Info($"{thread}:{i}:" + new string((char)('a' + thread), 50));
        });

        var threads = Lines().Select(line => line.Split(':')).GroupBy(parts => int.Parse(parts[0])).ToArray();
        Assert.Equal(8, threads.Length);
        foreach (var thread in threads)
        {
            // Lines of different threads may mix freely, but those of one loop index must keep
            // their order from 0 to 199.
            Assert.Equal(Enumerable.Range(0, 200), thread.Select(parts => int.Parse(parts[1])));
            Assert.All(thread, parts => Assert.Equal(new string((char)('a' + thread.Key), 50), parts[2]));
        }
    }

    [Fact]
    public void A_worker_threads_file_keeps_the_last_run_and_ends_when_closed()
    {
        File.WriteAllText(folder["worker1.log"], "old");
        ClientPaths.PersistentRoot = folder.Root;
        var log = new ThreadFileLog();
        log.Info("before opening");

        // Only lines between Open and Close count, and level 6 is above the 5 given here. Opening
        // also moves the file found there to "last_worker1.log".
        log.Open(5, "worker1.log");
        log.Info("{0}%", 50);
        log.Write(6, "above the highest level");
        log.Close();
        log.Info("after closing");

        Assert.Equal("old", File.ReadAllText(folder["last_worker1.log"]));
        Assert.Matches(Prefix + "INFO 50%\n$", File.ReadAllText(folder["worker1.log"]));
    }
}
