namespace Kelmo;

/// <summary>One bundle of a batch.</summary>
public sealed class LoaderHandle(WWWLoader loader)
{
    public WWWLoader Loader => loader;

    /// <summary>Successfully or not.</summary>
    public bool IsLoaded => loader.IsFinished;

    public bool HasError => loader.IsFinished && loader.Bundle == null;
}
