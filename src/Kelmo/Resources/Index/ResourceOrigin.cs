using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The files that something was made of, as the index has them at that moment. To ask later whether they are still the
/// current ones takes one comparison, as long as no file has changed.
/// </summary>
sealed class ResourceOrigin : IAssetOrigin
{
    readonly (string Path, string Md5, bool IsMended)[] files;
    ResourceIndexManager index = ResourceIndexManager.Current;
    int seenChanges;
    bool isCurrent = true;

    public ResourceOrigin(params IEnumerable<string> paths)
    {
        seenChanges = index.Changes;
        files = [.. paths.Select(path => (path, index.GetLocalMd5(path), index.IsMended(path)))];
    }

    public bool IsCurrent
    {
        get
        {
            var present = ResourceIndexManager.Current;
            var changes = present.Changes;
            if (seenChanges != changes || index != present)
                (index, seenChanges, isCurrent) = (present, changes, Array.TrueForAll(files, IsUnchanged));
            return isCurrent;
        }
    }

    static bool IsUnchanged((string Path, string Md5, bool IsMended) file) =>
        file.Md5.Equals(ResourceIndexManager.Current.GetLocalMd5(file.Path), StringComparison.OrdinalIgnoreCase)
        && file.IsMended == ResourceIndexManager.Current.IsMended(file.Path);
}
