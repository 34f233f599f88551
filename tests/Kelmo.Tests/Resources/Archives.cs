/*
 * Builds zip archives in memory for tests; text entries are turned into bytes first and then
 * written by the same method as binary ones.
 */
using System.IO.Compression;

namespace Kelmo.Tests;

static class Archives
{
    /// <summary>A zip archive; a name that ends with a slash is a folder.</summary>
    public static byte[] Zip(params (string Name, string Text)[] files) =>
        ZipBytes(Array.ConvertAll(files, static file => (file.Name, ResourceWorld.Bytes(file.Text))));

    public static byte[] ZipBytes(params (string Name, byte[] Bytes)[] files)
    {
        var bytes = new MemoryStream();
        using (var archive = new ZipArchive(bytes, ZipArchiveMode.Create, leaveOpen: true))
        {
            foreach (var (name, content) in files)
            {
                using var entry = archive.CreateEntry(name).Open();
                entry.Write(content);
            }
        }

        // A zip gets its directory of entries only when the archive is disposed, so the bytes are
        // taken after the using block, from a stream that leaveOpen kept usable.
        return bytes.ToArray();
    }
}
