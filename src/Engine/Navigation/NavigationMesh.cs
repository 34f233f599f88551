using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>
/// The ground of a scene that people can walk on: convex pieces, joined along lines of equal z. All else about them
/// (whatever lies between two lines ends at a wall) follows from that.
/// </summary>
public sealed class NavigationMesh : EngineObject
{
    public NavigationMesh(NavigationPiece[] pieces, NavigationSeam[] seams)
    {
        Pieces = pieces;
        Seams = seams;
        foreach (var seam in seams)
            if ((uint)seam.First >= (uint)pieces.Length || (uint)seam.Second >= (uint)pieces.Length
                || seam.First == seam.Second || !(seam.Left < seam.Right)
                || pieces[seam.First].Bounds.Bottom != pieces[seam.Second].Bounds.Top)
                throw new ArgumentException($"{seam} joins nothing");
        Grid = new PieceGrid(pieces);
        Graph = NavigationGraph.Of(this);
    }

    public NavigationPiece[] Pieces { get; }

    public NavigationSeam[] Seams { get; }

    /// <summary>Without obstacles.</summary>
    internal NavigationGraph Graph { get; }

    internal PieceGrid Grid { get; }

    /// <summary>
    /// The ground in the bundle of a scene, of which nothing else is loaded; null when it has none. Any thread may ask.
    /// </summary>
    public static NavigationMesh? Find(string bundlePath)
    {
        using var file = BundleFile.Open(bundlePath);
        var entry = Array.Find(file.Entries, static entry => entry.Kind == AssetKind.Navigation);
        return entry == null ? null : Read(new BinaryReader(new MemoryStream(file.Read(entry))));
    }

    public byte[] ToArray()
    {
        var output = new MemoryStream();
        using var writer = new BinaryWriter(output);
        writer.Write(Pieces.Length);
        foreach (var piece in Pieces)
        {
            writer.Write(piece.Corners.Length);
            writer.Write(MemoryMarshal.AsBytes(piece.Corners.AsSpan()));
            writer.Write(piece.Heights.Length);
            writer.Write(MemoryMarshal.AsBytes(piece.Heights));
            writer.Write(piece.Columns);
        }

        writer.Write(Seams.Length);
        writer.Write(MemoryMarshal.AsBytes(Seams.AsSpan()));
        writer.Flush();
        return output.ToArray();
    }

    internal static NavigationMesh Read(BinaryReader reader)
    {
        var pieces = new NavigationPiece[Count(reader, 12)];
        for (var i = 0; i < pieces.Length; i++)
            pieces[i] = new NavigationPiece(Values<Vector2>(reader), Values<float>(reader), reader.ReadInt32());
        return new NavigationMesh(pieces, Values<NavigationSeam>(reader));
    }

    private protected override EngineObject Duplicate() => new NavigationMesh(Pieces, Seams) { Name = Name };

    static T[] Values<T>(BinaryReader reader) where T : unmanaged
    {
        var values = new T[Count(reader, Marshal.SizeOf<T>())];
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(values.AsSpan()));
        return values;
    }

    static int Count(BinaryReader reader, int size)
    {
        var count = reader.ReadInt32();
        var left = reader.BaseStream.Length - reader.BaseStream.Position;
        return count >= 0 && count <= left / size ? count : throw new AssetFormatException("the mesh ends early");
    }
}
