using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Kelmo;

/// <summary>
/// Block cipher over a whole message: the bytes filled up with zeros to 32-bit words, their count as last word.
/// It keeps messages from being read in passing; it does not prove who sent them.
/// </summary>
public static class MessageCipher
{
    const uint Delta = 0x9E3779B9;
    const int WordSize = sizeof(uint);
    static readonly ClientValue<uint[]?> sharedKey = new(ToWords(FixedKeys.Message));

    /// <summary>The 16 bytes that both ends share; without them nothing is encrypted or decrypted.</summary>
    public static void SetKey(ReadOnlySpan<byte> key) => sharedKey.Value = ToWords(key);

    public static int EncryptedLength(int length) => (length + WordSize - 1) / WordSize * WordSize + WordSize;

    /// <summary>Gives the length of the cipher text, or 0 without a key, a message or enough room.</summary>
    public static int Encrypt(ReadOnlySpan<byte> message, Span<byte> cipherText)
    {
        var key = sharedKey.Value;
        var length = EncryptedLength(message.Length);
        if (key == null || message.IsEmpty || length > cipherText.Length)
            return 0;

        cipherText = cipherText[..length];
        message.CopyTo(cipherText);
        cipherText[message.Length..].Clear();
        BinaryPrimitives.WriteInt32LittleEndian(cipherText[^WordSize..], message.Length);

        var words = MemoryMarshal.Cast<byte, uint>(cipherText);
        var sum = 0u;
        var previous = words[^1];
        for (var round = Rounds(words.Length); round > 0; round--)
        {
            sum += Delta;
            var shift = (sum >> 2) & 3;
            for (var i = 0; i < words.Length - 1; i++)
                previous = words[i] += Mix(previous, words[i + 1], sum, key[((uint)i & 3) ^ shift]);
            previous = words[^1] += Mix(previous, words[0], sum, key[((uint)(words.Length - 1) & 3) ^ shift]);
        }

        return length;
    }

    /// <summary>Decrypts in place; gives the length of the message, or 0 when these bytes hold none.</summary>
    public static int Decrypt(Span<byte> cipherText)
    {
        var key = sharedKey.Value;
        if (key == null || cipherText.Length < 2 * WordSize || cipherText.Length % WordSize != 0)
            return 0;

        var words = MemoryMarshal.Cast<byte, uint>(cipherText);
        var rounds = Rounds(words.Length);
        var next = words[0];
        for (var sum = (uint)rounds * Delta; rounds > 0; rounds--, sum -= Delta)
        {
            var shift = (sum >> 2) & 3;
            for (var i = words.Length - 1; i > 0; i--)
                next = words[i] -= Mix(words[i - 1], next, sum, key[((uint)i & 3) ^ shift]);
            next = words[0] -= Mix(words[^1], next, sum, key[shift]);
        }

        var length = BinaryPrimitives.ReadInt32LittleEndian(cipherText[^WordSize..]);
        return length > 0 && length <= cipherText.Length && EncryptedLength(length) == cipherText.Length ? length : 0;
    }

    static uint[]? ToWords(ReadOnlySpan<byte> key) => key.Length switch
    {
        0 => null,
        16 => MemoryMarshal.Cast<byte, uint>(key).ToArray(),
        _ => throw new ArgumentException("A message key has 16 bytes.", nameof(key)),
    };

    static int Rounds(int words) => 6 + 52 / words;

    static uint Mix(uint previous, uint next, uint sum, uint key) =>
        (((previous >> 5) ^ (next << 2)) + ((next >> 3) ^ (previous << 4))) ^ ((sum ^ next) + (key ^ previous));
}
