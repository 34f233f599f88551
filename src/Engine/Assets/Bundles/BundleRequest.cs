namespace Kelmo.Engine;

/// <summary>A bundle that is being opened.</summary>
public sealed class BundleRequest : AsyncOperation
{
    internal BundleRequest(Task<BundleFile?> opening) => Runtime.Current.Bundles.Await(opening, () =>
    {
        Bundle = Bundle.Wrap(opening.Result);
        Finish();
    });

    /// <summary>Null until done, and when there is no bundle at that place.</summary>
    public Bundle? Bundle { get; private set; }
}
