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
        if (ScriptFolders.Read(path) is not { } file)
            return;
        var form = fields.ToForm();
        form.AddFile(fileField, file, fileName, mimeType);
        Start(url, form, function, null);
    }

    /// <summary>Saves the picture as PNG. Without a path nobody looks at the answer.</summary>
    public void Get(string url, LuaFunctionRef? function, string? savePath)
    {
        var file = string.IsNullOrEmpty(savePath) ? null : ScriptFolders.Rule.Find(savePath, forWriting: true) ?? "";
        Start(fields.AddTo(url), null, function, file == null ? null : body => SavePicture(body, file));
    }

    static void Start(string url, WebForm? form, LuaFunctionRef? function, Func<byte[], Task>? use) =>
        HttpWorkerPool.Current.Start(url, form, result => Finish(result, function), use);

    static void Finish(HttpResultItem result, LuaFunctionRef? function)
    {
        var error = result.Error;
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

    /// <param name="file">Empty where scripts may not write.</param>
    static async Task SavePicture(byte[] body, string file)
    {
        var picture = await PictureQueue.Run(() => PictureScaler.Fit(body, 0, 0))
            ?? throw new InvalidDataException("The answer is no picture.");
        if (file.Length == 0 || !FileHelper.WriteBytes(picture, file))
            throw new IOException("The picture could not be written.");
    }
}
