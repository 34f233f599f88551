/*
 * Sends web requests to a small server inside the test and checks what arrives there and what
 * comes back. A test first calls Answer, which waits for one connection, then starts a request and
 * calls Wait, which steps the engine until the request is done. Answer returns the raw message as
 * text with one character a byte, so that it can be compared exactly. Failures are expected as
 * texts in Error and not as exceptions.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Kelmo.Engine.Tests;

public sealed class WebRequestTests : EmptyWorld
{
    /// <summary>
    /// Port 0 takes a free port, so Address can be read only after the constructor has started the
    /// server.
    /// </summary>
    readonly TcpListener server = new(IPAddress.Loopback, 0);

    public WebRequestTests() => server.Start();

    string Address => $"http://127.0.0.1:{((IPEndPoint)server.LocalEndpoint).Port}/path?a=b";

    public override void Dispose()
    {
        server.Dispose();
        base.Dispose();
    }

    [Fact]
    public void A_form_with_a_file_arrives_to_the_letter()
    {
        var form = new WebForm();
        // The file is added first but must come last in the body, after the fields. Its bytes
        // include a line break, which must arrive unchanged.
        form.AddFile("clientLog", [0, 13, 10, 255], "clientLog.dat");
        form.AddField("appName", "k2w");
        form.AddField("text", "Größe\r\n\"1\"");
        // The task is kept and not awaited, since the engine has to be stepped before the request
        // can end.
        var received = Answer("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\ndone");
        var request = WebRequest.Post(Address, form);
        Assert.False(request.IsDone);
        Wait(request);
        Assert.Equal((null, 200, "done"), (request.Error, request.Status, request.Text));

        var message = received.Result;
        Assert.StartsWith("POST /path?a=b HTTP/1.1\r\n", message, StringComparison.Ordinal);
        var boundary = message.Split("\r\nContent-Type: multipart/form-data; boundary=\"")[1].Split('"')[0];
        Assert.Matches("^[0-9A-Za-z]{40}$", boundary);
        var body = message[(message.IndexOf("\r\n\r\n", StringComparison.Ordinal) + 4)..];
        // The body is UTF-8 but was read as Latin-1, so the expected text takes the same way: ö
        // becomes the two characters of its bytes C3 B6.
        var text = Encoding.Latin1.GetString(Encoding.UTF8.GetBytes("Größe\r\n\"1\""));
        string[] lines =
        [
            $"--{boundary}",
            "Content-Type: text/plain; charset=\"utf-8\"", "Content-disposition: form-data; name=\"appName\"", "",
                "k2w",
            $"--{boundary}",
            "Content-Type: text/plain; charset=\"utf-8\"", "Content-disposition: form-data; name=\"text\"", "", text,
            $"--{boundary}",
            "Content-Type: application/octet-stream",
            "Content-disposition: form-data; name=\"clientLog\"; filename=\"clientLog.dat\"", "", "\0\r\n\u00ff",
            $"--{boundary}--", "",
        ];
        Assert.Equal(string.Join("\r\n", lines), body);
    }

    [Fact]
    public void Failures_are_texts_and_end_the_waiting()
    {
        _ = Answer("HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone");
        var missing = Wait(WebRequest.Get(Address));
        // An error status sets Error, and the body can still be read.
        Assert.Equal(("HTTP 404 Not Found", "gone"), (missing.Error, missing.Text));

        _ = Answer("HTTP/1.1 200 OK\r\nContent-Length: 3\r\n\r\nabc");
        var picture = Wait(WebRequest.GetTexture(Address));
        // The transfer succeeds here, but abc is no picture, so Error must be set all the same.
        Assert.NotNull(picture.Error);
        Assert.Null(picture.Texture);

        using var silent = WebRequest.Get(Address);
        // Nobody answers this request. Disposing of it must end the waiting, or Wait would run out
        // of patience.
        silent.Dispose();
        Assert.NotNull(Wait(silent).Error);
        Assert.NotNull(Wait(WebRequest.Get("http://127.0.0.1:1/")).Error);
        Assert.NotNull(Wait(WebRequest.Get("no address")).Error);
        Assert.NotNull(Wait(WebRequest.Get("file:///etc/hostname")).Error);
        // An exception from the reading function must end up in Error and not leave the request
        // unfinished.
        Assert.NotNull(Wait(WebRequest.GetTexture("a", static () => throw new IOException())).Error);
    }

    [Fact]
    public void Pictures_are_read_on_another_thread()
    {
        var file = new Texture2D(3, 2).EncodePng();
        var thread = 0;
        var fetched = Wait(WebRequest.GetTexture("a picture", () =>
        {
            // Records where the reading function runs; the value is read only after IsDone.
            thread = Environment.CurrentManagedThreadId;
            return file;
        }));
        Assert.Equal((null, 3, 2, "a picture"), (
            fetched.Error, fetched.Texture!.Width, fetched.Texture.Height, fetched.Texture.Name));
        Assert.NotEqual(Environment.CurrentManagedThreadId, thread);
    }

    static WebRequest Wait(WebRequest request)
    {
        Assert.True(Patience.Until(() =>
        {
            Step();
            return request.IsDone;
        }));
        return request;
    }

    /// <summary>Takes one request and gives it back, a character a byte.</summary>
    async Task<string> Answer(string answer)
    {
        using var client = await server.AcceptTcpClientAsync();
        var stream = client.GetStream();
        var (buffer, message) = (new byte[65536], "");
        // A message may come in several pieces, so reading goes on until it is whole; a count of 0
        // means that the client has closed.
        while (!IsWhole(message) && await stream.ReadAsync(buffer) is > 0 and var count)
            message += Encoding.Latin1.GetString(buffer, 0, count);
        await stream.WriteAsync(Encoding.Latin1.GetBytes(answer));
        return message;
    }

    static bool IsWhole(string message)
    {
        var end = message.IndexOf("\r\n\r\n", StringComparison.Ordinal);
        var length = message.IndexOf("Content-Length: ", StringComparison.Ordinal);
        // The length is parsed only once the blank line has come, as its digits could be cut
        // before. With the header's end at 100 and a length of 5, the message is whole at 109
        // characters. Without a length the blank line ends it.
        return end >= 0 && (length < 0
            || message.Length - end - 4 >= int.Parse(message[(length + 16)..].Split('\r')[0], null));
    }
}
