using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Sends one file with some fields, or fetches a picture. The function of each transfer is called once with true, or
/// with false and the reason, and is then released.
/// </summary>
public class WwwTransfer
{
    readonly RequestFields fields = new();
    string fileField = "file";
    string fileName = "file.dat";
    string mimeType = "application/octet-stream";

    /// <summary>Adds a field or changes its value in place.</summary>
    public void SetField(string name, string? value) => fields.Set(name, value);

    /// <summary>How the file of <see cref="PostFile"/> is called.</summary>
    public void SetBinaryField(string fieldName, string name, string type) =>
        (fileField, fileName, mimeType) = (fieldName, name, type);

    /// <summary>Without the file nothing is sent and nobody is called.</summary>
    public void PostFile(string url, string path, LuaFunctionRef? function)
    {
        if (ScriptFolders.FindToSend(path) is not { } file)
            return;
        var form = fields.ToForm();
        form.AddFile(fileField, File.ReadAllBytes(file), fileName, mimeType);
        Start(url, form, function, static _ => { });
    }

    /// <summary>Saves the picture as PNG, unless the path is empty.</summary>
    public void Get(string url, LuaFunctionRef? function, string? savePath) =>
        Start(fields.AddTo(url), null, function, body => SavePicture(body, savePath));

    static void Start(string url, WebForm? form, LuaFunctionRef? function, Action<byte[]> use) =>
        HttpWorkerPool.Current.Start(url, form, result => Finish(result, function, use));

    static void Finish(HttpResultItem result, LuaFunctionRef? function, Action<byte[]> use)
    {
        var error = result.Error ?? Try(() => use(result.Bytes!));
        ClientLog.Info("Transfer with {0}: {1}", HttpTransfer.Loggable(result.Url), error ?? "done");
        using (function)
        {
            if (!LuaReference.IsSet(function))
                return;
            if (error == null)
                function!.Call(true);
            else
                function!.Call(false, error);
        }
    }

    static string? Try(Action action)
    {
        try
        {
            action();
            return null;
        }
        catch (Exception exception)
        {
            return exception.Message;
        }
    }

    static void SavePicture(byte[] body, string? path)
    {
        var texture = new Texture2D(2, 2);
        try
        {
            if (!texture.LoadImage(body))
                throw new InvalidDataException("The answer is no picture.");
            if (!string.IsNullOrEmpty(path)
                && !(ScriptFolders.Rule.Find(path, forWriting: true) is { } file && FileHelper.WriteBytes(texture.EncodePng(), file)))
                throw new IOException("The picture could not be written.");
        }
        finally
        {
            EngineObject.DestroyNow(texture, assets: true);
        }
    }
}
