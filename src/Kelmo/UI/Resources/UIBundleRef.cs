namespace Kelmo;

/// <summary>A bundle that the UI holds. Each use of it holds its loader once.</summary>
sealed class UIBundleRef
{
    int uses;
    float lastUse;

    public UIBundleRef(WWWLoader loader, float now)
    {
        Loader = loader;
        Retain(now);
    }

    public WWWLoader Loader { get; }

    public void Retain(float now)
    {
        uses++;
        Loader.RefCount++;
        lastUse = now;
    }

    /// <summary>True when no use is left.</summary>
    public bool Release()
    {
        uses--;
        Loader.RefCount--;
        return uses < 1;
    }

    /// <summary>Gives all uses back when the last one was long ago. What was taken from the bundle lives on.</summary>
    public bool ReleaseIfIdle(float now)
    {
        if (uses > 0 && now - lastUse <= GameDefines.Current.UIBundleHoldTime)
            return false;
        ReleaseAll();
        return true;
    }

    public void ReleaseAll()
    {
        Loader.RefCount -= uses;
        uses = 0;
    }
}
