using System.Security.Cryptography;

namespace Kelmo;

/// <summary>
/// MD5 digests, in lower-case hexadecimal. What cannot be read raises an <see cref="IOException"/>.
/// </summary>
public static class Digests
{
    public static string OfFile(string path) => Digest(() =>
    {
        using var file = File.OpenRead(path);
        return MD5.HashData(file);
    });

    public static string OfBytes(byte[] bytes) => Digest(() => MD5.HashData(bytes));

    /// <summary>From the stream's position to its end.</summary>
    public static string OfStream(Stream stream) => Digest(() => MD5.HashData(stream));

    static string Digest(Func<byte[]> hash)
    {
        try
        {
            return Convert.ToHexStringLower(hash());
        }
        catch (Exception exception)
        {
            throw new IOException("No MD5 digest: " + exception.Message, exception);
        }
    }
}
