using System.Text.Json.Nodes;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>What scripts use to patch files by themselves. Their functions are called on the main thread.</summary>
public class PatchHelper : Singleton<PatchHelper>
{
    const int Timeout = 15_000;
    const string StateFile = "patch_state.txt";
    const string RemoteTextFile = "remote_text.txt";

    /// <summary>
    /// Unpacks archives in persistent storage; the function hears whether all went well. Answers the job's number.
    /// </summary>
    public int UnzipFiles(string?[] archives, LuaFunctionRef? done) => UnzipWorker.Current.Enqueue(
        Array.ConvertAll(archives, static path => path ?? ""), result => Call(done, result == UnzipResult.Success));

    public void SetUnzipCancel(bool value) => UnzipWorker.Current.SetCancel(value);

    /// <summary>Of the job that runs or ran last, whatever the number.</summary>
    public int GetUnzippedBytes(int job) => UnzipWorker.Current.GetUnzippedBytes();

    /// <summary>
    /// Gives the function the text and whether it could be had: the stored one, else the server's, which is kept.
    /// </summary>
    public void FetchRemoteText(LuaFunctionRef? done)
    {
        if (File.Exists(ClientPaths.PersistentPath(RemoteTextFile)))
        {
            Call(done, FileHelper.ReadText(RemoteTextFile), true);
            return;
        }

        var server = Uri.TryCreate(ClientConfig.VersionServerUrl.Value, UriKind.Absolute, out var address)
            ? address.GetLeftPart(UriPartial.Authority)
            : "";
        HttpWorkerPool.Current.Request(
            $"{server}/{PackageLayout.ResourceRoot}/{RemoteTextFile}",
            result =>
            {
                WriteRemoteText(result.Text);
                Call(done, result.Text, result.Error == null);
            },
            Timeout, retries: 0);
    }

    /// <summary>
    /// Fetches a file into persistent storage and answers the request's number. The function gets number, path, bytes
    /// and whether it went well; it is not called for a file with another MD5.
    /// </summary>
    public int DownloadFile(string path, string md5, LuaFunctionRef? done) => HttpWorkerPool.Current.Request(
        ClientPaths.GetHttpDownloadPath(path, ServerAnswer.Current.ServerResVersion),
        result =>
        {
            if (result.Error != null)
                ClientLog.Info("{0} cannot be fetched: {1}", path, result.Error);
            else if (!Digests.OfBytes(result.Bytes!).Equals(md5, StringComparison.OrdinalIgnoreCase))
            {
                ClientLog.Info("{0} has another MD5 than {1}.", path, md5);
                return;
            }

            var isStored = result.Error == null && FileHelper.WriteBytesRelative(path, result.Bytes!);
            Call(done, result.Id, path, isStored ? result.Bytes!.Length : 0, isStored);
        },
        Timeout, retries: 0);

    public long GetRequestProgress(int request) => HttpWorkerPool.Current.GetRequestProgress(request);

    public void SetResourceVersion(int version) => StoredVersions.Current.SetResourceVersion(version);

    /// <summary>Empty before anything was written.</summary>
    public string ReadStateFile() => FileHelper.ReadText(StateFile);

    public void WriteStateFile(string text) => FileHelper.WriteTextRelative(StateFile, text);

    /// <summary>Keeps a value as the remote text, unless it is empty.</summary>
    public void WriteJsonRecord(JsonNode value)
    {
        ArgumentNullException.ThrowIfNull(value);
        if (value is JsonObject { Count: > 0 } or JsonArray { Count: > 0 })
            WriteRemoteText(value.ToJsonString());
    }

    static void WriteRemoteText(string? text)
    {
        if (!string.IsNullOrEmpty(text))
            FileHelper.WriteTextRelative(RemoteTextFile, text);
    }

    static void Call(LuaFunctionRef? function, params ReadOnlySpan<object?> arguments)
    {
        if (LuaReference.IsSet(function))
            function!.Call(arguments);
    }
}
