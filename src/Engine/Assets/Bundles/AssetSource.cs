using System.Text;

namespace Kelmo.Engine;

/// <summary>What a reader of one asset kind gets: the asset's bytes, and the assets that it refers to by
/// number.</summary>
internal sealed class AssetSource(Bundle bundle, LoadedAsset asset, byte[] bytes)
{
    public string Name => asset.Entry.Name;

    public byte[] Bytes => bytes;

    public BinaryReader Reader() => new(new MemoryStream(bytes), Encoding.UTF8);

    /// <summary>
    /// Null when the other bundle is not open or holds something else. Whoever wants a component gets its object.
    /// </summary>
    public object? Reference(int index, Type type)
    {
        var references = asset.Entry.References;
        if ((uint)index >= (uint)references.Length)
            throw new AssetFormatException($"there is no reference {index}");
        if (typeof(Component).IsAssignableFrom(type))
            type = typeof(SceneObject);
        var reference = references[index];
        return reference.Bundle.Length == 0 ? bundle.Find(reference.Id, type)
            : Runtime.Current.Bundles.Find(reference, type, bundle);
    }

    /// <summary>Makes an unfinished asset known, so that others can refer back to it while it is being read.</summary>
    public void Announce(object target) => asset.Keep(target);
}
