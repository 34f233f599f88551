namespace Kelmo;

/// <summary>Knows where the current copy of each resource lies, and fetches the missing ones.</summary>
public class ResourceIndexManager : Singleton<ResourceIndexManager>
{
    public bool NeedsDownload(string path) => false;

    public void RequestDownload(string path, DownloadPriority priority)
    {
    }
}
