/*
 * Caps the managed heap, fills most of it, and checks that scripts and a web transfer then fail
 * with errors a caller can catch. Run sets the limit before Fill takes its block, since the
 * failures depend on how little is left. Dropping the block at the end must make the same script
 * work again.
 */
using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>Scripts in a client that holds as much as it may: what fills its memory is never written to, and takes none.</summary>
static class FullMemoryRun
{
    static byte[]? filling;

    /// <summary>
    /// The limit is 2,147,483,648 bytes and the block takes 1,500,000,000, which leaves about 647
    /// million for all that follows.
    /// </summary>
    public static void Run()
    {
        // As in the client, where threads in the background would end the program if they met it.
        AppContext.SetData("GCHeapHardLimit", 2UL << 30);
        // The runtime reads the limit at its start; this call makes it take up the value just set.
        GC.RefreshMemoryLimit();
        Fill();
        var host = new ScriptHost();
        LuaBindingRegistrar.RegisterAll(host.State);
        host.RunScript("""
            for _ = 1, 4 do photo = Engine.Texture2D.New(4000, 3000) end -- there is room for two
            assert(not pcall(photo.GetPixels, photo))

            small, kept = Engine.Texture2D.New(500, 500), {}
            function keep(count) for _ = 1, count do kept[#kept + 1] = small:GetRawData() end end
            function make(count) for _ = 1, count do Engine.SceneObject.New('one of many') end end
            local made, reason = pcall(make, 1e9)
            assert(not made and reason == 'not enough memory', reason)
            assert(not pcall(Engine.Texture2D.New, 16384, 16384))
            assert(not pcall(Engine.SceneObject.New, ('x'):rep(1e6)))
            """);
        host.State.Collect();
        host.RunScript("make(50) assert(not pcall(keep, 50)) assert(not pcall(make, 1000))");
        // Wait wraps the failure of the task, so the error to check is the inner one.
        Assert.IsType<InvalidDataException>(Assert.Throws<AggregateException>(FetchLongAnswer).InnerException);
        GC.KeepAlive(filling);
        filling = null;
        // Memory comes back only after a collection, hence the repeated tries. The parentheses
        // around pcall cut its results down to the first.
        if (!SpinWait.SpinUntil(() => host.RunScript<bool>("return (pcall(make, 1000))"), Patience.Limit))
            throw new InvalidOperationException("the memory counts as full although it is not");
    }

    static void FetchLongAnswer()
    {
        var server = new WebServer(static context => context.Response.Body.WriteAsync(new byte[4 << 20]).AsTask());
        HttpTransfer.Run(server.Url, null, timeout: 60_000, CancellationToken.None).Wait();
    }

    /// <summary>
    /// Kept out of line so that no leftover reference in the frame of Run holds the block once the
    /// field is null.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static void Fill() => filling = GC.AllocateUninitializedArray<byte>(1_500_000_000);
}
