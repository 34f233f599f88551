using System.Collections.Concurrent;

namespace Kelmo.Packer;

/// <summary>Parsed model files: many outputs look into the same ones.</summary>
internal static class ModelFiles
{
    static readonly ConcurrentDictionary<(string Path, string Stamp), Lazy<GltfModel>> Known = new();

    public static GltfModel Model(this SourceReader sources, string path)
    {
        sources.Has(path);
        return Known.GetOrAdd((path, sources.Read[path]),
            _ => new Lazy<GltfModel>(() => GltfModel.Read(path, sources.Bytes(path)))).Value;
    }
}
