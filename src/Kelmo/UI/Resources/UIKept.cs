namespace Kelmo;

/// <summary>Something that is kept while it is used, and for a while after that.</summary>
abstract class UIKept
{
    const float KeepSeconds = 10;

    float expiresAt;

    public int RefCount { get; private set; }

    public void Retain() => RefCount++;

    /// <summary>True when the last user is gone. More releases than uses count for nothing.</summary>
    public bool Release(float now)
    {
        if (RefCount == 0 || --RefCount > 0)
            return false;
        expiresAt = now + KeepSeconds;
        return true;
    }

    public bool IsExpired(float now) => now > expiresAt;
}
