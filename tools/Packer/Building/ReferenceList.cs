using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>
/// The assets that one asset refers to. A reference is written "@folder/file.ext", or "@folder/file.ext#part" for a
/// part of a model file.
/// </summary>
internal sealed class ReferenceList(string bundle, SourceReader sources)
{
    readonly List<AssetReference> references = [];
    readonly List<(string Path, string Part)> origins = [];
    readonly List<SourceException> mistakes = [];

    /// <summary>Other bundles that must be open when this asset is loaded.</summary>
    public List<string> Bundles { get; } = [];

    /// <summary>The part is empty for the file as a whole.</summary>
    public static (string Path, string Part) Split(string reference)
    {
        var words = reference.TrimStart('@').Split('#', 2);
        return (words[0], words.ElementAtOrDefault(1) ?? "");
    }

    /// <exception cref="AggregateException">All that led nowhere.</exception>
    public AssetReference[] ToArray() => mistakes.Count == 0 ? [.. references]
        : throw new AggregateException(mistakes.DistinctBy(static mistake => mistake.Message));

    /// <summary>Told when the asset is done, with others like it.</summary>
    public void Report(SourceException mistake) => mistakes.Add(mistake);

    /// <summary>The file, and the part of it, behind a number that was given.</summary>
    public (string Path, string Part) SourceOf(int reference) => origins[reference];

    public int Add(SourceValue place, string target)
    {
        var (path, part) = Split(target);
        if (!sources.Has(path))
        {
            Report(place.Error($"there is no file {path}{sources.OtherCase(path)}"));
            return Add(path, part, bundle);
        }

        // The first mesh of a file stands for the file, also where its own name is used.
        if (part.Length > 0 && GltfModel.IsModel(path))
        {
            var model = sources.Model(path);
            part = model.PartName(model.FindMesh(place, part));
        }

        return Add(path, part,
            BundlePlan.BundleOf(path) ?? throw place.Error($"{path} is no asset that others can use"));
    }

    public int Add(string path, string part, string home)
    {
        if (home != bundle && !Bundles.Contains(home))
            Bundles.Add(home);
        var reference = new AssetReference(home == bundle ? "" : home, AssetIds.Of(path, part));
        var index = references.IndexOf(reference);
        if (index >= 0)
            return index;
        references.Add(reference);
        origins.Add((path, part));
        return references.Count - 1;
    }
}
