using System.Collections;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Pictures from outside the game: those that the player picks with the host's help, from the web, from files.</summary>
public partial class ImagePickerBridge : Singleton<ImagePickerBridge>
{
    const string LocalPrefix = "file://";

    LuaFunctionRef? onPicked;

    /// <summary>The function hears whether a picture was picked, and the path of a copy that scripts may read.</summary>
    public bool PickImage1(LuaFunctionRef? function)
    {
        onPicked = function;
        IHost.Current.PickImage1();
        return true;
    }

    /// <summary>The host may offer another way to pick.</summary>
    public bool PickImage2(LuaFunctionRef? function)
    {
        onPicked = function;
        IHost.Current.PickImage2();
        return true;
    }

    /// <summary>An empty path means that none was picked. The function stays for later results.</summary>
    public void OnPickFinish(string? path)
    {
        if (LuaReference.IsSet(onPicked))
            onPicked!.Call(!string.IsNullOrEmpty(path), path);
        else
            ClientLog.Info("Nobody waits for a picked picture.");
    }

    /// <summary>
    /// Has the host write a copy that is no larger than the first two numbers say. Both names lie in the cache folder.
    /// </summary>
    public bool ProcessImageFile(string source, string target, int maxWidth, int maxHeight, int number)
    {
        var folder = GetCacheDirectory();
        return IHost.Current.ProcessImageFile(
            PathGuard.Combine(folder, source), PathGuard.Combine(folder, target), maxWidth, maxHeight, number);
    }

    public string GetCacheDirectory() => Application.TemporaryPath;

    /// <summary>Null when there is no picture at the path, or none that scripts may read.</summary>
    public Texture2D? LoadTextureFile(string path)
    {
        if (ScriptFolders.Read(path) is not { } file)
            return null;
        var texture = new Texture2D(2, 2) { Name = Path.GetFileName(path) };
        if (texture.LoadImage(file))
            return texture;
        EngineObject.DestroyNow(texture, assets: true);
        return null;
    }

    /// <summary>
    /// Shows a picture once it is there. The function is called then, and only then, and is released in any case.
    /// </summary>
    public void LoadWebImage(string url, RawImage? control, LuaFunctionRef? function = null)
    {
        if (Request(url) is not { } request)
        {
            function?.Dispose();
            return;
        }

        ClientRoutines.Start(Show(request, control, control == null ? 0 : Wishes.Of(control).Add(), function));
    }

    IEnumerator Show(WebRequest request, RawImage? control, int wish, LuaFunctionRef? function)
    {
        yield return request;
        using (function)
        {
            if (request.Error != null)
            {
                ClientLog.Info("No picture from {0}: {1}", HttpTransfer.Loggable(request.Url), request.Error);
                yield break;
            }

            if (control != null && Wishes.Of(control).Fulfil(wish))
                control.Texture = request.Texture;
            if (LuaReference.IsSet(function))
                function!.Call();
        }
    }

    static WebRequest? Request(string url)
    {
        if (!url.StartsWith(LocalPrefix, StringComparison.OrdinalIgnoreCase))
            return WebRequest.GetTexture(url);
        var path = url[LocalPrefix.Length..];
        var file = ScriptFolders.Open(ScriptFolders.Exists(path) ? path : Uri.UnescapeDataString(path));
        return file == null ? null : WebRequest.GetTexture(url, () => ScriptFolders.TakeAll(file));
    }
}
