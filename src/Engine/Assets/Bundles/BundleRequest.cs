namespace Kelmo.Engine;

/// <summary>A bundle that is being opened.</summary>
public sealed class BundleRequest : AsyncOperation
{
    internal BundleRequest(Task<BundleFile?> opening, IAssetOrigin? origin) => Runtime.Current.Bundles.Await(opening, () =>
    {
        // Whoever waits goes on, also when the reading failed in a way that nobody foresaw.
        try
        {
            Bundle = Bundle.Wrap(opening.Result, origin);
        }
        finally
        {
            Finish();
        }
    });

    /// <summary>Null until done, and when there is no bundle at that place.</summary>
    public Bundle? Bundle { get; private set; }
}
