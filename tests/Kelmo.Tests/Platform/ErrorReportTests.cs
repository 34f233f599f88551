/*
 * Tests how errors and effect costs are shown and uploaded, with a local web server in place of
 * the receiver. The server stores each posted form in received and answers with status. Uploads
 * advance only while Run steps the runtime and the HTTP worker pool, so tests call RunUntil for
 * what must arrive and then Run(20) to catch any report too many.
 */
using System.Collections.Concurrent;
using Kelmo.Engine;
using Microsoft.AspNetCore.Http;

namespace Kelmo.Tests;

public sealed class ErrorReportTests : IDisposable
{
    readonly TemporaryFolder folder = new();
    readonly ConcurrentQueue<Dictionary<string, string>> received = new();
    readonly WebServer server;
    readonly ScriptHost host;
    /// <summary>
    /// Read by the server for each request, so a test can make uploads fail by changing it.
    /// </summary>
    int status = 200;

    public ErrorReportTests()
    {
        _ = new Client();
        ClientPaths.PersistentRoot = folder.Root;
        server = new WebServer(async context =>
        {
            var form = await context.Request.ReadFormAsync();
            var fields = form.ToDictionary(static field => field.Key, static field => field.Value.ToString());
            // Uploaded files join the form fields under their file names, which is how report.dat
            // is found later.
            foreach (var file in form.Files)
                fields.Add(file.FileName, await new StreamReader(file.OpenReadStream()).ReadToEndAsync());
            received.Enqueue(fields);
            context.Response.StatusCode = status;
        });
        host = new ScriptHost();
        host.Start();
        LuaBindingRegistrar.RegisterAll(host.State);
        ErrorReports.Begin();
        ServerAnswer.Current = new ServerAnswer { ErrorUploadUrl = server.Url };
        HttpWorkerPool.Current.StartWorkers();
    }

    public void Dispose()
    {
        // Workers stop before the server they send to is taken down.
        HttpWorkerPool.Current.StopWorkers();
        host.State.Dispose();
        server.DisposeAsync().AsTask().Wait();
        folder.Dispose();
    }

    [Fact]
    public void An_error_is_shown_each_time_and_reported_once()
    {
        // Logged while the switches are off, this error must be neither shown nor sent: the counts
        // below are three shown and one received, all from the loop.
        ClientLog.Error("before the switches are on");
        host.RunScript("StatHelper.mErrorPrint, StatHelper.m_upload_lua_error = true, true");
        for (var i = 0; i < 3; i++)
            ClientLog.LuaLog((int)LogLevel.LL_ERROR, "attempt to index a nil value");
        RunUntil(() => received.Count == 1);
        Run(20);

        var report = Assert.Single(received);
        Assert.Equal(
            ["device", "version", "tag", "key", "message", "time", "kind", "ClientLabel"], report.Keys);
        Assert.Equal("attempt to index a nil value", report["message"]);
        Assert.Equal("Lua", report["tag"]);
        // The key is the hash of the message, the same for each repetition.
        Assert.Equal(StatHelper.Current.HashMessage(report["message"]), report["key"]);
        Assert.StartsWith("51457_", report["version"]);
        Assert.Matches(@"^\d\d/\d\d/\d{4} \d\d:\d\d:\d\d$", report["time"]);
        Assert.Equal(3, CountShown());
    }

    [Theory]
    [InlineData(200, 2)]
    [InlineData(201, 1)]
    public void Long_errors_that_begin_alike_are_one(int length, int reports)
    {
        var helper = StatHelper.Current;
        // The texts differ only in their last character. At length 200 that character still counts
        // and two reports leave; at 201 it lies beyond the first 200 characters, and the second
        // text passes for a repetition.
        helper.UploadError("test", new string('x', length - 1) + "a");
        helper.UploadError("test", new string('x', length - 1) + "b");
        RunUntil(() => received.Count == reports);
        Run(20);
        Assert.Equal(reports, received.Count);
    }

    [Fact]
    public void Many_errors_of_many_threads_wait_in_line()
    {
        (StatHelper.mErrorPrint, StatHelper.m_upload_lua_error) = (true, true);
        // Ten thousand different errors arrive from several threads at once. Six are kept for
        // showing and fifty are sent; the others are dropped.
        Parallel.For(0, 10_000, static i => ClientLog.Error("error {0}", i));
        Assert.Equal(6, CountShown());
        RunUntil(() => received.Count == 50);
        Run(20);
        Assert.Equal(50, received.Count);
    }

    [Fact]
    public void A_report_that_fails_is_tried_three_times_and_the_next_one_follows()
    {
        status = 500;
        StatHelper.Current.UploadError("test", "first");
        StatHelper.Current.UploadError("test", "second");
        // Two reports with three attempts each make six requests. The order shows that the second
        // waits until the first has been given up.
        RunUntil(() => received.Count == 6);
        Run(20);
        Assert.Equal(
            ["first", "first", "first", "second", "second", "second"], received.Select(static report => report["message"]));
    }

    [Fact]
    public void A_field_that_does_not_fit_is_reported_without_its_value()
    {
        StatHelper.mErrorPrint = true;
        // A text cannot be packed as i. The message names the position, the kind and the length,
        // 11 characters, but must not repeat the text, which may be private.
        MessageCodec.Current.PackValues("i", "my password");
        Assert.Contains("value 0 (text of 11 characters)", ErrorReports.Current.Shown);
        Assert.DoesNotContain("password", ErrorReports.Current.Shown);
    }

    [Fact]
    public void What_effects_cost_is_sent_as_one_report()
    {
        // Samples are gathered by name: 5, 3 and 9 give a count of 3, a sum of 17, a maximum of 9
        // and a minimum of 3. Names keep the order in which they first came.
        foreach (var value in new[] { 5, 3, 9 })
            CollectEffectDataManager.AddSample("fire", value);
        CollectEffectDataManager.AddSample("dust", 1.5);
        CollectEffectDataManager.Current.UploadReport(server.Url);
        RunUntil(() => received.Count == 1);
        var entries = JsonHelper.ToData(received.Single()["report.dat"])!["samples"]!["effects"]!;
        Assert.Equal("""{"name":"fire","count":3,"sum":17,"max":9,"min":3}""", entries[0]!.ToJsonString());
        Assert.Equal("dust", (string)entries[1]!["name"]!);
    }

    /// <summary>
    /// Counts by dismissing one error after another until none is shown, so the list is empty
    /// afterwards and a second call would give 0.
    /// </summary>
    static int CountShown()
    {
        var count = 0;
        for (; ErrorReports.Current.Shown != null; count++)
            ErrorReports.Current.Dismiss();
        return count;
    }

    static void Run(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            Runtime.Current.Step();
            HttpWorkerPool.Current.Update();
        }
    }

    static void RunUntil(Func<bool> isSo)
    {
        _ = StatHelper.Current;
        Assert.True(Patience.Until(() =>
        {
            Run(1);
            return isSo();
        }));
    }
}
