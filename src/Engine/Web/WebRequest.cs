using System.Text;

namespace Kelmo.Engine;

/// <summary>One HTTP request. It starts at once and is done at the start of a later frame.</summary>
public sealed class WebRequest : AsyncOperation, IDisposable
{
    readonly CancellationTokenSource stop = new();
    Picture[]? picture;
    Texture2D? texture;

    WebRequest(string url, int seconds, Func<WebRequest, Task> work)
    {
        Url = url;
        if (seconds > 0)
            stop.CancelAfter(TimeSpan.FromSeconds(seconds));
        Runtime.Current.Bundles.Await(Task.Run(() => Run(work)), Complete);
    }

    public string Url { get; }

    /// <summary>
    /// Null when all went well. A status of failure is an error too; the answer can be read all the same.
    /// </summary>
    public string? Error { get; private set; }

    /// <summary>The HTTP status; 0 before there is an answer, and for files.</summary>
    public int Status { get; private set; }

    public byte[] Bytes { get; private set; } = [];

    public string Text => Encoding.UTF8.GetString(Bytes);

    /// <summary>What <see cref="GetTexture"/> fetched; the caller owns it.</summary>
    public Texture2D? Texture => texture.OrNull();

    /// <param name="seconds">The longest time for everything; 0 waits for ever.</param>
    public static WebRequest Get(string url, int seconds = 100) =>
        new(url, seconds, static request => request.Send(null));

    /// <summary>The answer is kept as a texture only.</summary>
    public static WebRequest GetTexture(string url, int seconds = 100)
    {
        var largest = GraphicsDevice.LargestTexture;
        return new(url, seconds, async request =>
        {
            await request.Send(null);
            if (request.Error == null)
                await request.Decode(largest);
        });
    }

    /// <summary>A picture that is no matter of the network, but takes as long.</summary>
    /// <param name="read">Gives the file's bytes, on another thread.</param>
    public static WebRequest GetTexture(string name, Func<byte[]> read)
    {
        var largest = GraphicsDevice.LargestTexture;
        return new(name, 0, request =>
        {
            request.Bytes = read();
            return request.Decode(largest);
        });
    }

    public static WebRequest Post(string url, WebForm form, int seconds = 100) =>
        new(url, seconds, request => request.Send(form));

    /// <summary>Breaks off what still runs.</summary>
    public void Dispose() => stop.Cancel();

    async Task Run(Func<WebRequest, Task> work)
    {
        try
        {
            await work(this);
        }
        catch (OperationCanceledException)
        {
            Error = "The request was broken off or took too long";
        }
        catch (Exception exception)
        {
            Error = exception.Message;
        }
    }

    async Task Decode(int largest)
    {
        picture = await PictureQueue.Run(
            () => Texture2D.LevelsOf(PictureFile.Read(Bytes, largest)), stop.Token);
        Bytes = [];
    }

    void Complete()
    {
        if (picture == null)
        {
            Finish();
            return;
        }

        texture = new Texture2D(picture) { Name = Url };
        picture = null;
        Runtime.Current.Rendering.Arrivals.Add(texture, Finish);
    }

    async Task Send(WebForm? form)
    {
        (Status, var failure, Bytes) = await HttpTransfer.Ask(
            Url, form, Timeout.Infinite, stop.Token, HttpTransfer.MaxLength, asBrowsersDo: true);
        if (failure != null)
            Error = $"HTTP {Status} {failure}";
    }
}
