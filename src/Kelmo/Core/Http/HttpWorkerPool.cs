using System.Collections.Concurrent;
using System.Threading.Channels;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Runs HTTP requests in the background, a few at a time, and hands their results to the main thread, one a frame.
/// Every request ends in exactly one call of its callback, within its time limits, unless the client quits.
/// </summary>
public class HttpWorkerPool : Singleton<HttpWorkerPool>
{
    const int DefaultTimeout = 15_000;
    const int NoAnswer = 404;

    static readonly Setting<int> workerCount = new("HttpWorkerPool.WorkerCount", 1);

    readonly Channel<HttpRequestItem> requests = Channel.CreateUnbounded<HttpRequestItem>();
    readonly ConcurrentQueue<HttpResultItem> results = new();
    readonly CancellationTokenSource stop = new();
    int nextId = -1;

    /// <summary>Once a process. Requests made before wait.</summary>
    public void StartWorkers()
    {
        int count = workerCount;
        for (var i = 0; i < count; i++)
            Task.Run(Work);
        ClientLog.Info("HTTP workers: {0}", count);
    }

    /// <summary>
    /// Queues a GET, or the POST of a form, and gives its id. The time limit, in milliseconds, holds for the first
    /// answer and for every next piece of it; 0 stands for 15 seconds. A request is tried once, or as often as
    /// <paramref name="retries"/> says. An answer that is longer than the limit counts as none.
    /// </summary>
    /// <param name="received">Called for each piece of the answer, on another thread.</param>
    public int Request(
        string url, Action<HttpResultItem> callback, int timeout, int retries, WebForm? form = null,
        int maxLength = HttpTransfer.MaxLength, Action? received = null)
    {
        var request = new HttpRequestItem
        {
            Url = url, Callback = callback, Timeout = timeout, RetriesLeft = retries, Form = form, MaxLength = maxLength,
            Received = received,
        };
        Enqueue(request);
        return request.Id;
    }

    /// <summary>Once a frame, on the main thread.</summary>
    public void Update()
    {
        if (!results.TryDequeue(out var result))
            return;
        if (result.Error == null || result.Request.RetriesLeft < 1)
        {
            result.Request.Callback(result);
            return;
        }

        ClientLog.Info("HTTP again: {0}", HttpTransfer.Loggable(result.Url));
        Enqueue(result.Request);
    }

    /// <summary>
    /// Sends one open file with the fields of a form, on the calling thread. The callback hears of success only; failures
    /// are logged.
    /// </summary>
    public void Upload(
        string url, FileStream file, string fieldName, string? contentType, WebForm form, Action<HttpResultItem>? callback)
    {
        var filePath = file.Name;
        ClientLog.Info("HTTP upload of {0} to {1}", filePath, HttpTransfer.Loggable(url));
        try
        {
            form.AddFile(
                fieldName, ScriptFolders.TakeAll(file), Path.GetFileName(filePath),
                contentType ?? "application/octet-stream");
            var (status, body) = HttpTransfer.Run(url, form, DefaultTimeout, stop.Token).GetAwaiter().GetResult();
            if (status != 200 || callback == null)
                return;
            ClientLog.Info("HTTP upload of {0} done", filePath);
            var request = new HttpRequestItem
            {
                Id = Interlocked.Increment(ref nextId), Url = url, Callback = callback,
            };
            results.Enqueue(new HttpResultItem { StatusCode = status, Bytes = body, Request = request });
        }
        catch (Exception exception)
        {
            ClientLog.Warning("HTTP upload of {0} failed: {1}", filePath, exception.Message);
        }
    }

    /// <summary>Ends running requests too; nothing more is delivered.</summary>
    public void StopWorkers()
    {
        ClientLog.Info("HTTP workers stop");
        stop.Cancel();
    }

    /// <summary>No progress is kept: always 0.</summary>
    public long GetRequestProgress(int id) => 0;

    /// <summary>
    /// Runs a request at once, beside those that wait for a worker. Its result comes with the others.
    /// </summary>
    /// <param name="use">What is to be done with a good answer before, on another thread.</param>
    internal void Start(
        string url, WebForm? form, Action<HttpResultItem> callback, Func<byte[], Task>? use = null)
    {
        var request = new HttpRequestItem
        {
            Id = Interlocked.Increment(ref nextId), Url = url, Callback = callback, Form = form,
        };
        Task.Run(async () => results.Enqueue(await Run(request, use)));
    }

    void Enqueue(HttpRequestItem request)
    {
        request.Id = Interlocked.Increment(ref nextId);
        ClientLog.Info("HTTP request: {0}", HttpTransfer.Loggable(request.Url));
        requests.Writer.TryWrite(request);
    }

    async Task Work()
    {
        try
        {
            await foreach (var request in requests.Reader.ReadAllAsync(stop.Token))
                results.Enqueue(await Run(request));
        }
        catch (OperationCanceledException)
        {
            // The client quits.
        }
    }

    async Task<HttpResultItem> Run(HttpRequestItem request, Func<byte[], Task>? use = null)
    {
        try
        {
            var timeout = request.Timeout > 0 ? request.Timeout : DefaultTimeout;
            var (status, body) = await HttpTransfer.Run(
                request.Url, request.Form, timeout, stop.Token, request.MaxLength, request.Received);
            if (use != null)
                await use(body);
            return new HttpResultItem { StatusCode = status, Bytes = body, Request = request };
        }
        catch (Exception exception) when (!stop.IsCancellationRequested)
        {
            request.RetriesLeft--;
            var status = (int?)(exception as HttpRequestException)?.StatusCode ?? NoAnswer;
            return new HttpResultItem { StatusCode = status, Error = exception.Message, Request = request };
        }
    }
}
