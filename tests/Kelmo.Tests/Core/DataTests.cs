using System.Text;

namespace Kelmo.Tests;

public class DataTests
{
    static LittleEndianReader ReaderOf(params byte[] bytes)
    {
        var stream = new MemoryStream();
        stream.Write(bytes);
        return new LittleEndianReader(stream, (uint)bytes.Length);
    }

    [Fact]
    public void Values_are_read_lowest_byte_first()
    {
        var reader = ReaderOf(
            [0xFE, 0xFF, 0xFF, 0xFF, 0xFE, 0xFF, 0xFF, 0xFF, 1, 0, 2, 0, 3, 0, 4, 0, 0, 0, 0xC0, 0x3F, 0xE9,
            0, 0, 0, 0, 4, 0, 0, 0, (byte)'a', (byte)'b', 0xC3, 0xA9, 5, 6, 7, 8, 9, 10]);

        Assert.Equal(4u, reader.ReadInt32(out var signed));
        Assert.Equal(4u, reader.ReadUInt32(out var unsigned));
        Assert.Equal(8u, reader.ReadUInt16x4(out var shorts));
        reader.ReadFloat(out var single);
        reader.ReadByte(out var character);
        Assert.Equal((-2, uint.MaxValue - 1, 1.5f, 'é'), (signed, unsigned, single, character));
        Assert.Equal([1, 2, 3, 4], shorts);

        Assert.Equal(4u, reader.ReadString(out var none));
        Assert.Equal(8u, reader.ReadString(out var text));
        Assert.Equal((null, "ab??"), (none, text));

        byte[][] blocks = [new byte[2], new byte[3]];
        Assert.Equal(4u, reader.ReadBlocks(blocks, 2, 2));
        Assert.Equal([7, 8, 0], blocks[1]);
        reader.Skip(100);
        Assert.Equal(0u, reader.Remaining());
    }

    [Fact]
    public void Texts_can_be_read_in_another_encoding()
    {
        ReaderOf([2, 0, 0, 0, 0xC3, 0xA9]).ReadString(out var text, Encoding.UTF8);

        Assert.Equal("é", text);
    }

    [Theory]
    [InlineData(5)]
    [InlineData(-1)]
    [InlineData(int.MaxValue)]
    public void Lengths_past_the_limit_are_refused_before_memory_is_taken(int length)
    {
        var bytes = BitConverter.GetBytes(length).Concat("abcd"u8.ToArray()).ToArray();

        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<InvalidDataException>(() => ReaderOf(bytes).ReadString(out _));
        Assert.Throws<InvalidDataException>(() => ReaderOf(bytes).ReadBlocks([], 1 << 16, 1 << 16));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 100_000);
    }

    [Fact]
    public void A_value_cut_short_consumes_the_rest_and_is_not_delivered()
    {
        var reader = ReaderOf(1, 2, 3);

        Assert.Throws<InvalidDataException>(() => reader.ReadInt32(out _));

        Assert.Equal(0u, reader.Remaining());
    }

    [Fact]
    public void A_reader_without_a_stream_delivers_zeros()
    {
        var reader = new LittleEndianReader();

        Assert.Equal((0u, 0u), (reader.ReadInt32(out var number), reader.ReadUInt16x4(out var shorts)));
        Assert.Equal((0, 4u), (number, reader.ReadString(out var text)));
        Assert.Equal([0, 0, 0, 0], shorts);
        Assert.Null(text);
        Assert.Throws<InvalidOperationException>(() => reader.Skip(1));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(100_000)]
    public void Deflated_buffers_inflate_to_the_same_bytes(int length)
    {
        var data = new byte[length];
        new Random(1).NextBytes(data.AsSpan(0, length / 2));
        var packed = new byte[length + 100];

        var size = ZlibBuffer.Deflate(packed, packed.Length, data, length);

        var output = new byte[length + 3];
        Assert.Equal(length, ZlibBuffer.Inflate(packed, size, output, length));
        Assert.Equal(data, output[..length]);
        Assert.Equal(length + 3, ZlibBuffer.Inflate(packed, packed.Length, output, length + 3));
        Assert.Equal(-1, ZlibBuffer.Deflate(packed, size - 1, data, length));
        for (var cut = 0; cut < size; cut = cut < size - 6 ? cut + 1 + size / 10 : cut + 1)
            Assert.Equal(-1, ZlibBuffer.Inflate(packed, cut, output, length));
        if (length > 0)
            Assert.Equal(-1, ZlibBuffer.Inflate(packed, size, output, length - 1));
    }

    [Fact]
    public void The_string_hash_is_the_published_one_without_changing_the_text()
    {
        Assert.Equal(0xD839C6EA, BlockScrambler.HashString(0, "abc"));
        Assert.Equal(0xF434F751, BlockScrambler.HashString(0, "ABC"));
        Assert.Equal(0xC3AF3770, BlockScrambler.HashString(3, "(HASH TABLE)"));
        Assert.Equal(0x7FED7FEDu, BlockScrambler.HashString(99, ""));
        Assert.Throws<IndexOutOfRangeException>(() => BlockScrambler.HashString(2, "\u0300"));
        Assert.Throws<IndexOutOfRangeException>(() => BlockScrambler.HashString(1u << 24, "a"));
    }

    [Theory]
    [InlineData(3, 0)]
    [InlineData(7, 4)]
    [InlineData(13, 12)]
    [InlineData(4096, 4096)]
    public void Whole_words_are_scrambled_and_masked_and_come_back(int length, int changed)
    {
        var data = new byte[length];
        new Random(1).NextBytes(data);
        var copy = (byte[])data.Clone();

        BlockScrambler.Scramble(copy, 0xC3AF3770);
        Assert.Equal(data[changed..], copy[changed..]);
        Assert.False(changed > 0 && data.AsSpan(0, changed).SequenceEqual(copy.AsSpan(0, changed)));
        BlockScrambler.Unscramble(copy, 0xC3AF3770);
        Assert.Equal(data, copy);

        BlockScrambler.MaskInPlace(copy, 0x04030201);
        Assert.Equal(data.Select((value, i) => (byte)(i < changed ? value ^ (i % 4 + 1) : value)), copy);
    }

    [Theory]
    [InlineData("a/b.txt", true)]
    [InlineData("/a//./b..c/...", true)]
    [InlineData("a/../b", true)]
    [InlineData("", true)]
    [InlineData("..", false)]
    [InlineData("a/../../b/c/d", false)]
    [InlineData("/../a", false)]
    [InlineData(@"a\..\..\b", false)]
    [InlineData("a\0b", false)]
    public void Paths_from_outside_stay_in_their_folder(string path, bool inside)
    {
        Assert.Equal(inside, PathGuard.StaysInside(path));
        if (inside)
            Assert.StartsWith("/root", Path.GetFullPath(PathGuard.Combine("/root", path)));
        else
            Assert.Throws<InvalidDataException>(() => PathGuard.Combine("/root", path));
    }

    [Theory]
    [InlineData("http://host/a/map.png?x=/etc/passwd#y", "map.png")]
    [InlineData("http://host/a%20b.txt", "a b.txt")]
    [InlineData("http://host/a/", null)]
    [InlineData("http://host/a/..", null)]
    [InlineData("http://host/%2e%2e%2fpasswd", null)]
    [InlineData("http://host/a%5Cb", null)]
    [InlineData("http://host/a%00", null)]
    public void An_address_names_a_plain_file_or_none(string address, string? name) =>
        Assert.Equal(name, PathGuard.FileNameOf(address));
}
