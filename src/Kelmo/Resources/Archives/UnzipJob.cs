namespace Kelmo;

/// <summary>Archives to unpack together.</summary>
internal sealed class UnzipJob(string[] archives, Action<UnzipResult> callback)
{
    public string[] Archives => archives;

    public Action<UnzipResult> Callback => callback;

    public UnzipResult Result { get; set; }
}
