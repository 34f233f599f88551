/*
 * Measures message throughput between a script client and an echoing server in the same process.
 * The server is updated on a thread of its own, while the script sends and updates the client on
 * the calling thread. A run ends only when all its messages have come back, so none is left to be
 * counted in the next.
 */
using System.Diagnostics;
using System.Net;

namespace Kelmo.Benchmarks;

/// <summary>A script sends messages of 64 bytes to a server that sends each of them back, over loopback.</summary>
public static class NetLoopback
{
    const int Count = 500_000;

    public static void Run()
    {
        var server = new ConnectionManager();
        server.Received = (connection, message) => server.Send(connection, message);
        server.Start();
        // Port 0 lets the system choose a free one, so the real port is asked for and written into
        // the script.
        var port = server.GetListenerPort(server.Listen(IPAddress.Loopback, 0, 1));
        var isOver = false;
        var serving = new Thread(() =>
        {
            while (!Volatile.Read(ref isOver))
            {
                server.Update();
                Thread.Yield();
            }
        });
        serving.Start();

        var host = new ScriptHost();
        LuaBindingRegistrar.RegisterAll(host.State);
        // The script sends at most 1,000 messages between two client updates. Once all are sent
        // the batch is empty, and the loop only updates until the last answer is in.
        host.RunScript($$"""
            local codec, client, received = MessageCodec, NetClient.Instance(), 0
            Game = { OnMessage = function() received = received + 1 end }
            client:Init()
            client:Start()
            local id = client:Connect(16777343, {{port}}, 5000)
            function run()
              received = 0
              local sent = 0
              while received < {{Count}} do
                for i = 1, math.min(1000, {{Count}} - sent) do
                  codec.BeginMessage(3)
                  codec.PackFromLua('is56', i, 'a text')
                  codec.Send(id)
                  sent = sent + 1
                end
                client:Update()
              end
            end
            """);
        NetCallbacks.BindLuaReceiver();
        using var run = host.GetFunction("run")!;
        for (var i = 0; i < 3; i++)
        {
            // Counts all threads, since the server allocates on another one.
            var allocated = GC.GetTotalAllocatedBytes();
            var watch = Stopwatch.StartNew();
            run.Call();
            var rate = Count / watch.Elapsed.TotalSeconds;
            allocated = GC.GetTotalAllocatedBytes() - allocated;
            Console.WriteLine($"{rate:n0} messages a second each way, {(double)allocated / Count:f1} bytes garbage each");
        }

        host.RunScript("NetClient.Instance():Stop()");
        host.State.Dispose();
        Volatile.Write(ref isOver, true);
        // Waiting for the thread ensures that Stop does not run while the server is still being
        // updated.
        serving.Join();
        server.Stop();
    }
}
