/*
 * Gives tests an HTTP server in their own process: a real one with a handler, or a bare socket
 * whose answer the test writes byte by byte. Both listen before they are handed out, so their
 * addresses can be used at once.
 */
using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Logging;

namespace Kelmo.Tests;

/// <summary>The framework's own web server on loopback, with one handler for every request.</summary>
sealed class WebServer : IAsyncDisposable
{
    readonly WebApplication application;

    public WebServer(Func<HttpContext, Task> answer)
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        // Port 0 lets the system choose a free port, which Url shows once the server has started.
        builder.WebHost.UseUrls("http://127.0.0.1:0");
        application = builder.Build();
        application.Run(context => answer(context));
        application.StartAsync().GetAwaiter().GetResult();
    }

    public string Url => application.Urls.First();

    public ValueTask DisposeAsync() => application.DisposeAsync();

    /// <summary>A server that follows no rules: reads the request and answers with these bytes.</summary>
    public static (TcpListener Listener, string Url) Raw(Func<NetworkStream, Task> answer)
    {
        var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        // The loop accepts until the caller stops the listener, which makes the pending accept
        // throw.
        _ = Task.Run(async () =>
        {
            while (true)
            {
                var client = await listener.AcceptTcpClientAsync();
                _ = Task.Run(async () =>
                {
                    using (client)
                    {
                        var stream = client.GetStream();
                        // One read of at least a byte counts as the request. A client that closes
                        // without sending ends in an exception, and no answer is written.
                        await stream.ReadAtLeastAsync(new byte[65536], 1);
                        await answer(stream);
                    }
                });
            }
        });
        return (listener, $"http://{listener.LocalEndpoint}/file.bin");
    }
}
