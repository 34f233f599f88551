using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Kelmo;

/// <summary>
/// Block encryption, decryption and string hash of the MPQ archive format, and a plain mask. All work in place on
/// whole 32-bit words; the 1 to 3 bytes behind the last one stay as they are. This hides data, it does not protect it.
/// </summary>
public static class BlockScrambler
{
    const int RowLength = 256;
    const int KeyRow = 4 * RowLength;
    const uint Seed = 0xEEEEEEEE;

    static readonly uint[] table = BuildTable();

    public static void Scramble(Span<byte> bytes, uint key)
    {
        var mix = Seed;
        foreach (ref var word in MemoryMarshal.Cast<byte, uint>(bytes))
        {
            mix += table[KeyRow + (int)(key & 0xFF)];
            var plain = word;
            word = plain ^ (key + mix);
            Turn(ref key, ref mix, plain);
        }
    }

    public static void Unscramble(Span<byte> bytes, uint key)
    {
        var mix = Seed;
        foreach (ref var word in MemoryMarshal.Cast<byte, uint>(bytes))
        {
            mix += table[KeyRow + (int)(key & 0xFF)];
            word ^= key + mix;
            Turn(ref key, ref mix, word);
        }
    }

    /// <summary>Masks, and unmasks what is masked with the same key.</summary>
    public static void MaskInPlace(Span<byte> bytes, uint key)
    {
        var pairs = MemoryMarshal.Cast<byte, ulong>(bytes);
        var pairKey = (ulong)key << 32 | key;
        foreach (ref var pair in pairs)
            pair ^= pairKey;
        foreach (ref var word in MemoryMarshal.Cast<byte, uint>(bytes[(pairs.Length * 8)..]))
            word ^= key;
    }

    /// <summary>
    /// Takes the characters as they are: letter case and separators count. Throws for a character beyond the row of
    /// the hash type, which holds 1280 - 256 * type.
    /// </summary>
    public static uint HashString(uint hashType, string text)
    {
        var hash = 0x7FED7FEDu;
        var mix = Seed;
        foreach (var unit in text)
        {
            hash = table[(long)hashType * RowLength + unit] ^ (hash + mix);
            mix = unit + hash + mix + (mix << 5) + 3;
        }

        return hash;
    }

    /// <summary>
    /// The word at an offset, lowest byte first; 0 and a warning when the bytes do not hold one there.
    /// </summary>
    public static uint ReadWord(byte[]? bytes, int offset)
    {
        if (bytes != null && offset >= 0 && offset <= bytes.Length - sizeof(uint))
            return BinaryPrimitives.ReadUInt32LittleEndian(bytes.AsSpan(offset));
        ClientLog.Warning("No word at offset {0} of {1} bytes.", offset, bytes?.Length ?? 0);
        return 0;
    }

    static void Turn(ref uint key, ref uint mix, uint plain)
    {
        key = (~key << 21) + 0x11111111 | key >> 11;
        mix = plain + mix + (mix << 5) + 3;
    }

    static uint[] BuildTable()
    {
        var words = new uint[5 * RowLength];
        var seed = 0x00100001u;
        for (var column = 0; column < RowLength; column++)
        {
            for (var index = column; index < words.Length; index += RowLength)
                words[index] = Next(ref seed) << 16 | Next(ref seed);
        }

        return words;
    }

    static uint Next(ref uint seed)
    {
        seed = (seed * 125 + 3) % 0x2AAAAB;
        return seed & 0xFFFF;
    }
}
