using System.Net.Http.Headers;
using System.Text;

namespace Kelmo.Engine;

/// <summary>
/// One HTTP request, or the reading of a local file by a <c>file://</c> address. It starts at once and is done at the
/// start of a later frame.
/// </summary>
public sealed class WebRequest : AsyncOperation, IDisposable
{
    const long MostBytes = 1 << 28;

    static readonly HttpClient Client =
        new() { MaxResponseContentBufferSize = MostBytes, Timeout = Timeout.InfiniteTimeSpan };

    readonly CancellationTokenSource stop = new();
    AudioClip? clip;
    Texture2D? texture;

    WebRequest(string url, WebForm? form, int seconds, Action<WebRequest>? use)
    {
        Url = url;
        if (seconds > 0)
            stop.CancelAfter(TimeSpan.FromSeconds(seconds));
        var work = Task.Run(() => Run(form));
        Runtime.Current.Bundles.Await(work, () =>
        {
            if (Error == null)
                use?.Invoke(this);
            Finish();
        });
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

    /// <summary>What <see cref="GetAudio"/> fetched; the caller owns it.</summary>
    public AudioClip? Clip => clip.OrNull();

    /// <param name="seconds">The longest time for everything; 0 waits for ever.</param>
    public static WebRequest Get(string url, int seconds = 100) => new(url, null, seconds, null);

    public static WebRequest GetTexture(string url, int seconds = 100) => new(url, null, seconds, static request =>
    {
        var texture = new Texture2D(2, 2) { Name = request.Url };
        if (texture.LoadImage(request.Bytes))
        {
            request.texture = texture;
            return;
        }

        EngineObject.DestroyNow(texture, assets: true);
        request.Error = "The answer is no picture";
    });

    /// <summary>A wave or Ogg file.</summary>
    public static WebRequest GetAudio(string url, int seconds = 100) => new(url, null, seconds, static request =>
    {
        try
        {
            request.clip = SoundFile.Read(request.Bytes);
            request.clip.Name = request.Url;
        }
        catch (AssetFormatException exception)
        {
            request.Error = exception.Message;
        }
    });

    public static WebRequest Post(string url, WebForm form, int seconds = 100) => new(url, form, seconds, null);

    /// <summary>Breaks off what still runs.</summary>
    public void Dispose() => stop.Cancel();

    async Task Run(WebForm? form)
    {
        try
        {
            if (Url.Contains("://", StringComparison.Ordinal) && WebAddress.LocalPath(Url) is { } path)
                Bytes = await File.ReadAllBytesAsync(path, stop.Token);
            else
                await Send(form);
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

    async Task Send(WebForm? form)
    {
        using var request = new HttpRequestMessage(form == null ? HttpMethod.Get : HttpMethod.Post, Url);
        if (form != null)
        {
            request.Content = new ByteArrayContent(form.ToBytes());
            request.Content.Headers.ContentType = MediaTypeHeaderValue.Parse(form.ContentType);
        }

        using var response = await Client.SendAsync(request, stop.Token);
        Status = (int)response.StatusCode;
        Bytes = await response.Content.ReadAsByteArrayAsync(stop.Token);
        if (!response.IsSuccessStatusCode)
            Error = $"HTTP {Status} {response.ReasonPhrase}";
    }
}
