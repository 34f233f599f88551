/*
 * Reads scripts out of one pack file, whose handle stays open until Dispose. The constructor
 * checks the header and lists all entries at once, so a wrong magic number, version or size fails
 * there and not at a later Read. Each entry keeps an absolute offset and a checked length, with
 * which Read fetches its bytes on demand.
 */
using System.Runtime.InteropServices;
using System.Text;

namespace Kelmo;

/// <summary>
/// An open script pack: a header, a directory of names, the bytes of the files. All numbers are little-endian.
/// </summary>
sealed class ScriptPack : IDisposable
{
    const uint Magic = 0x53464441;
    const uint Version = 1;

    readonly FileStream file;

    /// <summary>Raises an <see cref="InvalidDataException"/> when the file is no whole pack.</summary>
    public ScriptPack(string path)
    {
        file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, bufferSize: 0);
        try
        {
            Files = ReadDirectory();
        }
        catch
        {
            // A constructor that throws leaves the caller nothing to dispose, so the handle is
            // closed here.
            file.Dispose();
            throw;
        }
    }

    public IReadOnlyList<ScriptFile> Files { get; }

    public void Dispose() => file.Dispose();

    public byte[] Read(ScriptFile script)
    {
        var bytes = new byte[script.Length];
        file.Position = script.Offset;
        file.ReadExactly(bytes);
        return bytes;
    }

    List<ScriptFile> ReadDirectory()
    {
        var header = StructBytes.BytesToStruct<DataFileHeader>(Take(StructBytes.SizeOf<DataFileHeader>()))!.Value;
        if (header.Magic != Magic)
            throw new InvalidDataException("It is no script pack.");
        if (header.Version != Version)
            throw new InvalidDataException($"Its version is {header.Version}, not {Version}.");
        var directory = Take(header.DirectoryLength);
        using var names = new MemoryStream(directory, 0, directory.Length, writable: false, publiclyVisible: true);
        var reader = new LittleEndianReader(names, header.DirectoryLength);
        // Take has left the position at the end of the directory, and offsets count from there:
        // after a 16 byte header and a directory of 100 bytes, offset 20 is byte 136 of the file.
        var data = file.Position;
        var files = new List<ScriptFile>();
        for (var i = 0u; i < header.FileCount; i++)
        {
            reader.ReadString(out var name, Encoding.UTF8);
            reader.ReadUInt32(out var offset);
            reader.ReadUInt32(out var length);
            if (name is null)
                throw new InvalidDataException("A script has no name.");
            // The sum is taken as a long, so two 32-bit numbers cannot wrap it; the second test
            // keeps the cast to int below in range.
            if (data + offset + length > file.Length || length > Array.MaxLength)
                throw new InvalidDataException($"{name} is not all there.");
            files.Add(new ScriptFile(this, ScriptFileSystem.KeyOf(name), data + offset, (int)length));
        }

        return files;
    }

    /// <summary>Sizes come from the file: it is asked first whether it holds as much.</summary>
    byte[] Take(long length)
    {
        if (length > file.Length - file.Position)
            throw new InvalidDataException("The file is shorter than it says.");
        var bytes = new byte[length];
        file.ReadExactly(bytes);
        return bytes;
    }

    /// <summary>
    /// The order of the fields is their order in the file.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    readonly record struct DataFileHeader(uint Magic, uint Version, uint FileCount, uint DirectoryLength);
}
