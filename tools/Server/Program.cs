using System.Diagnostics;
using System.Runtime.InteropServices;
using Kelmo.Server;

const int DefaultPort = 8680;
if (args.Length is not (1 or 3) || args[0].StartsWith('-')
    || (args.Length == 3 && args[1] is not ("--port" or "--for")))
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

if (args is [_, "--for", var process])
    return LocalServer.RunFor(int.Parse(process), Path.GetFullPath(args[0]));

var port = args.Length == 3 ? int.Parse(args[2]) : DefaultPort;
var clock = Stopwatch.StartNew();
using var server = new SampleServer(args[0], port, port + 1);
server.Web.Answered = (request, status) => Print($"{request.Method} {request.Path} {status}");
server.Game.Noted = (session, what) => Print($"session {session.Connection} {session.Name}: {what}");
Print($"versions and files at {server.Web.Url}, the game at 127.0.0.1:{server.Game.Port}; Ctrl-C ends");

var isOver = new ManualResetEventSlim();
Console.CancelKeyPress += (_, end) =>
{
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
