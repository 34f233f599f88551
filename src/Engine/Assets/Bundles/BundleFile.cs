/*
 * Opens a bundle from a file or from memory, checks it, and hands out the bytes of single entries.
 * Both Open methods end in Checked, which reads the directory and closes the handle if that fails,
 * so a caller gets an instance only with Name and Entries filled. Entry offsets count from the
 * start of the bundle, and the private Read adds where the bundle starts within its file.
 */
using System.Buffers;
using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;
using Microsoft.Win32.SafeHandles;

namespace Kelmo.Engine;

/// <summary>
/// The bytes of a bundle and their directory. Files are read by position, never mapped: one that is shortened while
/// it is mapped ends the process.
/// </summary>
internal sealed class BundleFile : IDisposable
{
    /// <summary>Deflate cannot do better; a larger claim is false.</summary>
    const int BestCompression = 1040;

    /// <summary>
    /// Null for a bundle in memory; the bytes are then in memory and start stays 0.
    /// </summary>
    readonly SafeFileHandle? file;
    readonly ReadOnlyMemory<byte> memory;
    readonly long start;

    BundleFile(SafeFileHandle file, long start)
    {
        this.file = file;
        this.start = start;
    }

    BundleFile(ReadOnlyMemory<byte> memory) => this.memory = memory;

    /// <summary>Path below the resource root, without extension.</summary>
    public string Name { get; private set; } = "";

    public AssetEntry[] Entries { get; private set; } = [];

    public static BundleFile Open(string path, long offset = 0)
    {
        SafeFileHandle file;
        try
        {
            // Others may write, rename or delete the file while it is open, which is why Read has
            // to expect a shortened one.
            file = File.OpenHandle(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException
            or ArgumentException or NotSupportedException)
        {
            throw new AssetFormatException(exception.Message);
        }

        // A negative offset is passed on as length 0, and one beyond the end gives a negative
        // length; ReadDirectory refuses both before it reads a byte.
        var length = RandomAccess.GetLength(file) - offset;
        return new BundleFile(file, offset).Checked(offset < 0 ? 0 : length);
    }

    public static BundleFile Open(ReadOnlyMemory<byte> bytes) => new BundleFile(bytes).Checked(bytes.Length);

    /// <summary>
    /// No file cursor is shared, so Bundle.ReadAhead can call this from another thread.
    /// </summary>
    public byte[] Read(AssetEntry entry)
    {
        try
        {
            var stored = new byte[entry.StoredSize];
            Read(entry.Offset, stored);
            if (entry.StoredSize == entry.FullSize)
                return stored;
            var full = new byte[entry.FullSize];
            using var inflater = new DeflateStream(new MemoryStream(stored), CompressionMode.Decompress);
            // Throws EndOfStreamException, an IOException, when the data inflates to less than
            // FullSize.
            inflater.ReadExactly(full);
            return full;
        }
        catch (Exception exception) when (exception is InvalidDataException or IOException)
        {
            throw new AssetFormatException(exception.Message);
        }
    }

    public void Dispose() => file?.Dispose();

    BundleFile Checked(long length)
    {
        try
        {
            ReadDirectory(length);
            return this;
        }
        catch (Exception exception)
        {
            // The caller never receives this instance, so nobody else could close the handle.
            Dispose();
            if (exception is AssetFormatException)
                throw;
            if (exception is IOException or ArgumentException or FormatException)
                throw new AssetFormatException(exception.Message);
            throw;
        }
    }

    void ReadDirectory(long length)
    {
        Span<byte> header = stackalloc byte[BundleFormat.HeaderSize];
        if (length < header.Length)
            throw new AssetFormatException("too short for a bundle");
        Read(0, header);
        if (BinaryPrimitives.ReadUInt32LittleEndian(header) != BundleFormat.Magic)
            throw new AssetFormatException("no bundle");
        // Tested before length and checksum, so that another version is reported as such and not
        // as damage.
        var version = BinaryPrimitives.ReadInt32LittleEndian(header[4..]);
        if (version != BundleFormat.Version)
            throw new BundleVersionException(version);
        var directorySize = BinaryPrimitives.ReadInt32LittleEndian(header[20..]);
        // As uint a negative size becomes huge: -1 turns into 4294967295, more than a smaller
        // bundle has left.
        if (BinaryPrimitives.ReadInt64LittleEndian(header[8..]) != length
            || (uint)directorySize > length - header.Length)
            throw new AssetFormatException("the bundle has another length than it says");
        // Reads the whole bundle once, before anything in the directory is parsed.
        if (BinaryPrimitives.ReadUInt32LittleEndian(header[16..]) != Checksum(length))
            throw new AssetFormatException("the bundle was altered");

        var directory = new byte[directorySize];
        Read(header.Length, directory);
        using var reader = new BinaryReader(new MemoryStream(directory), Encoding.UTF8);
        Name = reader.ReadString();
        Entries = new AssetEntry[Count(reader, 26)];
        for (var i = 0; i < Entries.Length; i++)
            Entries[i] = ReadEntry(reader, length);
    }

    static AssetEntry ReadEntry(BinaryReader reader, long length)
    {
        // Arguments are evaluated from left to right, so their order is the order of the fields in
        // the directory.
        var entry = new AssetEntry(
            reader.ReadString(), (AssetKind)reader.ReadByte(), reader.ReadUInt64(), reader.ReadInt64(),
                reader.ReadInt32(), reader.ReadInt32(),
            new AssetReference[Count(reader, 9)]);
        for (var i = 0; i < entry.References.Length; i++)
            entry.References[i] = new AssetReference(reader.ReadString(), reader.ReadUInt64());
        // Subtracting avoids the overflow that Offset + StoredSize could have. With length 1000
        // and 200 stored bytes, offset 800 passes and 801 does not.
        var isInside = entry.Offset >= 0 && entry.StoredSize >= 0 && entry.Offset <= length - entry.StoredSize;
        // Equal sizes mean data stored as it is. The product is taken as long, since 3,000,000 *
        // 1040 no longer fits an int.
        return isInside && entry.FullSize >= entry.StoredSize
            && entry.FullSize <= (long)entry.StoredSize * BestCompression
            ? entry
            : throw new AssetFormatException($"\"{entry.Name}\" lies outside the bundle");
    }

    /// <summary>A count that the rest of the directory can hold.</summary>
    static int Count(BinaryReader reader, int leastSize)
    {
        // Checked before the caller allocates its array: with 90 bytes left and at least 9 for
        // each reference, 10 pass and 11 throw.
        var count = reader.ReadInt32();
        var left = reader.BaseStream.Length - reader.BaseStream.Position;
        return count >= 0
            && count <= left / leastSize ? count : throw new AssetFormatException("the directory ends early");
    }

    uint Checksum(long length)
    {
        // Leaves out the magic, version and length, which are compared on their own, and the
        // checksum itself at 16.
        const int CheckedFrom = 20;
        if (file == null)
            return BundleFormat.Checksum(0, memory.Span[CheckedFrom..]);
        var block = ArrayPool<byte>.Shared.Rent(1 << 16);
        var sum = 0u;
        // For a length of 100,020 the parts are 65,536 and 34,464 bytes. The rented array may be
        // larger than asked for, hence the slice.
        for (long position = CheckedFrom; position < length;)
        {
            // All blocks but the last are whole words, as the checksum wants them.
            var part = block.AsSpan(0, (int)Math.Min(1 << 16, length - position));
            Read(position, part);
            sum = BundleFormat.Checksum(sum, part);
            position += part.Length;
        }

        ArrayPool<byte>.Shared.Return(block);
        return sum;
    }

    void Read(long position, Span<byte> into)
    {
        if (file == null)
        {
            memory.Span.Slice((int)position, into.Length).CopyTo(into);
            return;
        }

        while (into.Length > 0)
        {
            // One call may return fewer bytes than asked for, so the loop goes on until the span
            // is full; 0 means the end of the file.
            var count = RandomAccess.Read(file, into, start + position);
            if (count == 0)
                throw new AssetFormatException("the file was shortened");
            into = into[count..];
            position += count;
        }
    }
}
