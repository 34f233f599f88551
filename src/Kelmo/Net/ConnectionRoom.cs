namespace Kelmo;

/// <summary>What connections may take together, whoever manages them.</summary>
internal sealed class ConnectionRoom(int connections, long unsentBytes)
{
    int open;
    long unsent;

    public static ConnectionRoom Unlimited { get; } = new(int.MaxValue, long.MaxValue);

    public bool Enter()
    {
        if (Interlocked.Increment(ref open) <= connections)
            return true;
        Leave();
        return false;
    }

    public void Leave() => Interlocked.Decrement(ref open);

    /// <summary>For bytes that wait until they are sent.</summary>
    public bool Take(int bytes)
    {
        if (Interlocked.Add(ref unsent, bytes) <= unsentBytes)
            return true;
        Return(bytes);
        return false;
    }

    public void Return(int bytes) => Interlocked.Add(ref unsent, -bytes);
}
