namespace Kelmo.Engine;

/// <summary>The open bundles, where references between bundles are looked up, and the requests that wait for a
/// thread.</summary>
internal sealed class BundleSystem
{
    /// <summary>So many assets may each need the next one. More would exhaust the machine's stack.</summary>
    public const int LongestChain = 100;

    readonly Dictionary<string, List<Bundle>> open = new(StringComparer.Ordinal);
    readonly List<(Task Work, Action Finish)> requests = [];
    readonly HashSet<(string, ulong)> missed = [];

    /// <summary>How many assets are being read, each for the one before.</summary>
    public int Reading { get; set; }

    public void Add(Bundle bundle)
    {
        if (!open.TryGetValue(bundle.Name, out var openings))
            open.Add(bundle.Name, openings = []);
        openings.Add(bundle);
        bundle.ProvideScenes();
    }

    public void Remove(Bundle bundle)
    {
        var openings = open[bundle.Name];
        openings.Remove(bundle);
        bundle.WithdrawScenes();
        if (openings.Count == 0)
            open.Remove(bundle.Name);
        else
            openings[^1].ProvideScenes();
    }

    public bool IsOpen(string name) => open.TryGetValue(name, out var openings) && openings.Exists(static bundle => bundle.IsCurrent);

    /// <summary>The asset of another bundle; a bundle that is not open gives none and one warning.</summary>
    public object? Find(AssetReference reference, Type type, Bundle asking)
    {
        if (Locate(reference) is var (bundle, asset))
            return bundle.Take(asset, type);
        if (missed.Add((reference.Bundle, reference.Id)))
            EngineLog.Write($"{asking.Name} needs {reference.Bundle}, which {(open.ContainsKey(reference.Bundle) ? "lacks the asset" : "is not open")}",
                LogKind.Warning);
        return null;
    }

    /// <summary>In an opening of an older file only when no other has it.</summary>
    public (Bundle Bundle, LoadedAsset Asset)? Locate(AssetReference reference)
    {
        (Bundle, LoadedAsset)? older = null;
        foreach (var bundle in open.GetValueOrDefault(reference.Bundle) ?? [])
        {
            if (bundle.Locate(reference.Id) is not { } asset)
                continue;
            if (bundle.IsCurrent)
                return (bundle, asset);
            older ??= (bundle, asset);
        }

        return older;
    }

    public void Await(Task work, Action finish) => requests.Add((work, finish));

    /// <summary>Runs once a frame.</summary>
    public void FinishRequests()
    {
        for (var i = 0; i < requests.Count; i++)
        {
            if (!requests[i].Work.IsCompleted)
                continue;
            var finish = requests[i].Finish;
            requests.RemoveAt(i--);
            Guard.Run(finish, static action => action());
        }
    }
}
