/*
 * Runs a script loop that packs a message and reads it back from the same buffer, and prints time
 * and garbage per message. Sending and receiving share one buffer, so no network is involved. The
 * loop runs three times, which lets the first result take the warm-up.
 */
using System.Diagnostics;

namespace Kelmo.Benchmarks;

/// <summary>A script packs and unpacks a message of 20 fields, two of them texts.</summary>
public static class NetCodec
{
    const int Rounds = 300_000;

    public static void Run()
    {
        var host = new ScriptHost();
        LuaBindingRegistrar.RegisterAll(host.State);
        // Unpacking returns the fields in order, and the eleventh is the first text, so the assert
        // compares the first and eleventh value with what was packed. It fails if reading does not
        // start at the first field.
        host.RunScript($$"""
            local codec = MessageCodec
            codec.mRecvBuffer = codec.mSendBuffer
            function run()
              local pack, unpack = codec.PackFromLua, codec.UnpackToLua
              local format = 'IiHhCcfdLls16IiHhCcfds32'
              for i = 1, {{Rounds}} do
                codec.BeginMessage(7)
                pack(format, i, -i, 3, 4, 5, 6, 0.5, i, i, i, 'a name', i, 2, 3, 4, 5, 6, 0.5, 0.1, 'another name')
                codec.mReadPos = 4
                local a, b, c, d, e, f, g, h, j, k, text = unpack(format)
                assert(a == i and text == 'a name')
              end
            end
            """);
        using var run = host.GetFunction("run")!;
        for (var i = 0; i < 3; i++)
        {
            var allocated = GC.GetAllocatedBytesForCurrentThread();
            var watch = Stopwatch.StartNew();
            run.Call();
            var time = watch.Elapsed.TotalMicroseconds / Rounds;
            allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
            Console.WriteLine($"{time:f2} us a message, {(double)allocated / Rounds:f1} bytes of garbage");
        }

        host.State.Dispose();
    }
}
