using System.Buffers.Binary;

namespace Kelmo;

/// <summary>
/// A file of cookies: magic, version and length of the text, then the text, packed into that same length and scrambled.
/// </summary>
static class CookieFile
{
    const int Magic = 0x434F4F4B;
    const int Version = 1;
    const int HeaderLength = 12;

    /// <summary>Adds empty lines to a text that would not shrink otherwise.</summary>
    public static byte[] Pack(MemoryStream text)
    {
        text.Position = text.Length;
        while (true)
        {
            var length = (int)text.Length;
            var body = new byte[length];
            if (ZlibBuffer.Deflate(body, length, text.GetBuffer(), length) < 0)
            {
                for (var i = 0; i < 64 + length / 256; i++)
                    text.WriteByte((byte)'\n');
                continue;
            }

            BlockScrambler.Scramble(body, FixedKeys.TableStore);
            var file = new byte[HeaderLength + length];
            BinaryPrimitives.WriteInt32LittleEndian(file, Magic);
            BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(4), Version);
            BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(8), length);
            body.CopyTo(file, HeaderLength);
            return file;
        }
    }

    /// <summary>Raises an <see cref="InvalidDataException"/> for bytes that <see cref="Pack"/> has not made.</summary>
    public static byte[] Unpack(byte[] file)
    {
        if (file.Length < HeaderLength || BinaryPrimitives.ReadInt32LittleEndian(file) != Magic)
            throw new InvalidDataException("It is no file of cookies.");
        if (BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(4)) is var version and not Version)
            throw new InvalidDataException($"Its version is {version}, not {Version}.");
        if (BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(8)) is var length && length != file.Length - HeaderLength)
            throw new InvalidDataException($"It should hold {length} bytes, not {file.Length - HeaderLength}.");
        var body = file[HeaderLength..];
        BlockScrambler.Unscramble(body, FixedKeys.TableStore);
        var text = new byte[length];
        return ZlibBuffer.Inflate(body, length, text, length) < 0
            ? throw new InvalidDataException("Its contents are damaged.")
            : text;
    }
}
