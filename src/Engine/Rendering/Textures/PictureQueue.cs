namespace Kelmo.Engine;

/// <summary>
/// Reads pictures beside the frames, one after the other: each takes several times its own memory meanwhile.
/// </summary>
public static class PictureQueue
{
    static readonly SemaphoreSlim Turn = new(1);

    public static async Task<T> Run<T>(Func<T> read, CancellationToken stop = default)
    {
        await Turn.WaitAsync(stop).ConfigureAwait(false);
        try
        {
            return read();
        }
        finally
        {
            Turn.Release();
        }
    }
}
