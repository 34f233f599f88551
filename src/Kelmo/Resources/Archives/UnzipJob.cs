/*
 * Carries an unpacking request to the background worker and its outcome back.
 */
namespace Kelmo;

/// <summary>Archives to unpack together.</summary>
internal sealed class UnzipJob(int id, string[] archives, Action<UnzipResult> callback)
{
    public int Id => id;

    public string[] Archives => archives;

    public Action<UnzipResult> Callback => callback;

    /// <summary>
    /// Waiting (0) until the worker sets it, before queuing the job as finished.
    /// </summary>
    public UnzipResult Result { get; set; }
}
