using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>
/// Makes everything that an asset refers to, so that the asset itself takes no time: inflated on another thread, then made a
/// few milliseconds' worth a frame.
/// </summary>
internal sealed class AssetPreparation
{
    readonly List<(Bundle Bundle, LoadedAsset Asset)> wanted = [];

    /// <summary>Keeps alive what nobody uses yet.</summary>
    readonly List<object?> made = [];

    readonly Task reading;

    public AssetPreparation(Bundle bundle, LoadedAsset asset)
    {
        Collect(bundle, asset, [], BundleSystem.LongestChain);
        reading = Task.Run(() => wanted.ForEach(static item => item.Bundle.ReadAhead(item.Asset)));
    }

    static double MillisecondsPerFrame => 4 * (1 + (int)Application.LoadingPriority);

    /// <summary>Once a frame, until true: everything is there.</summary>
    public bool Advance()
    {
        if (!reading.IsCompleted)
            return false;
        var start = Stopwatch.GetTimestamp();
        while (made.Count < wanted.Count && Stopwatch.GetElapsedTime(start).TotalMilliseconds < MillisecondsPerFrame)
        {
            var (bundle, asset) = wanted[made.Count];
            made.Add(bundle.Take(asset));
        }

        return made.Count == wanted.Count;
    }

    /// <summary>What is needed comes before what needs it, the asset itself last.</summary>
    void Collect(Bundle bundle, LoadedAsset asset, HashSet<LoadedAsset> seen, int levels)
    {
        if (levels == 0 || !seen.Add(asset))
            return;
        foreach (var reference in asset.Entry.References)
        {
            if (bundle.Locate(reference) is var (owner, target))
                Collect(owner, target, seen, levels - 1);
        }

        wanted.Add((bundle, asset));
    }
}
