using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// An HTTP request that scripts fill and send, as often as they like: a GET with its fields in the address, the POST of
/// a form with files, or the upload of one file. The callback gets a code (1 or -1), a text, its length and whether it
/// went well.
/// </summary>
public partial class HttpFormRequest
{
    const string DefaultField = "RequestTag";

    readonly RequestFields fields = new();
    readonly Dictionary<string, string> files = [];
    string url = "";
    int timeout;
    int attempts;
    bool isPost;
    bool savesToFile;
    string saveDirectory = "";
    string? contentType;
    string uploadField = "";
    string uploadPath = "";
    LuaFunctionRef? callback;

    public HttpFormRequest() : this(true)
    {
    }

    public HttpFormRequest(bool addDefaultField) => Reset(addDefaultField);

    /// <summary>In seconds.</summary>
    public void SetTimeout(int seconds) => timeout = unchecked(seconds * 1000);

    public void SetUrl(string? value) => url = value ?? "";

    public void SetAttemptCount(int count) => attempts = count;

    public string GetUrl() => url;

    public void SetPost(bool value) => isPost = value;

    public bool IsPost() => isPost;

    public void SetCallback(LuaFunctionRef? function) => callback = function;

    /// <summary>Adds a field or changes its value in place.</summary>
    public void SetField(string name, string? value) => fields.Set(name, value);

    /// <summary>Saves the answer as a file named like the end of the address.</summary>
    public void SetSaveToFile(bool value) => savesToFile = value;

    /// <summary>Relative to persistent storage.</summary>
    public void SetSaveDirectory(string directory) => saveDirectory = directory;

    public void SetContentType(string type) => contentType = type;

    public void SetUploadFile(string fieldName, string path) => (uploadField, uploadPath) = (fieldName, path);

    public void Send() => Dispatch();

    public void Dispatch() => HttpWorkerPool.Current.Request(
        isPost ? url : fields.AddTo(url), savesToFile ? OnFileResult : OnTextResult, timeout, attempts,
        isPost ? BuildForm() : null);

    public void SetFile(string fieldName, string path) => files[fieldName] = path;

    /// <summary>The path of a file field; empty when there is none.</summary>
    public string GetFile(string fieldName) => files.GetValueOrDefault(fieldName, "");

    /// <summary>Sends the upload file in the background. The callback hears of success only.</summary>
    public void StartUpload()
    {
        if (string.IsNullOrEmpty(url) || (string.IsNullOrEmpty(uploadField) && string.IsNullOrEmpty(uploadPath)))
        {
            EngineLog.Write("An upload needs an address, a field and a file.", LogKind.Error);
            return;
        }

        if (string.IsNullOrEmpty(contentType))
            EngineLog.Write("An upload should name its content type.", LogKind.Warning);
        if (ScriptFolders.Open(uploadPath) is not { } file)
            return;
        var pool = HttpWorkerPool.Current;
        var (target, field, type) = (url, uploadField, contentType);
        var form = fields.ToForm();
        Task.Run(() => pool.Upload(target, file, field, type, form, OnTextResult));
    }

    /// <summary>The values of a new request; the file fields stay.</summary>
    internal void Reset(bool addDefaultField)
    {
        (url, timeout, attempts, isPost, callback) = ("", 0, 1, false, null);
        (savesToFile, saveDirectory) = (false, "");
        (contentType, uploadField, uploadPath) = (null, "", "");
        fields.Clear();
        if (addDefaultField)
            fields.Set(DefaultField, ClientConfig.RequestTag.Value);
    }

    WebForm BuildForm()
    {
        var form = fields.ToForm();
        foreach (var (name, path) in files)
        {
            if (ScriptFolders.Read(path) is { } content)
                form.AddFile(name, content, Path.GetFileName(path));
        }

        return form;
    }

    void OnTextResult(HttpResultItem result)
    {
        ClientLog.Info(
            "HTTP answer from {0}: {1} {2}", HttpTransfer.Loggable(result.Url), result.StatusCode, result.Error);
        var success = result.StatusCode == 200;
        Report(success, success ? result.Text : result.Error);
    }

    void OnFileResult(HttpResultItem result)
    {
        if (result.StatusCode != 200)
        {
            Report(false, result.Error);
            return;
        }

        string name;
        bool isSaved;
        try
        {
            name = PathGuard.FileNameOf(result.Url) ?? throw new InvalidDataException("The address names no file.");
            isSaved = FileHelper.WriteBytes(result.Bytes!, ClientPaths.PersistentPath(saveDirectory + "/" + name));
            MemoryPolicy.RequestCleanup(1);
        }
        catch (Exception exception)
        {
            ClientLog.Info("A download could not be saved: {0}", exception.Message);
            return;
        }

        Report(isSaved, isSaved ? name : $"{name} could not be written.");
    }

    void Report(bool success, string? text)
    {
        text ??= "";
        if (LuaReference.IsSet(callback))
            callback!.Call(success ? 1 : -1, text, text.Length, success);
    }
}
