using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Kelmo.Packer;

/// <summary>
/// Says something else when a file has changed in any way. Files that have changed places keep their length and their own
/// time; only the file system knows when something was done to them last.
/// </summary>
internal static partial class FileStamp
{
    const int CurrentFolder = -100, BasicFields = 0x7FF;
    const int ModeAt = 28, SizeAt = 40, LastChangeAt = 96, LastWriteAt = 112;
    const int KindMask = 0xF000, RegularFile = 0x8000;

    /// <summary>Null for what is there but no file: reading a pipe would never end.</summary>
    public static string? Of(string path)
    {
        Span<byte> facts = stackalloc byte[256];
        if (statx(CurrentFolder, path, 0, BasicFields, ref MemoryMarshal.GetReference(facts)) != 0)
            return "";
        return (BinaryPrimitives.ReadUInt16LittleEndian(facts[ModeAt..]) & KindMask) != RegularFile ? null
            : $"{Number(facts, SizeAt):x} {Time(facts, LastWriteAt)} {Time(facts, LastChangeAt)}";
    }

    static string Time(ReadOnlySpan<byte> facts, int at) =>
        $"{Number(facts, at):x}.{BinaryPrimitives.ReadInt32LittleEndian(facts[(at + 8)..]):x}";

    static long Number(ReadOnlySpan<byte> facts, int at) => BinaryPrimitives.ReadInt64LittleEndian(facts[at..]);

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int statx(int folder, string path, int flags, uint mask, ref byte facts);
}
