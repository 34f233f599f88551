/*
 * Gathers assets in memory and lays them out as the bytes of one bundle. Add decides whether an
 * asset is stored deflated or as it came, and ToArray then writes room for the header, the
 * directory and the data in the order of the Add calls. Directory runs twice for this, first to
 * learn its own size and then with the real offsets. The header is filled in last, since it needs
 * the whole length and the checksum.
 */
using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;

namespace Kelmo.Engine;

/// <summary>Collects assets and writes them as one bundle. The first asset is the main one.</summary>
public sealed class BundleWriter(string name)
{
    readonly List<(AssetEntry Entry, byte[] Data)> assets = [];

    /// <param name="isPacked">False for data that is compressed already.</param>
    public void Add(string assetName, AssetKind kind, ulong id, byte[] data, AssetReference[]? references = null,
        bool isPacked = true)
    {
        var stored = isPacked ? Deflate(data) : data;
        // Deflating has to save a tenth: of 1000 bytes, a result of 900 is kept and one of 901
        // gives way to the plain data.
        if (stored.Length > data.Length * 0.9)
            stored = data;
        // The offset stays 0 here, because Directory works it out when the bundle is written.
        assets.Add((new AssetEntry(assetName, kind, id, 0, stored.Length, data.Length, references ?? []), stored));
    }

    public byte[] ToArray()
    {
        // An offset takes eight bytes whatever its value, so a trial run from 0 has the final
        // length.
        var directorySize = Directory(0).Length;
        var directory = Directory(BundleFormat.HeaderSize + directorySize);
        var output = new MemoryStream();
        output.Write(new byte[BundleFormat.HeaderSize]);
        output.Write(directory);
        foreach (var (_, data) in assets)
            output.Write(data);

        var bytes = output.ToArray();
        BinaryPrimitives.WriteUInt32LittleEndian(bytes, BundleFormat.Magic);
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(4), BundleFormat.Version);
        BinaryPrimitives.WriteInt64LittleEndian(bytes.AsSpan(8), bytes.Length);
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(20), directorySize);
        // The sum starts at byte 20 and so covers the directory length, which must be in place
        // before.
        BinaryPrimitives.WriteUInt32LittleEndian(bytes.AsSpan(16), BundleFormat.Checksum(0, bytes.AsSpan(20)));
        return bytes;
    }

    byte[] Directory(long offset)
    {
        var output = new MemoryStream();
        using var writer = new BinaryWriter(output, Encoding.UTF8);
        writer.Write(name);
        writer.Write(assets.Count);
        foreach (var (entry, _) in assets)
        {
            writer.Write(entry.Name);
            writer.Write((byte)entry.Kind);
            writer.Write(entry.Id);
            writer.Write(offset);
            writer.Write(entry.StoredSize);
            writer.Write(entry.FullSize);
            writer.Write(entry.References.Length);
            foreach (var reference in entry.References)
            {
                writer.Write(reference.Bundle);
                writer.Write(reference.Id);
            }

            // Data lies without gaps: from offset 100, an asset of 50 stored bytes puts the next
            // at 150.
            offset += entry.StoredSize;
        }

        writer.Flush();
        return output.ToArray();
    }

    static byte[] Deflate(byte[] data)
    {
        var output = new MemoryStream();
        // The stream must be closed before the result is taken, as closing writes the last
        // compressed block.
        using (var deflater = new DeflateStream(output, CompressionLevel.Optimal))
            deflater.Write(data);
        return output.ToArray();
    }
}
