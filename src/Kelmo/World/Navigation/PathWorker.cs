using System.Numerics;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Works out routes on a thread of its own and hands one a frame to its script. The main thread never waits for a search:
/// the locks guard the queues alone.
/// </summary>
internal sealed class PathWorker(NavigationManager navigation)
{
    const int StackSize = 8 << 20;
    const int IdleMilliseconds = 200;

    readonly Lock gate = new();
    readonly AutoResetEvent wake = new(false);
    readonly Queue<PathRequest> requests = [];
    readonly Queue<PathResult> results = [];
    Thread? thread;
    RegionRouter? router;
    volatile bool isRunning = true;

    /// <summary>Takes the regions of a new scene. What was asked for before is dropped without an answer.</summary>
    public void Init(RegionMap map)
    {
        lock (gate)
        {
            router?.Cancel();
            router = new RegionRouter(map);
            while (requests.TryDequeue(out var request))
                request.Callback?.Dispose();
            while (results.TryDequeue(out var result))
                result.Callback?.Dispose();
        }

        if (thread != null)
            return;
        thread = new Thread(Run, StackSize) { IsBackground = true, Name = "Paths" };
        thread.Start();
    }

    public void Request(Vector2 from, Vector2 to, float range, LuaFunctionRef? callback)
    {
        lock (gate)
            requests.Enqueue(new PathRequest(from, to, range, callback));
        wake.Set();
    }

    /// <summary>Tells the script of the oldest result: found, segments or nil, their number, and a point, always zero.</summary>
    public void DeliverOne()
    {
        PathResult? result;
        lock (gate)
            results.TryDequeue(out result);
        if (result?.Callback is not { IsAlive: true } callback)
            return;
        using (callback)
        {
            var isFound = result.Segments.Length > 0;
            callback.Call(isFound, isFound ? result.Segments : null, result.Segments.Length, Vector2.Zero);
        }
    }

    /// <summary>Does not wait for the thread, which ends with the search it is in.</summary>
    public void Stop()
    {
        ClientLog.Info("The path worker stops.");
        isRunning = false;
        lock (gate)
            router?.Cancel();
        wake.Set();
    }

    void Run()
    {
        while (isRunning)
        {
            PathRequest? request;
            RegionRouter? current;
            lock (gate)
            {
                requests.TryDequeue(out request);
                current = router;
            }

            if (request == null)
                wake.WaitOne(IdleMilliseconds);
            else
                Answer(request, current!);
        }
    }

    void Answer(PathRequest request, RegionRouter current)
    {
        var route = FindRoute(request, current);
        lock (gate)
        {
            if (router == current)
                results.Enqueue(new PathResult(route, request.Callback));
            else
                request.Callback?.Dispose();
        }
    }

    PathSegment[] FindRoute(PathRequest request, RegionRouter current)
    {
        try
        {
            var (from, to, range, _) = request;
            return [.. current.FindRoute(
                NavigationManager.Cells, navigation.RegionOf, from, to, range, navigation.GetSkipEndJump())];
        }
        catch (Exception exception)
        {
            ClientLog.Error("A route failed: {0}", exception);
            return [];
        }
    }
}
