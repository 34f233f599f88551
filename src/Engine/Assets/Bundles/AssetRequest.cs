namespace Kelmo.Engine;

/// <summary>Assets that are being loaded.</summary>
public sealed class AssetRequest : AsyncOperation
{
    internal AssetRequest(Task reading, Func<object[]> load) => Runtime.Current.Bundles.Await(reading, () =>
    {
        // Whoever waits goes on, whatever an asset's own code throws.
        try
        {
            Assets = load();
        }
        finally
        {
            Finish();
        }
    });

    /// <summary>Empty until done.</summary>
    public object[] Assets { get; private set; } = [];

    public object? Asset => Assets.Length == 0 ? null : Assets[0];
}
