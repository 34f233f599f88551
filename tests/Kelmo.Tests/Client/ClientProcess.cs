/*
 * Starts the client as a child process and lets a test follow it from outside, by polling the log
 * and the list of host calls, and steer it through a socket or signals. The constructor starts the
 * process and Dispose kills it if it still runs. The static Run is the other end: it is called
 * inside the child and enters the real program.
 */
using System.Diagnostics;
using System.Net.Sockets;
using System.Text;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>The whole program in a process of its own, seen through its log and its host activity.</summary>
sealed class ClientProcess(GameWorld game, params string[] options) : IDisposable
{
    readonly Process process = ChildProcess.Start(
        [
            "client", "--offscreen", "--package", game.Package, "--storage", game.Storage, "--host", game.Host,
            .. options,
        ]);

    public string Log => Read(Path.Combine(game.Storage, "client.log"));

    /// <summary>What the client has asked its host, one call a line.</summary>
    public string[] Calls =>
        Read(Path.Combine(game.Host, "calls.log")).Split('\n', StringSplitOptions.RemoveEmptyEntries);

    public bool HasEnded => process.HasExited;

    public static void Run(string[] arguments, bool showsEveryFrame)
    {
        GameLoop.ShowsEveryFrame = showsEveryFrame;
        // The entry point must return a number. It becomes the exit code, which ChildProcess.Main
        // hands on and WaitForEnd reads.
        Environment.ExitCode = (int)typeof(Desktop.DesktopActivity).Assembly.EntryPoint!.Invoke(null, [arguments])!;
    }

    /// <summary>
    /// Splitting gives one piece more than there are occurrences: a line that stands there twice
    /// makes three pieces, which is more than a count of 2.
    /// </summary>
    public void WaitFor(string line, int count = 1) => WaitUntil(() => Log.Split(line).Length > count, line);

    public void WaitUntil(Func<bool> isSo, string what) => Assert.True(Reaches(isSo, what), $"Never came: {what}\n{Log}");

    /// <summary>False when the program ends before that.</summary>
    public bool Reaches(Func<bool> isSo, string what)
    {
        var patience = new Patience(Patience.WithPrograms);
        while (!isSo())
        {
            // Asked once more after the end, since the last lines may have come between the
            // question and the exit.
            if (process.HasExited)
                return isSo();
            if (patience.IsOver)
                Assert.Fail($"Never came: {what}\n{Log}");
            Thread.Sleep(10);
        }

        return true;
    }

    /// <summary>A message of the host activity.</summary>
    public void Send(string message)
    {
        using var socket = new Socket(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        socket.Connect(new UnixDomainSocketEndPoint(Path.Combine(game.Host, "control")));
        socket.Send(Encoding.UTF8.GetBytes(message + "\n"));
    }

    public void Kill()
    {
        // The program gets no chance to tidy up. Waiting makes sure that it writes nothing more
        // when the caller goes on to change its files.
        process.Kill();
        process.WaitForExit();
    }

    public void Terminate()
    {
        // Waits for the kill command only, not for the client. WaitForEnd does that.
        using var kill = Process.Start("kill", ["-TERM", process.Id.ToString()]);
        kill.WaitForExit();
    }

    public int WaitForEnd()
    {
        Assert.True(Patience.UntilEnd(process), Log);
        return process.ExitCode;
    }

    public void Dispose()
    {
        if (!process.HasExited)
            Kill();
        process.Dispose();
    }

    static string Read(string path)
    {
        try
        {
            // The sharing flags let the client go on writing to the log, or remove it, while it is
            // read here.
            using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            return new StreamReader(file).ReadToEnd();
        }
        catch (Exception exception) when (exception is FileNotFoundException or DirectoryNotFoundException)
        {
            // The client has not begun it yet, or has just put it aside.
            return "";
        }
    }
}
