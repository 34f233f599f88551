/*
 * Packs named byte arrays into one zip in memory. Entries follow the order given, so the same
 * bytes need the same order too.
 */
using System.IO.Compression;

namespace Kelmo.Packer;

/// <summary>Zip archives: the same contents make the same bytes.</summary>
internal static class Archive
{
    static readonly DateTimeOffset FixedDate = new(2000, 1, 1, 0, 0, 0, TimeSpan.Zero);

    public static byte[] Of(string name, byte[] bytes) => Of([(name, bytes)]);

    public static byte[] Of(IEnumerable<(string Name, byte[] Bytes)> files)
    {
        using var archive = new MemoryStream();
        // Disposing the zip writes its directory, so this block has to end before the stream is
        // read.
        using (var zip = new ZipArchive(archive, ZipArchiveMode.Create, leaveOpen: true))
        {
            foreach (var (name, bytes) in files)
            {
                var entry = zip.CreateEntry(name, CompressionLevel.Optimal);
                // A new entry otherwise bears the current time, and the bytes would change with
                // it.
                entry.LastWriteTime = FixedDate;
                using var content = entry.Open();
                content.Write(bytes);
            }
        }

        return archive.ToArray();
    }
}
