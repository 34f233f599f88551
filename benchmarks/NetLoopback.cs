using System.Diagnostics;
using System.Net;

namespace Kelmo.Benchmarks;

/// <summary>Messages of 64 bytes to a server that sends each of them back, over loopback.</summary>
public static class NetLoopback
{
    const int Count = 1_000_000;

    public static void Run()
    {
        var server = new ConnectionManager();
        server.Received = (connection, message) => server.Send(connection, message);
        server.Start();
        var port = (ushort)server.GetListenerPort(server.Listen(IPAddress.Loopback, 0, 1));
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

        var received = 0;
        var client = new ConnectionManager { Received = (_, message) => received += message.Length / 64 };
        client.Start();
        var id = client.Connect(IPAddress.Loopback, port, 5000);
        var bytes = new byte[64];
        for (var run = 0; run < 3; run++)
        {
            received = 0;
            var allocated = GC.GetTotalAllocatedBytes();
            var watch = Stopwatch.StartNew();
            for (var sent = 0; received < Count;)
            {
                for (var i = 0; i < 1000 && sent < Count; i++, sent++)
                    client.Send(id, bytes);
                client.Update();
            }

            var rate = Count / watch.Elapsed.TotalSeconds;
            allocated = GC.GetTotalAllocatedBytes() - allocated;
            Console.WriteLine($"{rate:n0} messages a second each way, {(double)allocated / Count:f1} bytes garbage each");
        }

        client.Stop();
        Volatile.Write(ref isOver, true);
        serving.Join();
        server.Stop();
    }
}
