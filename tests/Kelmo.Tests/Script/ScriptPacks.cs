/*
 * Builds script packs in memory: a header, then a directory with the name, offset and length of
 * each script, then the texts end to end. Archive wraps such a pack in a zip as the entry
 * "scripts".
 */
using System.IO.Compression;
using System.Text;

namespace Kelmo.Tests;

/// <summary>Script packs and their archives, also such as no packer makes.</summary>
static class ScriptPacks
{
    public static byte[] Pack(params (string Path, string Text)[] scripts)
    {
        var directory = new BinaryWriter(new MemoryStream());
        var data = new MemoryStream();
        foreach (var (path, text) in scripts)
        {
            directory.Write(Encoding.UTF8.GetByteCount(path));
            directory.Write(Encoding.UTF8.GetBytes(path));
            // The offset counts from the start of the texts, so it is taken before this text is
            // added. For texts of 3 and 5 bytes the offsets are 0 and 3.
            directory.Write((uint)data.Length);
            directory.Write((uint)text.Length);
            data.Write(Encoding.ASCII.GetBytes(text));
        }

        var names = ((MemoryStream)directory.BaseStream).ToArray();
        var pack = new BinaryWriter(new MemoryStream());
        pack.Write("ADFS"u8);
        pack.Write(1);
        pack.Write(scripts.Length);
        pack.Write(names.Length);
        pack.Write(names);
        pack.Write(data.ToArray());
        return ((MemoryStream)pack.BaseStream).ToArray();
    }

    public static byte[] Archive(params (string Path, string Text)[] scripts)
    {
        var bytes = new MemoryStream();
        // The zip's own directory is written when the archive is disposed, so the bytes are taken
        // after this block.
        using (var archive = new ZipArchive(bytes, ZipArchiveMode.Create, leaveOpen: true))
        using (var entry = archive.CreateEntry("scripts").Open())
            entry.Write(Pack(scripts));
        return bytes.ToArray();
    }
}
