/*
 * Connects a client with scripts to a host folder and tests both directions. Calls through
 * AndroidBridge are answered, partly from answers.json, and noted in calls.log; lines written to
 * the control socket come back as calls of Lua functions. Most tests go through Send, which steps
 * the client by hand until the scripts have heard a closing message. The host is static state, so
 * Dispose puts the plain tool host back.
 */
using System.Diagnostics;
using System.Net.Sockets;
using System.Text;
using Kelmo.Desktop;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>The desktop's host answers the client, and passes messages from outside on to it.</summary>
public sealed class HostMessageTests : IDisposable
{
    /// <summary>
    /// Each thing heard becomes one entry of the list, its values joined by blanks. OnResponse
    /// passes on three values and drops any further ones.
    /// </summary>
    const string Script = """
        heard = {}
        local function Hear(...) table.insert(heard, table.concat({...}, ' ')) end
        Game = { OnHostMessage = Hear }
        function OnResponse(...) local code, text, length = ... Hear(code, text, length) end
        """;

    readonly ResourceWorld world = new();
    readonly TemporaryFolder folder = new();
    readonly ScriptHost scripts = new();
    readonly Socket control = new(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
    readonly HostFolder host;

    public HostMessageTests()
    {
        Runtime.Current.Program.Folders = new Folders { Storage = folder["storage"] };
        // Only GetNativeInt1 has an answer here, so that GetNativeInt2 can show what comes without
        // one.
        ResourceWorld.Put(folder["host/answers.json"], """{ "GetNativeInt1": 7 }"""u8.ToArray());
        host = new HostFolder(folder["host"]);
        IHost.Current = host.Watch(new DesktopActivity());
        // The socket exists only once the host folder has been opened.
        control.Connect(new UnixDomainSocketEndPoint(folder["host/control"]));
        scripts.RunScript(Script);
        // The script must have run before, as it defines this function.
        PlatformMsgHandler.SetHttpCallBack(scripts.GetFunction("OnResponse"));
        new SceneObject(PlatformMsgHandler.ObjectName).AddComponent<PlatformMsgHandler>();
    }

    string Heard => scripts.RunScript<string>("return table.concat(heard, ', ')")!;

    public void Dispose()
    {
        control.Dispose();
        host.Dispose();
        IHost.Current = new IHost.Tool();
        scripts.State.Dispose();
        folder.Dispose();
        world.Dispose();
    }

    /// <summary>Sends messages from outside, the last of which scripts hear of; that ends the wait.</summary>
    void Send(params string[] lines)
    {
        // An earlier call may have left "end" as the last entry, so the list must also have grown.
        var count = scripts.RunScript<int>("return #heard");
        // The socket is a stream, so line breaks separate the messages; the empty last element
        // adds the one that closes the final line.
        control.Send(Encoding.UTF8.GetBytes(string.Join('\n', [.. lines, "CallScriptFunc end", ""])));
        world.RunUntil(() =>
        {
            Runtime.Current.Step();
            HttpWorkerPool.Current.Update();
            return Heard.EndsWith("end") && scripts.RunScript<int>("return #heard") > count;
        });
    }

    [Fact]
    public void The_host_answers_by_name_and_lists_what_was_asked()
    {
        Assert.Equal((7, 0), (AndroidBridge.GetNativeInt1(), AndroidBridge.GetNativeInt2()));
        Assert.True(AndroidBridge.GetFreeStorageBytes() > 0);
        AndroidBridge.SendNativeText1("a");
        // The root folder is refused with -1, yet the call is noted like the others.
        Assert.Equal(-1, AndroidBridge.DeleteDirectory("/"));
        // Closes the log before it is read. The test's own Dispose does this a second time, which
        // the host has to bear.
        host.Dispose();
        Assert.Equal(
            ["GetNativeInt1", "GetNativeInt2", "GetFreeStorageBytes", "SendNativeText1 \"a\"", "DeleteDirectory \"/\""],
            File.ReadLines(folder["host/calls.log"]));
    }

    [Fact]
    public void Scripts_hear_of_messages_and_of_responses()
    {
        Send("HttpGetResponse two words", "HttpGetResponse error", "Unheard message", "CallScriptFunc hello");
        // "two words" has 9 characters. "error" becomes -1 with an empty text, hence the two
        // blanks, and the unknown message leaves no entry.
        Assert.Equal("1 two words 9, -1  0, hello, end", Heard);
    }

    [Fact]
    public void Errors_that_the_client_has_logged_do_not_come_back_to_it()
    {
        var heard = new List<string>();
        Application.LogWritten += Hear;
        ClientLog.Error("mistake");
        // The wait and the step after it give an error from another thread its chance to arrive.
        Task.Run(() => ClientLog.Error("mistake of a worker")).Wait();
        Runtime.Current.Step();
        Application.LogWritten -= Hear;
        Assert.Empty(heard);

        void Hear(string message, string stack, LogKind kind) => heard.Add(message);
    }

    [Fact]
    public void Only_folders_of_the_client_are_emptied()
    {
        ResourceWorld.Put(folder["storage/old/below/file"], []);
        ResourceWorld.Put(folder["other/file"], []);
        Directory.CreateSymbolicLink(folder["storage/link"], folder["other"]);
        Directory.CreateSymbolicLink(folder["storage/old/link"], folder["other"]);
        // Three of these lead out of the storage: directly, by way of "..", and through a link.
        // Only the last names a folder inside.
        Send(
            $"DeleteDir {folder["other"]}", $"DeleteDir {folder["storage/../other"]}",
            $"DeleteDir {folder["storage/link"]}", $"DeleteDir {folder["storage/old"]}");
        Assert.True(File.Exists(folder["other/file"]));
        // The folder itself stays. The link in it is gone while the file behind it survived, so
        // links are removed and not followed.
        Assert.Empty(Directory.GetFileSystemEntries(folder["storage/old"]));
    }

    [Fact]
    public void The_log_of_the_run_before_is_uploaded_once()
    {
        HttpWorkerPool.Current.StartWorkers();
        (ServerAnswer.Current.LogUploadEnabled, ServerAnswer.Current.LogUploadUrl) = (true, world.Web.Url + "/upload");
        ResourceWorld.Put(ClientPaths.PersistentPath("last_client.log"), "what happened"u8.ToArray());
        Send("StartPostUpload bob");
        // The first upload must have used up the log, so this one has nothing to send.
        Send("StartPostUpload bob");
        world.RunUntil(() => world.Web.Requests.Any());
        // Leaves time for a wrong second upload to arrive; otherwise Assert.Single could look too
        // early.
        Thread.Sleep(50);
        var form = Encoding.UTF8.GetString(Assert.Single(world.Web.Requests).Body);
        Assert.Contains("bob", form);
        Assert.Contains("clientLog.dat", form);
        Assert.Contains("what happened", form);
    }

    [Fact]
    public void A_folder_is_emptied_although_the_last_downloads_still_write_there()
    {
        ResourceWorld.Put(folder["storage/res/0"], []);
        using var isWriting = new ManualResetEventSlim();
        var writer = Task.Run(() =>
        {
            var clock = Stopwatch.StartNew();
            var i = 0;
            do
            {
                i++;
                // Files go round seven folders, number 8 to res/1/8 for example, so folders come
                // back while they are being emptied.
                FileHelper.WriteBytes([], folder[$"storage/res/{i % 7}/{i}"]);
                isWriting.Set();
            }
            while (clock.ElapsedMilliseconds < 300);
        });
        // Without this the folder could be emptied before the first write.
        isWriting.Wait();
        Assert.True(ClientFolder.TryEmpty(folder["storage"]));
        // Also rethrows whatever the writer has thrown.
        writer.Wait();
    }
}
