/*
 * Feeds damaged pictures, fonts and sounds to their readers and accepts two outcomes only: a
 * result or an AssetFormatException. Damage does the common work, altering copies of a good file
 * at random and passing each to the reader under test. Other tests check memory use for files that
 * promise too much, and that the undamaged font gives the expected glyphs.
 */
using StbImageWriteSharp;

namespace Kelmo.Engine.Tests;

/// <summary>Files come from the web and from authors: whatever is in them, readers come to an end and say so in one way.</summary>
public sealed class DamagedFileTests : EmptyWorld
{
    static readonly int Rounds = Endurance.Choose(2000, 200_000);

    [Fact]
    public void Pictures_are_read_or_refused_however_they_are_damaged()
    {
        var picture = new Picture(24, 16, TextureFormat.Rgba32);
        new Random(1).NextBytes(picture.Bytes);
        using var jpeg = new MemoryStream();
        new ImageWriter().WriteJpg(picture.Bytes, 24, 16, ColorComponents.RedGreenBlueAlpha, jpeg, 80);
        // The unharmed file must be readable. Otherwise the rounds below would only show that an
        // already useless file is refused.
        Assert.NotNull(PictureFile.Decode(jpeg.ToArray(), 64));
        // A segment that announces 0x7FFF, or 32,767, bytes when a single one follows. Decode
        // answers with null where Read throws.
        Assert.Null(PictureFile.Decode([0xFF, 0xD8, 0xFF, 0xE0, 0x7F, 0xFF, 0], 64));
        Damage(jpeg.ToArray(), static bytes => PictureFile.Read(bytes, 64));
        Damage(PictureFile.EncodePng(picture), static bytes => PictureFile.Read(bytes, 64));
    }

    [Fact]
    public void A_short_file_that_promises_a_large_part_takes_no_memory_for_it()
    {
        var png = PictureFile.EncodePng(new Picture(8, 8, TextureFormat.Rgba32));
        // The PNG signature and header chunk take 33 bytes, so this is the highest byte of the
        // next chunk's length, which now claims about 805 million bytes.
        png[33] = 0x30;
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Null(PictureFile.Decode(png, 64));

        // Some 16,000 points on each side: a gigabyte that every device could show.
        png = PictureFile.EncodePng(new Picture(8, 8, TextureFormat.Rgba32));
        // Width and height are big-endian integers at bytes 16 and 20. Setting their third bytes
        // to 0x40 turns 8 into 0x4008, or 16,392.
        png[18] = png[22] = 0x40;
        Assert.Null(PictureFile.Decode(png, 32_768));
        // Both attempts together, with the encoding of the second picture, have to stay within one
        // mebibyte on this thread.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1 << 20);
    }

    [Fact]
    public void Fonts_are_read_or_refused_however_they_are_damaged()
    {
        // Runs outside Damage, which would swallow a refusal: the good font has to be drawn
        // without any exception.
        DrawAll(TinyFont.Make());
        Damage(TinyFont.Make(), DrawAll);

        static void DrawAll(byte[] file)
        {
            var glyphs = new GlyphSource(FontFace.Read(file));
            foreach (var character in "AB?")
                glyphs.Draw(character, 20, FontStyle.BoldAndItalic);
        }
    }

    [Fact]
    public void A_font_draws_its_glyphs_and_leaves_out_those_that_it_does_not_name_in_unicode()
    {
        var font = FontFace.Read(TinyFont.Make());
        Assert.Equal((1, 2, 0), (font.FindGlyph('A'), font.FindGlyph('B'), font.FindGlyph('C')));
        // The font has 1,024 units to the em: 512 wide, 768 up and 256 down give 0.5, 0.75 and a
        // line height of 1.
        Assert.Equal((0.5f, 0.75f, 1f), (font.Advance(1), font.Ascent, font.LineHeight));
        var triangle = font.Draw(1, 20, FontStyle.Normal);
        Assert.Equal((0, 20, 20, 20), (triangle.Left, triangle.Top, triangle.Width, triangle.Height));
        // The first point, top left, lies outside the triangle. Row 19, column 10, in the middle
        // of the lowest row, is fully covered.
        Assert.Equal((0, 255), (triangle.Pixels![0], triangle.Pixels[19 * 20 + 10]));
        var half = font.Draw(2, 20, FontStyle.Normal);
        Assert.Equal((10, 10, 10, 10), (half.Left, half.Top, half.Width, half.Height));

        Assert.Equal(0, FontFace.Read(TinyFont.Make(platform: 1)).FindGlyph('A'));
    }

    [Fact]
    public void Sounds_are_read_or_refused_however_they_are_damaged()
    {
        byte[] wave =
        [
            .. "RIFF0000WAVEfmt "u8, 16, 0, 0, 0, 1, 0, 1, 0, 0x40, 0x1F, 0, 0, 0, 0, 0, 0, 2, 0, 16, 0,
            .. "data"u8, 64, 0, 0, 0, .. new byte[64],
        ];
        Assert.Equal(32, SoundFile.Read(wave).Samples);
        // Waiting for the samples keeps a failure during decoding inside the round that caused it.
        Damage(wave, static bytes => SoundFile.Read(bytes).Store.WaitUntilComplete());
    }

    static void Damage(byte[] whole, Action<byte[]> read)
    {
        var random = new Random(5);
        for (var round = 0; round < Rounds; round++)
        {
            // Every eighth round also cuts the file, possibly to nothing, which is why the loop
            // below checks the length before it picks a byte.
            var bytes = whole[..(round % 8 == 0 ? random.Next(whole.Length) : whole.Length)];
            for (var times = random.Next(1, 6); times > 0 && bytes.Length > 0; times--)
                bytes[random.Next(bytes.Length)] = random.Next(3) switch
                {
                    0 => 0,
                    1 => 255,
                    _ => (byte)random.Next(256),
                };
            try
            {
                read(bytes);
            }
            catch (AssetFormatException)
            {
            }
        }
    }
}
