/*
 * Hands out pictures as textures, reading a path once for all who ask while it is pending. A
 * request is served at once from a current entry; otherwise it joins the waiters for its path, and
 * the first of them starts the download or, when none is needed, the reading. ServeWaiters reads
 * the file and answers the whole list. Entries count their uses; released ones go among the
 * unused, and ExpireTextures drops them when their time has run out.
 */
using Kelmo.Engine;

namespace Kelmo;

// Picture files, from the package or downloaded.
public sealed partial class UIResManager
{
    readonly Dictionary<string, UIDownloadedTexture> textures = new(StringComparer.Ordinal);
    readonly Dictionary<string, List<UIDownloadedTextureRequest>> textureWaiters = new(StringComparer.Ordinal);
    readonly List<UIDownloadedTexture> unusedTextures = [];

    /// <summary>Each call counts one use, given back with <see cref="ReleaseTextureRef"/>.</summary>
    /// <param name="image">Not touched: the completion shows the texture.</param>
    public void LoadDownloadedTexture(
        UILib.RawImage? image, string path, Action<UIDownloadedTextureRequest>? completion = null)
    {
        PathGuard.Check(path);
        var request = new UIDownloadedTextureRequest(path, completion);
        if (textures.TryGetValue(path, out var texture) && texture.IsCurrent)
        {
            // Served inside the call, so an exception from the completion reaches the caller,
            // unlike in ServeWaiters.
            Serve(request, texture);
            return;
        }

        if (textureWaiters.TryGetValue(path, out var others))
        {
            others.Add(request);
            return;
        }

        // The list must exist before the download is asked for: ServeWaiters takes its requests
        // from it, and later callers see by it that the path is pending.
        textureWaiters.Add(path, [request]);
        var index = ResourceIndexManager.Current;
        if (ClientConfig.OnDemandDownload.Value && index.NeedsDownload(path))
            DownloadManager.Current.RequestDownload(path, DownloadPriority.DownloadPRI_High, task => OnTextureDownloaded(path, task));
        else
            ServeWaiters(path);
    }

    public void ReleaseTextureRef(string path)
    {
        if (textures.TryGetValue(path, out var texture) && texture.Release(GameClock.RealTime)
            && !unusedTextures.Contains(texture))
            unusedTextures.Add(texture);
    }

    static void Serve(UIDownloadedTextureRequest request, UIDownloadedTexture texture)
    {
        texture.Retain();
        request.Texture = texture.Texture;
        request.Completion?.Invoke(request);
    }

    static Texture Decode(string path)
    {
        try
        {
            var texture = new Texture2D(1, 1) { Name = path };
            if (texture.LoadImage(ResourceIndexManager.Current.ReadBytes(path) ?? []))
                return texture;
            ClientLog.Info("{0} is no picture", path);
        }
        catch (IOException exception)
        {
            ClientLog.Info("The picture {0} cannot be read: {1}", path, exception.Message);
        }

        // An unreadable picture still yields a texture, so the waiters get an answer.
        return UILib.RawImage.DefaultTexture;
    }

    /// <summary>An older copy may be there all the same.</summary>
    void OnTextureDownloaded(string path, DownloadTask task)
    {
        if (task.Result != DownloadResult.SUCCESS)
            ClientLog.Info("The picture {0} could not be downloaded: {1}", path, task.Result);
        ServeWaiters(path);
    }

    void ServeWaiters(string path)
    {
        // An entry that is no longer current is read again and not replaced.
        if (!textures.TryGetValue(path, out var texture))
            textures.Add(path, texture = new UIDownloadedTexture(path));
        texture.Read(Decode);
        // Taken out first: a completion that asks for this path again must not add to the list
        // being walked.
        textureWaiters.Remove(path, out var requests);
        foreach (var request in requests ?? [])
        {
            try
            {
                Serve(request, texture);
            }
            catch (Exception exception)
            {
                ClientLog.Error("After loading the picture {0}: {1}", path, exception);
            }
        }
    }

    void ExpireTextures(float now)
    {
        // Backwards, because RemoveAt moves the later entries down.
        for (var i = unusedTextures.Count - 1; i >= 0; i--)
        {
            var texture = unusedTextures[i];
            // One taken into use again since its release only leaves this list; its entry in
            // textures stays.
            if (texture.RefCount == 0)
            {
                if (!texture.IsExpired(now))
                    continue;
                textures.Remove(texture.Path);
            }

            unusedTextures.RemoveAt(i);
        }
    }
}
