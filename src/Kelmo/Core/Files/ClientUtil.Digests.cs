using System.Security.Cryptography;
using System.Text;

namespace Kelmo;

public partial class ClientUtil
{
    /// <summary>
    /// MD5 digests are lower-case hexadecimal. What cannot be read raises an <see cref="IOException"/>.
    /// </summary>
    public static string Md5OfFile(string path) => Digest(() =>
    {
        using var file = File.OpenRead(path);
        return MD5.HashData(file);
    });

    /// <summary>For scripts, which read the game's own files only.</summary>
    public static string Md5OfOwnFile(string path) => Md5OfFile(ScriptFolders.Rule.Find(path, forWriting: false)
        ?? throw new IOException($"No MD5 digest: scripts may not read {path}"));

    public static string Md5OfBytes(byte[] bytes) => Digest(() => MD5.HashData(bytes));

    /// <summary>From the stream's position to its end.</summary>
    public static string Md5OfStream(Stream stream) => Digest(() => MD5.HashData(stream));

    /// <summary>Leaves the digest in the builder too, in place of what it held.</summary>
    public static string Md5OfBytesWith(StringBuilder builder, byte[] bytes)
    {
        var digest = Md5OfBytes(bytes);
        builder.Clear().Append(digest);
        return digest;
    }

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
