/*
 * Feeds seeded random input to the two places that interpret received bytes. MessageStream gets
 * streams from FillStream, which also tells what must come out, in pieces of random size.
 * MessageCodec gets random messages and random formats, where InvalidDataException is the one
 * accepted failure. The fixed seeds make a failing run repeatable.
 */
using System.Buffers.Binary;

namespace Kelmo.Tests.Net;

/// <summary>Random and damaged input. A long run makes it ten million messages.</summary>
[Collection(nameof(NetworkState))]
public class NetworkNoiseTests
{
    const int MaxLength = ConnectionManager.MaxMessageLength;
    static readonly int rounds = Endurance.Choose(100_000, 5_000_000);

    [Fact]
    public void Streams_are_cut_by_the_rules()
    {
        var random = new Random(11);
        var bytes = new byte[1 << 16];
        var messages = 0;
        while (messages < rounds)
        {
            var length = FillStream(random, bytes, out var expected, out var isBroken);
            using var stream = new MessageStream();
            var taken = new List<int>();
            for (var from = 0; from < length && !stream.IsBroken;)
            {
                var free = stream.GetFreeBytes().Span;
                // Pieces end anywhere, even inside a length field, and are limited by the free
                // space, by chance and by what is left of the stream.
                var count = Math.Min(Math.Min(free.Length, random.Next(1, 9000)), length - from);
                bytes.AsSpan(from, count).CopyTo(free);
                stream.Advance(count);
                while (stream.TryTake(out var message))
                {
                    taken.Add(message.Length);
                    // FillStream puts the low byte of the length at the end of each message, 43
                    // for a length of 299, so a cut in the wrong place shows.
                    Assert.Equal((byte)message.Length, message.Bytes[^1]);
                    message.Block.Release();
                }

                from += count;
            }

            Assert.Equal(expected, taken);
            Assert.Equal(isBroken, stream.IsBroken);
            // The extra one lets the loop advance even when a stream breaks at its first length.
            messages += expected.Count + 1;
        }
    }

    [Fact]
    public void Codec_survives_any_message_and_format()
    {
        var random = new Random(12);
        var message = new byte[600];
        var letters = "CcHhIiLlfdsssss0123456789F x".ToCharArray();
        try
        {
            for (var i = 0; i < rounds; i++)
            {
                // Files fail here: their lengths are noise, and no more of them than needed should reach the disk.
                MessageCodec.Current.mFileSuffix = "/";
                // The nested draw favours short messages; lengths run from 1 to 598.
                var length = random.Next(1, random.Next(2, message.Length));
                random.NextBytes(message.AsSpan(0, length));
                var isEncrypted = random.Next(2) == 0;
                if (isEncrypted)
                    MessageCodec.Current.EnableEncryption();
                else
                    MessageCodec.Current.DisableEncryption();
                var before = MessageCodec.Current.mReadPos;
                // Only an encrypted message may be refused, and a refusal must leave the read
                // position where it was.
                if (!MessageCodec.Current.Receive(message.AsSpan(0, length)))
                {
                    Assert.True(isEncrypted);
                    Assert.Equal(before, MessageCodec.Current.mReadPos);
                    continue;
                }

                var format = new string(random.GetItems(letters, random.Next(12)));
                try
                {
                    MessageCodec.Current.UnpackValues(format);
                }
                catch (InvalidDataException)
                {
                }

                Assert.InRange(MessageCodec.Current.mReadPos, 4, MaxLength);
            }
        }
        finally
        {
            MessageCodec.Current.DisableEncryption();
            MessageCodec.Current.mFileSuffix = ".dat";
        }
    }

    static int FillStream(Random random, byte[] bytes, out List<int> expected, out bool isBroken)
    {
        expected = [];
        isBroken = false;
        var position = 0;
        // The margin of 5000 keeps the 1000 bytes that follow a broken length inside the array.
        while (position < bytes.Length - 5000)
        {
            var count = random.Next(400) == 0 ? random.Next(int.MinValue, int.MaxValue) : random.Next(1, 300);
            // Lengths above MaxLength are still expected to pass, up to twice that value; only
            // zero, negative and larger ones break the stream.
            count = random.Next(2000) == 0 ? random.Next(MaxLength + 1, 2 * MaxLength + 1) : count;
            BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(position), count);
            position += 4;
            if (count is <= 0 or > 2 * MaxLength)
            {
                isBroken = true;
                return position + 1000;
            }

            // The stream ends inside this message, so it is neither expected nor an error.
            if (count > bytes.Length - position)
                return bytes.Length;
            position += count;
            bytes[position - 1] = (byte)count;
            expected.Add(count);
        }

        return position;
    }
}
