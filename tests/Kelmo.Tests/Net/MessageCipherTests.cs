/*
 * Checks MessageCipher against fixed results, over many lengths, with damaged input and without a
 * key. The key is shared state, so the class runs in the NetworkState collection, whose tests do
 * not run at the same time.
 */
using System.Security.Cryptography;

namespace Kelmo.Tests.Net;

[Collection(nameof(NetworkState))]
public class MessageCipherTests
{
    [Fact]
    public void Encrypts_as_other_peers_do()
    {
        var cipherText = new byte[16];

        // Both sizes fit four extra bytes rounded up to eight: 4 + 4 = 8, and 11 + 4 = 15 gives
        // 16.
        Assert.Equal(8, MessageCipher.Encrypt([0x02, 0x01, 0, 0], cipherText));
        Assert.Equal("648260DEA958F781", Convert.ToHexString(cipherText, 0, 8));
        Assert.Equal(16, MessageCipher.Encrypt("hello world"u8, cipherText));
        Assert.Equal("5120F975E103D11A5F7B6667565C5487", Convert.ToHexString(cipherText));
    }

    [Fact]
    public void Every_length_comes_back()
    {
        var cipherText = new byte[ConnectionManager.MaxMessageLength];
        foreach (var length in Enumerable.Range(1, 300).Append(ConnectionManager.MaxMessageLength - 4))
        {
            var message = RandomNumberGenerator.GetBytes(length);
            var size = MessageCipher.Encrypt(message, cipherText);
            var decrypted = MessageCipher.Decrypt(cipherText.AsSpan(0, size));
            // Decrypt works in place and returns the length of the message, now at the start of
            // the same buffer.
            Assert.Equal(message, cipherText[..decrypted]);
        }

        Assert.Equal(0, MessageCipher.Encrypt(new byte[ConnectionManager.MaxMessageLength - 3], cipherText));
    }

    [Fact]
    public void Refuses_what_is_no_cipher_text()
    {
        var cipherText = new byte[64];
        var size = MessageCipher.Encrypt(new byte[30], cipherText);
        // None of these lengths is a multiple of eight. Each is cut from a copy, so that
        // decrypting cannot spoil the next.
        foreach (var cut in new[] { 0, 1, 4, 7, size - 1, size - 4 })
            Assert.Equal(0, MessageCipher.Decrypt(cipherText.AsSpan(0, cut).ToArray()));

        cipherText[3] ^= 1;
        Assert.Equal(0, MessageCipher.Decrypt(cipherText.AsSpan(0, size)));
    }

    [Fact]
    public void Without_key_nothing_leaves()
    {
        MessageCipher.SetKey([]);
        try
        {
            Assert.Equal(0, MessageCipher.Encrypt(new byte[4], new byte[64]));
            Assert.Equal(0, MessageCipher.Decrypt(new byte[8]));
        }
        finally
        {
            // Later tests of the collection need the key again, even if this one fails.
            MessageCipher.SetKey(NetworkState.Key);
        }
    }
}
