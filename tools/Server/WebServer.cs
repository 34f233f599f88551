using System.Diagnostics;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Kelmo.Server;

/// <summary>An HTTP server on loopback that remembers requests and spoils answers when told to.</summary>
public sealed class WebServer : IDisposable
{
    const int Block = 1024;

    readonly WebApplication application;
    readonly CancellationTokenSource closing = new();
    readonly Stopwatch clock = Stopwatch.StartNew();
    readonly List<SeenRequest> requests = [];
    readonly Func<SeenRequest, byte[]?> answer;

    /// <summary>The answer is null for "not found". All callbacks here come from any thread.</summary>
    public WebServer(int port, Func<SeenRequest, byte[]?> answer)
    {
        this.answer = answer;
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        builder.Services.AddSingleton<IHostLifetime, HostedElsewhere>();
        builder.WebHost.UseUrls($"http://127.0.0.1:{port}");
        builder.WebHost.ConfigureKestrel(options => options.Limits.MinResponseDataRate = null);
        application = builder.Build();
        application.Run(ServeAsync);
        try
        {
            application.StartAsync().GetAwaiter().GetResult();
        }
        catch (IOException exception)
        {
            throw new IOException($"Port {port} is taken.", exception);
        }
    }

    public string Url => application.Urls.First();

    /// <summary>Decides for each request what goes wrong with its answer.</summary>
    public Func<SeenRequest, WebFault?>? Fault { get; set; }

    /// <summary>Hears of each request and the status of its answer.</summary>
    public Action<SeenRequest, int>? Answered { get; set; }

    /// <summary>For tests, which look at the requests. One that runs for long must let go of what is sent to it.</summary>
    public bool Remembers { get; set; } = true;

    /// <summary>Every request so far, in the order of arrival.</summary>
    public SeenRequest[] Requests
    {
        get
        {
            lock (requests)
                return [.. requests];
        }
    }

    public void Dispose()
    {
        closing.Cancel();
        application.DisposeAsync().AsTask().GetAwaiter().GetResult();
    }

    async Task ServeAsync(HttpContext context)
    {
        using var over = CancellationTokenSource.CreateLinkedTokenSource(context.RequestAborted, closing.Token);
        try
        {
            var request = await ReadAsync(context.Request, over.Token);
            var fault = Fault?.Invoke(request) ?? new WebFault();
            await Task.Delay(fault.Delay, over.Token);
            if (fault.CutAfter < 0)
            {
                context.Abort();
                return;
            }

            var body = answer(request);
            context.Response.StatusCode = fault.Status ?? (body == null ? 404 : 200);
            Answered?.Invoke(request, context.Response.StatusCode);
            await SendAsync(context, fault.Lie?.Invoke(body ?? []) ?? body ?? [], fault, over.Token);
        }
        catch (OperationCanceledException)
        {
            context.Abort();
        }
    }

    async Task<SeenRequest> ReadAsync(HttpRequest source, CancellationToken over)
    {
        var path = source.Path.Value ?? "/";
        if (!Remembers)
        {
            await source.Body.CopyToAsync(Stream.Null, over);
            return new SeenRequest(clock.Elapsed, source.Method, path, 1, source.Query, []);
        }

        var body = new MemoryStream();
        await source.Body.CopyToAsync(body, over);
        lock (requests)
        {
            var number = requests.Count(earlier => earlier.Path == path) + 1;
            requests.Add(new SeenRequest(clock.Elapsed, source.Method, path, number, source.Query, body.ToArray()));
            return requests[^1];
        }
    }

    static async Task SendAsync(HttpContext context, ReadOnlyMemory<byte> body, WebFault fault, CancellationToken over)
    {
        context.Response.ContentLength = body.Length;
        var end = Math.Min(fault.CutAfter ?? body.Length, fault.StallAfter ?? body.Length);
        var size = fault.Drip > TimeSpan.Zero ? Block : Math.Max(end, 1);
        for (var start = 0; start < end; start += size)
        {
            await context.Response.Body.WriteAsync(body[start..Math.Min(start + size, end)], over);
            await context.Response.Body.FlushAsync(over);
            await Task.Delay(fault.Drip, over);
        }

        if (fault.StallAfter != null)
            await Task.Delay(Timeout.Infinite, over);
        if (fault.CutAfter != null)
            context.Abort();
    }

    // The framework's own lifetime would catch the signals that are meant to end the process.
    sealed class HostedElsewhere : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
