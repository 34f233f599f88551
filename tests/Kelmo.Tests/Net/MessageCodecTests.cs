/*
 * Checks how MessageCodec lays out fields, texts and files in a message and reads them back.
 * BeginMessage writes the id in four bytes, the Pack methods append to mSendBuffer, and Built
 * shows the result as hex. Receive hands hex to the codec as if it had arrived, and the Unpack and
 * Read methods take it apart from behind the id. The tests share MessageCodec.Current and set its
 * buffers, positions and file settings directly, so they must not run side by side.
 */
using System.Text;

namespace Kelmo.Tests.Net;

[Collection(nameof(NetworkState))]
public sealed class MessageCodecTests(NetworkState network) : IDisposable
{
    /// <summary>
    /// Runs after each test and undoes what it may have left in the shared codec, such as a buffer
    /// of eight bytes.
    /// </summary>
    public void Dispose()
    {
        MessageCodec.Current.mSendBuffer = new byte[ConnectionManager.MaxMessageLength];
        MessageCodec.Current.mRecvBuffer = new byte[ConnectionManager.MaxMessageLength];
        MessageCodec.Current.mFileDir = "";
        MessageCodec.Current.mFileSuffix = ".dat";
        MessageCodec.Current.DisableEncryption();
    }

    [Fact]
    public void Every_kind_of_field_has_its_place_and_comes_back()
    {
        object[] values =
        [
            (byte)200, (sbyte)-2, (ushort)60_000, (short)-300, 4_000_000_000u, -5, ulong.MaxValue, long.MinValue,
            1.5f, -0.1,
        ];
        MessageCodec.Current.BeginMessage(258);

        // The result counts characters of the format, not values: ten letters, the s and its 8
        // make 12 for eleven values.
        Assert.Equal(12, MessageCodec.Current.PackValues("CcHhIiLlfds8", [.. values, "añb"]));

        Assert.Equal(
            "02010000" + "C8" + "FE" + "60EA" + "D4FE" + "00286BEE" + "FBFFFFFF" + "FFFFFFFFFFFFFFFF"
            + "0000000000000080" + "0000C03F" + "9A9999999999B9BF" + "61C3B16200000000",
            Built());
        Receive(Built());
        Assert.Equal(258, MessageCodec.Current.mMsgId);
        // UnpackValues keeps the zeros that fill a text. "añb" takes four bytes of UTF-8, so four
        // of the eight remain.
        Assert.Equal([.. values, "añb\0\0\0\0"], MessageCodec.Current.UnpackValues("CcHhIiLlfds8"));
    }

    [Theory]
    [InlineData('i', 2.7, "02000000")]
    [InlineData('i', -2.7, "FEFFFFFF")]
    [InlineData('i', 1e20, "FFFFFF7F")]
    [InlineData('i', double.PositiveInfinity, "00000080")]
    [InlineData('i', double.NaN, "00000000")]
    [InlineData('I', -1, "FFFFFFFF")]
    [InlineData('I', 4294967295, "FFFFFFFF")]
    [InlineData('C', 300, "2C")]
    [InlineData('c', -129, "7F")]
    [InlineData('H', -1, "FFFF")]
    [InlineData('L', -1, "FFFFFFFFFFFFFFFF")]
    [InlineData('L', 9007199254740992, "0000000000002000")]
    [InlineData('l', double.PositiveInfinity, "0000000000000080")]
    [InlineData('f', 0.1, "CDCCCC3D")]
    public void Script_numbers_are_cut_to_their_field(char letter, double value, string expected)
    {
        MessageCodec.Current.BeginMessage(0);
        // Fractions are cut towards zero, and whole numbers keep their low bytes: 300 = 256 + 44
        // becomes 2C. A value too large for an int ends at its maximum, but infinity gives the
        // minimum and NaN zero.
        MessageCodec.Current.PackNumber(letter, value);
        Assert.Equal("00000000" + expected, Built());
    }

    [Theory]
    [InlineData("iii", 1)]
    [InlineData("i i", 1)]
    [InlineData("is", 0)]
    [InlineData("isx", 0)]
    [InlineData("s99999999999i", 13)]
    [InlineData("", 0)]
    public void Format_ends_where_it_makes_no_sense(string format, int used)
    {
        MessageCodec.Current.BeginMessage(0);
        // With one value "iii" stops after the first letter, and a space stops "i i". An s without
        // a width gives 0 for the whole format, even though an i comes before it. A width too
        // large for an int still counts as read, so all 13 characters are used.
        object[] values = format == "iii" ? [1] : [1, "2"];
        Assert.Equal(used, MessageCodec.Current.PackValues(format, values));
    }

    [Fact]
    public void Host_values_that_do_not_fit_are_left_out()
    {
        MessageCodec.Current.BeginMessage(0);
        // Unlike script numbers, 300 is left out of a byte and not cut. 2.5 becomes 2 and 3.5
        // becomes 4, rounded to the even neighbour. The result is still 8, since a letter counts
        // as used even if its value is left out.
        var used = MessageCodec.Current.PackValues("CHhiiicF", 300, "7", 2.5, 3.5, true, null, "secret", "missing.txt");
        Assert.Equal(8, used);
        Assert.Equal("00000000" + "0700" + "0200" + "04000000" + "01000000" + "00000000", Built());
    }

    [Fact]
    public void Texts_keep_the_width_of_their_field()
    {
        MessageCodec.Current.BeginMessage(0);
        // "añññ" fills three bytes with a and one ñ, and the rest is dropped. Width 0 writes
        // nothing.
        MessageCodec.Current.PackValues("s3s3s0C", "abc", "añññ", "", 9);
        Assert.Equal("00000000" + "616263" + "61C3B1" + "09", Built());
        // Only one byte is left for the ñ, which needs two, so it is dropped whole and a zero
        // fills the field.
        MessageCodec.Current.PackValues("s2C", "añ", 9);
        Assert.EndsWith("09" + "6100" + "09", Built(), StringComparison.Ordinal);
        Assert.False(MessageCodec.Current.PackText("abc"u8, 2));

        // The text ends at its first zero, but reading moves on by the full width of four, so the
        // next field is the 05.
        Receive("07000000" + "41004243" + "05");
        Assert.Equal("A", Encoding.UTF8.GetString(MessageCodec.Current.UnpackText(4)));
        Assert.Equal(5, MessageCodec.Current.UnpackNumber('C'));
    }

    [Fact]
    public void Short_message_never_shows_bytes_of_earlier_ones()
    {
        Receive(string.Concat(Enumerable.Repeat("FF", 100)));
        // Two bytes do not even fill the id. What is missing reads as zero, not as the FF of the
        // message before.
        Receive("0102");
        Assert.Equal(0x0201, MessageCodec.Current.mMsgId);
        Assert.Equal([0, 0u, 0ul], MessageCodec.Current.UnpackValues("iIL"));
    }

    [Fact]
    public void Nothing_is_read_or_written_beyond_the_buffers()
    {
        Receive("01000000");
        // Behind the id 1048572 bytes of the buffer remain, one fewer than asked for.
        Assert.Throws<InvalidDataException>(() => MessageCodec.Current.UnpackValues("s1048573"));
        Assert.Throws<InvalidDataException>(() => MessageCodec.Current.UnpackValues("s9999999999"));
        MessageCodec.Current.mReadPos = -1;
        Assert.Throws<InvalidDataException>(() => MessageCodec.Current.ReadInt8());
        // The position plus eight would overflow an int, so a plain sum could seem to lie within
        // the buffer.
        MessageCodec.Current.mReadPos = int.MaxValue;
        Assert.Throws<InvalidDataException>(() => MessageCodec.Current.ReadInt64());
        MessageCodec.Current.mRecvBuffer = new byte[8];
        Assert.False(MessageCodec.Current.Receive(new byte[9]));

        MessageCodec.Current.BeginMessage(1);
        // Three bytes are left, one too few for an int.
        MessageCodec.Current.mWritePos = ConnectionManager.MaxMessageLength - 3;
        Assert.Throws<InvalidDataException>(() => MessageCodec.Current.PackNumber('i', 1));
        MessageCodec.Current.mSendBuffer = new byte[8];
        Assert.Throws<InvalidDataException>(() => MessageCodec.Current.Send(1));
        // BeginMessage sets the position back to the start, so the small buffer can be used again.
        MessageCodec.Current.BeginMessage(2);
        Assert.Equal("02000000", Built());
    }

    [Fact]
    public void Files_travel_between_storages()
    {
        File.WriteAllText(Path.Combine(network.Storage.FullName, "note.txt"), "héllo");
        MessageCodec.Current.SetFileDirectory("inbox");
        MessageCodec.Current.SetFileSuffix(".txt");
        MessageCodec.Current.BeginMessage(1);
        MessageCodec.Current.PackFile("note.txt", isRequired: true);
        // A leading slash still means a file in the storage. A missing file that is not required
        // arrives empty, and an empty name adds nothing, or the number after the three files would
        // not be 77.
        MessageCodec.Current.PackFile("/note.txt", isRequired: false);
        MessageCodec.Current.PackFile("none.txt", isRequired: false);
        MessageCodec.Current.PackFile("", isRequired: true);
        MessageCodec.Current.PackValues("i", 77);

        Receive(Built());
        var values = MessageCodec.Current.UnpackValues("FFFi")!;

        Assert.Equal(77, values[3]);
        Assert.Equal(["héllo", "héllo", ""], values[..3].Select(name => File.ReadAllText(InInbox((string)name!))));
        // Each received file gets its own name, even if the content is the same.
        Assert.Equal(3, values[..3].Distinct().Count());

        string InInbox(string name) => Path.Combine(network.Storage.FullName, "inbox", name);
    }

    [Fact]
    public void Files_never_leave_storage()
    {
        MessageCodec.Current.BeginMessage(1);
        Assert.Throws<InvalidDataException>(() => MessageCodec.Current.PackFile("../../etc/passwd", isRequired: false));
        Assert.Throws<InvalidDataException>(() => MessageCodec.Current.SetFileDirectory("a/../../b"));
        // The refused calls leave the message as it was, with nothing but its id.
        Assert.Equal("01000000", Built());

        foreach (var (directory, suffix) in new[] { ("/tmp", ".dat"), ("..", ".dat"), ("", "/../../x"), ("", "\0") })
        {
            // Setting the fields directly goes around the check in SetFileDirectory, so ReadFile
            // has to check the final path itself.
            MessageCodec.Current.mFileDir = directory;
            MessageCodec.Current.mFileSuffix = suffix;
            Receive("01000000" + "01000000" + "41");
            Assert.Throws<InvalidDataException>(() => MessageCodec.Current.ReadFile());
        }

        // The lengths are -1, or 4294967295 without a sign, and 2147483647, while a single byte
        // follows.
        foreach (var length in new[] { "FFFFFFFF", "FFFFFF7F" })
        {
            Receive("01000000" + length + "41");
            Assert.Throws<InvalidDataException>(() => MessageCodec.Current.ReadFile());
        }
    }

    static string Built() => Convert.ToHexString(MessageCodec.Current.mSendBuffer, 0, MessageCodec.Current.mWritePos);

    /// <summary>
    /// Fails the test at once if the codec refuses the message, so that later reads do not work on
    /// an older one.
    /// </summary>
    static void Receive(string hex) => Assert.True(MessageCodec.Current.Receive(Convert.FromHexString(hex)));
}
