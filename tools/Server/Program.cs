/*
 * Runs the servers of one packed game from the command line and returns 2 for unusable arguments
 * or folder, 1 for a failure it reports, else 0. With --for, number is a process id and
 * LocalServer serves while that process needs it. Otherwise number is the web port, and Serve
 * prints what happens until Ctrl-C or SIGTERM.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;
using Kelmo.Engine;
using Kelmo.Server;

TerminalWriter.Install();
const int DefaultPort = 8680;
var number = DefaultPort;
// The game takes the port after this one, so --port 65534 passes and 65535 does not; a process id
// need only be positive.
if (args.Length is not (1 or 3) || args[0].StartsWith('-')
    || (args.Length == 3 && !(int.TryParse(args[2], out number) && number > 0
        && (args[1] == "--for" || args[1] == "--port" && number < ushort.MaxValue))))
{
    Console.Error.WriteLine($"""
        ./serve OUT [--port N]
          OUT       what ./pack wrote
          --port N  port of the version and resource server, {DefaultPort} unless given; the game's is the next one
          --for PID serve while that process lives, at the port that the game names, if it names one of this machine
        """);
    return 2;
}

if (!Directory.Exists(Path.Combine(args[0], "server")))
{
    Console.Error.WriteLine($"There is no packed game in {args[0]}; ./pack GAME {args[0]} writes one.");
    return 2;
}

try
{
    return args is [_, "--for", _] ? LocalServer.RunFor(number, Path.GetFullPath(args[0])) : Serve(args[0], number);
}
catch (InvalidDataException exception)
{
    Console.Error.WriteLine(exception.Message);
    return 1;
}

static int Serve(string folder, int port)
{
    using var server = SampleServer.TryOpen(folder, port, out var trouble);
    if (server == null)
    {
        Console.Error.WriteLine($"{trouble} --port names another; the game's is the next one.");
        return 1;
    }

    var clock = Stopwatch.StartNew();
    // The server already answers by now; what comes before these callbacks are set goes unprinted.
    server.Web.Answered = (request, status) => Print($"{request.Method} {request.Path} {status}");
    server.Game.Noted = (session, what) => Print($"session {session.Connection} {session.Name}: {what}");
    Print($"versions and files at {server.Web.Url}, the game at 127.0.0.1:{server.Game.Port}; Ctrl-C ends");

    var isOver = new ManualResetEventSlim();
    Console.CancelKeyPress += (_, end) =>
    {
        // Keeps the process alive, so that the wait below ends and leaving Serve disposes the
        // server.
        end.Cancel = true;
        isOver.Set();
    };
    using var ending = PosixSignalRegistration.Create(PosixSignal.SIGTERM, end =>
    {
        end.Cancel = true;
        isOver.Set();
    });
    isOver.Wait();
    return 0;

    void Print(string line) => Console.WriteLine($"{clock.Elapsed.TotalSeconds,9:f3}  {line}");
}
