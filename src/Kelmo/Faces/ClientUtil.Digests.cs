using System.Text;

namespace Kelmo;

public partial class ClientUtil
{
    /// <summary>Of the game's own files only.</summary>
    public static string Md5OfFile(string path) => Digests.OfFile(ScriptFolders.Rule.Find(path, forWriting: false)
        ?? throw new IOException($"No MD5 digest: scripts may not read {path}"));

    public static string Md5OfBytes(byte[] bytes) => Digests.OfBytes(bytes);

    /// <summary>From the stream's position to its end.</summary>
    public static string Md5OfStream(Stream stream) => Digests.OfStream(stream);

    /// <summary>Leaves the digest in the builder too, in place of what it held.</summary>
    public static string Md5OfBytesWith(StringBuilder builder, byte[] bytes)
    {
        var digest = Md5OfBytes(bytes);
        builder.Clear().Append(digest);
        return digest;
    }
}
