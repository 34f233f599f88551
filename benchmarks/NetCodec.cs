using System.Diagnostics;

namespace Kelmo.Benchmarks;

/// <summary>Packs and unpacks a message of 20 fields, two of them texts, as a script does.</summary>
public static class NetCodec
{
    const int Rounds = 1_000_000;

    public static void Run()
    {
        var format = "IiHhCcfdLls16IiHhCcfds32"u8;
        for (var run = 0; run < 3; run++)
        {
            var allocated = GC.GetAllocatedBytesForCurrentThread();
            var watch = Stopwatch.StartNew();
            var sum = 0.0;
            for (var i = 0; i < Rounds; i++)
                sum += RoundTrip(format, i);
            var time = watch.Elapsed.TotalMicroseconds / Rounds;
            allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
            Console.WriteLine($"{time:f3} us a message, {(double)allocated / Rounds:f1} bytes of garbage ({sum:e1})");
        }
    }

    static double RoundTrip(ReadOnlySpan<byte> format, int value)
    {
        MessageCodec.BeginMessage(7);
        var fields = new MessageFormat(format);
        while (fields.MoveNext())
        {
            if (fields.Letter == 's')
                MessageCodec.PackText("a name"u8, fields.Width);
            else
                MessageCodec.PackNumber(fields.Letter, value);
        }

        MessageCodec.Receive(MessageCodec.mSendBuffer.AsSpan(0, MessageCodec.mWritePos));
        var sum = 0.0;
        fields = new MessageFormat(format);
        while (fields.MoveNext())
        {
            sum += fields.Letter == 's'
                ? MessageCodec.UnpackText(fields.Width).Length
                : MessageCodec.UnpackNumber(fields.Letter);
        }

        return sum;
    }
}
