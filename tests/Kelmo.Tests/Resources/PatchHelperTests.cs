/*
 * Drives the patch helper from Lua scripts, as the game's scripts would, against the test web
 * server. A script calls note with whatever its callbacks receive, and Run keeps frames going
 * until enough lines are noted, then compares them in order. Web answers arrive only while the
 * worker pool is updated, which Run does in each frame.
 */
using Kelmo.Lua;
using Kelmo.Server;

namespace Kelmo.Tests;

public sealed class PatchHelperTests : IDisposable
{
    readonly ResourceWorld world = new();
    readonly ScriptHost host = new();

    /// <summary>
    /// The bindings have to be registered before the script can name PatchHelper. The worker pool
    /// is replaced by a fresh one, so nothing from an earlier test is left in it.
    /// </summary>
    public PatchHelperTests()
    {
        LuaBindingRegistrar.RegisterAll(host.State);
        HttpWorkerPool.ReleaseInstance();
        HttpWorkerPool.Current.StartWorkers();
        ClientConfig.VersionServerUrl.Value = world.Web.Url + "/version?x=1";
        // Going through select keeps nil arguments, which then show as "nil". The notes table
        // itself is created by Run, so note works only from there.
        host.RunScript("""
            patch = PatchHelper.Instance()
            function note(...)
              local texts = {}
              for i = 1, select('#', ...) do texts[i] = tostring((select(i, ...))) end
              notes[#notes + 1] = table.concat(texts, ' ')
            end
            """);
    }

    public void Dispose()
    {
        // The workers stop before the script state goes, since their results end in functions that
        // live in that state.
        HttpWorkerPool.Current.StopWorkers();
        host.State.Dispose();
        world.Dispose();
    }

    /// <summary>Runs a script and frames until it has noted as many lines as expected.</summary>
    void Run(string script, params string[] expected)
    {
        host.RunScript("notes = {}");
        host.RunScript(script);
        world.RunUntil(() =>
        {
            HttpWorkerPool.Current.Update();
            // Waits for at least the expected number, so surplus lines are not overlooked but fail
            // the comparison.
            return host.RunScript<int>("return #notes") >= expected.Length;
        });
        Assert.Equal(string.Join('\n', expected), host.RunScript<string>("return table.concat(notes, '\\n')"));
    }

    [Fact]
    public void Scripts_fetch_and_check_single_files()
    {
        var file = world.Serve("/res/x.lua", "return 5");
        // The digest is accepted in upper case, and 8 is the length of "return 5". The callback
        // compares its number with id, so it must come after DownloadFile has returned, or id
        // would still be nil.
        Run($"""
            local function noteResult(number, ...) note(number == id, ...) end
            id = patch:DownloadFile('res/x.lua', '{file.md5.ToUpperInvariant()}', noteResult)
            """, "true res/x.lua 8 true");
        Assert.Equal("return 5", world.Stored("/res/x.lua"));

        // The request with the wrong digest must not be noted, and a missing callback is allowed.
        // A file the server lacks and a path that leaves the folder both end with size 0 and
        // false.
        Run($$"""
            patch:DownloadFile('res/x.lua', 'wrong', function() note('never') end)
            patch:DownloadFile('res/x.lua', '{{file.md5}}', nil)
            local function noteResult(number, ...) note(...) end
            patch:DownloadFile('res/missing.lua', '', noteResult)
            patch:DownloadFile('/x/../../x.lua', '{{file.md5}}', noteResult)
            """, "res/missing.lua 0 false", "/x/../../x.lua 0 false");
    }

    [Fact]
    public void The_remote_text_is_fetched_until_there_is_one()
    {
        Run("patch:FetchRemoteText(note)", "nil false");
        // An empty text is a success, noted as " true" because nothing stands before the space,
        // but it is not kept: the next call asks the server again and gets "news".
        world.Serve("/res/remote_text.txt", "");
        Run("patch:FetchRemoteText(note)", " true");
        world.Serve("/res/remote_text.txt", "news");
        Run("patch:FetchRemoteText(note)", "news true");
        // From here on no request may be added. The kept text is handed over before the call
        // returns, so it is noted ahead of "at once". An empty record leaves it in force, and one
        // with content replaces it.
        var asked = world.Web.Requests.Length;
        Run("patch:FetchRemoteText(note) note('at once')", "news true", "at once");
        PatchHelper.Current.WriteJsonRecord(JsonHelper.ToData("{}")!);
        Run("patch:FetchRemoteText(note)", "news true");
        PatchHelper.Current.WriteJsonRecord(JsonHelper.ToData("""{"a":1}""")!);
        Run("patch:FetchRemoteText(note)", """{"a":1} true""");
        Assert.Equal(asked, world.Web.Requests.Length);
    }

    [Fact]
    public void Scripts_unpack_archives_and_keep_a_state()
    {
        world.Serve("/res/a.lua", "a");
        world.PublishManifest();
        ResourceWorld.Put(ClientPaths.PersistentPath("/a.zip"), Archives.Zip(("res/a.lua", "a")));
        // A cancel set beforehand does not stop an archive that is started later. A missing
        // archive and an array holding a null path are reported through the callback instead of
        // raising an error.
        Run("""
            patch:SetUnzipCancel(true)
            assert(patch:UnzipFiles({'/a.zip'}, function(ok) note('first', ok) end) == 0)
            assert(patch:UnzipFiles({'/b.zip'}, function(ok) note('second', ok) end) == 1)
            patch:UnzipFiles(Host.Array.New(Host.Type.Of('String'), 1), function(ok) note('no path', ok) end)
            """, "first true", "second false", "no path false");
        // Unknown numbers give zero progress and a state never written reads as empty, but a nil
        // record does raise an error in the script.
        Run("""
            assert(patch:GetUnzippedBytes(7) == 0 and tostring(patch:GetRequestProgress(3)) == '0')
            assert(patch:ReadStateFile() == '')
            patch:WriteStateFile('half way')
            patch:SetResourceVersion(100)
            note(patch:ReadStateFile())
            assert(not pcall(patch.WriteJsonRecord, patch, nil))
            assert(PatchHelper.New() ~= patch)
            """, "half way");
        Assert.Equal(100, StoredVersions.Current.GetResourceVersion());
    }
}
