using System.Diagnostics;
using System.IO.Compression;
using System.Net.Sockets;
using System.Text;
using Kelmo.Engine;
using Kelmo.Lua;
using Microsoft.AspNetCore.Http;

namespace Kelmo.Tests;

public sealed class HttpTests : IDisposable
{
    readonly TemporaryFolder folder = new();
    readonly HttpWorkerPool pool = HttpWorkerPool.Current;
    readonly LuaVmState scripts = new();

    public HttpTests()
    {
        ClientPaths.PersistentRoot = folder.Root;
        pool.StartWorkers();
    }

    public void Dispose()
    {
        scripts.Dispose();
        pool.StopWorkers();
        HttpWorkerPool.ReleaseInstance();
        folder.Dispose();
    }

    /// <summary>Frames until something is delivered.</summary>
    T Await<T>(Func<T?> delivered) where T : class
    {
        var patience = new Patience();
        while (delivered() == null)
        {
            Assert.False(patience.IsOver, "Nothing was delivered.");
            pool.Update();
            Thread.Sleep(1);
        }

        return delivered()!;
    }

    HttpResultItem Get(string url, int timeout = 60_000, int retries = 0, WebForm? form = null)
    {
        HttpResultItem? result = null;
        pool.Request(url, item => result = item, timeout, retries, form);
        return Await(() => result);
    }

    [Fact]
    public async Task Answers_are_unpacked_and_delivered_one_a_frame()
    {
        var asked = 0;
        await using var server = new WebServer(async context =>
        {
            asked++;
            var text = Encoding.UTF8.GetBytes("Grüße " + context.Request.QueryString);
            context.Response.Headers.ContentEncoding = context.Request.Path.Value!.Trim('/');
            await using Stream body = context.Request.Path.Value switch
            {
                "/GZIP" => new GZipStream(context.Response.Body, CompressionLevel.Fastest),
                "/deflate" => new ZLibStream(context.Response.Body, CompressionLevel.Fastest),
                _ => context.Response.Body,
            };
            await body.WriteAsync(text);
        });

        foreach (var encoding in new[] { "GZIP", "deflate", "identity" })
        {
            var result = Get($"{server.Url}/{encoding}?a=b c");
            Assert.Equal((200, "Grüße ?a=b%20c", null), (result.StatusCode, result.Text, result.Error));
            Assert.Equal(Encoding.UTF8.GetBytes(result.Text!), result.Bytes);
        }

        // The only worker asks for the last one when it has the answers to all others.
        var delivered = new List<int>();
        var before = asked;
        var ids = Enumerable.Range(0, 4).Select(_ => pool.Request(
            server.Url, item => delivered.Add(item.Id), 60_000, 0)).ToArray();
        Assert.True(Patience.Until(() => asked == before + 4));
        for (var frame = 1; frame <= 3; frame++)
        {
            pool.Update();
            Assert.Equal(ids[..frame], delivered);
        }
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 1)]
    [InlineData(3, 3)]
    public async Task A_failing_request_is_tried_as_often_as_asked_and_answered_once(int retries, int tries)
    {
        var hits = 0;
        await using var server = new WebServer(context =>
        {
            hits++;
            context.Response.StatusCode = 503;
            return Task.CompletedTask;
        });

        var result = Get(server.Url, retries: retries);

        Assert.Equal((503, tries, null), (result.StatusCode, hits, result.Text));
        Assert.NotEmpty(result.Error!);
    }

    public enum Manners
    {
        Refuses,
        StaysSilent,
        StallsInBody,
        Drips,
        PromisesMore,
        PromisesTooMuch,
        CutsGzipShort,
        SpeaksNoHttp,
        HangsUp,
    }

    [Theory]
    [InlineData(Manners.Refuses)]
    [InlineData(Manners.StaysSilent)]
    [InlineData(Manners.StallsInBody)]
    [InlineData(Manners.Drips)]
    [InlineData(Manners.PromisesMore)]
    [InlineData(Manners.PromisesTooMuch)]
    [InlineData(Manners.CutsGzipShort)]
    [InlineData(Manners.SpeaksNoHttp)]
    [InlineData(Manners.HangsUp)]
    public void Bad_servers_end_in_a_result(Manners manners)
    {
        var packed = new MemoryStream();
        using (var gzip = new GZipStream(packed, CompressionLevel.Fastest, leaveOpen: true))
            gzip.Write(new byte[100_000]);
        static Task Say(NetworkStream stream, string text) => stream.WriteAsync(Encoding.ASCII.GetBytes(text)).AsTask();
        var (listener, url) = WebServer.Raw(async stream =>
        {
            switch (manners)
            {
                case Manners.StaysSilent:
                    await Task.Delay(Timeout.Infinite);
                    break;
                case Manners.StallsInBody:
                    await Say(stream, "HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nabc");
                    await Task.Delay(Timeout.Infinite);
                    break;
                case Manners.Drips:
                    await Say(stream, "HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\n");
                    while (true)
                    {
                        await Say(stream, "x");
                        await Task.Delay(50);
                    }

                case Manners.PromisesMore:
                    await Say(stream, "HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nabc");
                    break;
                case Manners.PromisesTooMuch:
                    await Say(stream, "HTTP/1.1 200 OK\r\nContent-Length: 9999999999999\r\n\r\nabc");
                    break;
                case Manners.CutsGzipShort:
                    await Say(stream, $"HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: {packed.Length - 9}\r\n\r\n");
                    await stream.WriteAsync(packed.ToArray().AsMemory(0, (int)packed.Length - 9));
                    break;
                case Manners.SpeaksNoHttp:
                    await Say(stream, "hello\r\n\r\n");
                    break;
            }
        });
        if (manners == Manners.Refuses)
            url = $"http://127.0.0.1:{FreePorts.Find()}/file.bin";

        var result = Get(url, timeout: 500);

        Assert.Equal((404, null), (result.StatusCode, result.Bytes));
        Assert.NotEmpty(result.Error!);
        listener.Dispose();
    }

    [Fact]
    public async Task A_transfer_that_goes_on_may_outlast_its_time_limit()
    {
        await using var server = new WebServer(async context =>
        {
            for (var i = 0; i < 35; i++)
            {
                await context.Response.Body.WriteAsync(new byte[5000]);
                await context.Response.Body.FlushAsync();
                await Task.Delay(100);
            }
        });

        // A machine may stand still for as long, but hardly each time.
        Assert.Equal(35 * 5000, Get(server.Url, timeout: 3000, retries: 4).Bytes!.Length);
    }

    /// <summary>What a web server made of a form.</summary>
    sealed class Received
    {
        public string Method = "";
        public string Query = "";
        public string Fields = "";
        public string Files = "";
    }

    static WebServer Recording(Received received, int status = 200) => new(async context =>
    {
        received.Method = context.Request.Method;
        received.Query = context.Request.QueryString.Value ?? "";
        if (context.Request.HasFormContentType)
        {
            var form = await context.Request.ReadFormAsync();
            received.Fields = string.Join(";", form.Select(field => $"{field.Key}={field.Value}"));
            received.Files = string.Join(";", form.Files.Select(file =>
                $"{file.Name},{file.FileName},{file.ContentType},{new StreamReader(file.OpenReadStream()).ReadToEnd()}"));
        }

        context.Response.StatusCode = status;
        await context.Response.WriteAsync("thänks");
    });

    /// <summary>What the request tells its script function.</summary>
    string Send(HttpFormRequest request, Action<HttpFormRequest>? how = null)
    {
        scripts.DoString("""
            answer = nil
            function receive(...) answer = table.concat({ ... }, ' ', 1, 3) .. ' ' .. tostring(select(4, ...)) end
            """);
        request.SetCallback(scripts.GetFunction("receive"));
        (how ?? (form => form.Dispatch()))(request);
        return Await(() => scripts.DoString<string>("return answer"));
    }

    [Fact]
    public async Task Forms_arrive_as_they_were_filled()
    {
        var received = new Received();
        await using var server = Recording(received);
        var request = new HttpFormRequest(false);
        request.SetUrl(server.Url + "/x");
        request.SetField("b", "1");
        request.SetField("a", "old");
        request.SetField("a", "ü &=\"\r\n#");

        Assert.Equal("1 thänks 6 true", Send(request));
        Assert.Equal("GET", received.Method);
        Assert.StartsWith("?b=1&a=", received.Query);
        request.SetPost(true);
        Send(request);
        Assert.Equal(("POST", "", "b=1;a=ü &=\"\r\n#", ""), (received.Method, received.Query, received.Fields, received.Files));

        File.WriteAllText(folder["shot \"1\".png"], "content");
        request.SetFile("picture", folder["shot \"1\".png"]);
        request.SetFile("missing", folder["nothing"]);
        request.SetFile("none", null!);
        Send(request, form => form.Send());
        Assert.Equal("b=1;a=ü &=\"\r\n#", received.Fields);
        Assert.Equal("picture,shot %221%22.png,application/octet-stream,content", received.Files);

        request.SetContentType("text/plain");
        request.SetUploadFile("log\"\r\nX: y", folder["shot \"1\".png"]);
        Assert.Equal("1 thänks 6 true", Send(request, form => form.StartUpload()));
        Assert.Equal("b=1;a=ü &=\"\r\n#", received.Fields);
        Assert.Equal("log%22%0D%0AX: y,shot %221%22.png,text/plain,content", received.Files);
    }

    [Theory]
    [InlineData("http://h/p", "http://h/p?a=1&b=x%20y%23&c=")]
    [InlineData("http://h/p?q=0", "http://h/p?q=0&a=1&b=x%20y%23&c=")]
    public void Fields_stand_in_the_address_as_their_caller_wrote_them(string url, string expected)
    {
        var fields = new RequestFields();
        foreach (var (name, value) in new[] { ("a", "0"), ("b", "x%20y#"), ("c", null), ("a", "1") })
            fields.Set(name, value);

        Assert.Equal(expected, fields.AddTo(url));
    }

    [Fact]
    public async Task An_answer_can_be_saved_but_only_below_its_folder()
    {
        await using var server = Recording(new Received());
        var request = new HttpFormRequest(false);
        request.SetSaveToFile(true);
        request.SetSaveDirectory("pictures/new");
        request.SetUrl(server.Url + "/a/face.png?token=1");

        Assert.Equal("1 face.png 8 true", Send(request));
        Assert.Equal("thänks", File.ReadAllText(folder["pictures/new/face.png"]));

        Directory.CreateDirectory(folder["taken/face.png"]);
        request.SetSaveDirectory("taken");
        Assert.Equal("-1 face.png could not be written. 30 false", Send(request));

        var outside = folder.Root + "-outside";
        request.SetSaveDirectory("../" + Path.GetFileName(outside));
        scripts.DoString("answer = nil");
        request.Dispatch();
        Get(server.Url);
        Assert.Null(scripts.DoString<string>("return answer"));
        Assert.False(Directory.Exists(outside));
    }

    [Fact]
    public async Task Transfers_answer_each_to_its_own_function()
    {
        var received = new Received();
        var picture = new Texture2D(3, 2);
        await using var server = new WebServer(context => context.Request is { Path.Value: "/picture", QueryString.Value: "?a=1" }
            ? context.Response.Body.WriteAsync(picture.EncodePng()).AsTask()
            : context.Response.WriteAsync("no picture"));
        await using var recorder = Recording(received);
        scripts.DoString("""
            log = {}
            function note(id)
                return function(ok, ...) log[id] = table.concat({ tostring(ok), ... }, ' ') end
            end
            """);
        LuaFunctionRef Note(string id) => (LuaFunctionRef)scripts.GetFunction("note")!.Call(id)[0]!;
        File.WriteAllText(folder["log.txt"], "content");
        var transfer = new WwwTransfer();
        transfer.SetField("a", "1");
        transfer.SetBinaryField("log", "my.log", "text/plain");

        transfer.Get(server.Url + "/picture", Note("picture"), folder["saved/face.png"]);
        transfer.Get(server.Url + "/text", Note("text"), folder["saved/text.png"]);
        transfer.Get(server.Url + "/picture", Note("unsaved"), folder["../face.png"]);
        transfer.Get(server.Url + "/text", Note("told"), null);
        transfer.PostFile(recorder.Url, folder["log.txt"], Note("post"));
        transfer.PostFile(recorder.Url, folder["missing"], Note("missing"));
        transfer.PostFile(recorder.Url, "/etc/hostname", Note("missing"));
        Await(() => scripts.DoString<string>("return log.picture and log.text and log.unsaved and log.told and log.post"));

        Assert.Equal(
            "true|false The answer is no picture.|false The picture could not be written.|true|true|nil",
            scripts.DoString<string>(
                "return table.concat({ log.picture, log.text, log.unsaved, log.told, log.post, tostring(log.missing) }, '|')"));
        var saved = new Texture2D(1, 1);
        Assert.True(saved.LoadImage(File.ReadAllBytes(folder["saved/face.png"])));
        Assert.Equal((3, 2), (saved.Width, saved.Height));
        Assert.False(File.Exists(folder["saved/text.png"]));
        Assert.Equal(("a=1", "log,my.log,text/plain,content"), (received.Fields, received.Files));
    }

    [Fact]
    public async Task A_failure_reaches_the_callback_as_one()
    {
        await using var server = Recording(new Received(), status: 500);
        var request = new HttpFormRequest();
        request.SetUrl(server.Url);

        Assert.Matches(@"^-1 .*500.* \d+ false$", Send(request));
    }

    [Fact]
    public void Logs_hold_no_secrets_of_an_address()
    {
        Assert.Equal("http://host:81/a/b", HttpTransfer.Loggable("http://user:pass@host:81/a/b?token=1#x"));
        Assert.Equal("(no address)", HttpTransfer.Loggable("token=1"));
    }

    [Fact]
    public void The_version_answer_is_cut_at_its_markers()
    {
        const string Answer = "x[version-json>>{\"a\": 1}<<version-json][version-lua>>T = {}<<version-lua]";

        Assert.Equal("{\"a\": 1}", StringSliceUtil.ExtractFirstSection(Answer));
        Assert.Equal("T = {}", StringSliceUtil.ExtractSecondSection(Answer));
        Assert.Throws<InvalidDataException>(() => StringSliceUtil.ExtractFirstSection("<<version-json]"));
        Assert.Throws<InvalidDataException>(() => StringSliceUtil.ExtractSecondSection("[version-lua>>"));
    }
}
