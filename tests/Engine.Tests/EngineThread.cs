using System.Collections.Concurrent;
using System.Runtime.ExceptionServices;

namespace Kelmo.Engine.Tests;

/// <summary>
/// The one thread on which tests use the engine, with an offscreen device: a graphics context belongs to its thread.
/// A test class takes it in its constructor and bears <c>[Collection("Engine")]</c>.
/// </summary>
public sealed class EngineThread : IDisposable
{
    const int Width = 320, Height = 180;

    readonly BlockingCollection<Action> work = [];
    readonly Thread thread;

    public EngineThread()
    {
        thread = new Thread(Loop) { Name = "Engine", IsBackground = true };
        thread.Start();
    }

    /// <summary>Runs a test in an empty world and throws what it throws.</summary>
    public void Run(Action test)
    {
        ExceptionDispatchInfo? failure = null;
        using var done = new ManualResetEventSlim();
        work.Add(() =>
        {
            var outer = Runtime.Existing;
            try
            {
                Runtime.Reset();
                test();
                Assert.Null(GraphicsDevice.Current!.TakeError());
            }
            catch (Exception exception)
            {
                failure = ExceptionDispatchInfo.Capture(exception);
            }
            finally
            {
                EndWorld();
                Runtime.Reset(outer);
                done.Set();
            }
        });
        done.Wait();
        failure?.Throw();
    }

    /// <summary>Whoever holds an object of the old world beyond its end sees that it is gone.</summary>
    internal static void EndWorld()
    {
        foreach (var target in Runtime.Current.Objects.All<SceneObject>())
            EngineObject.DestroyNow(target);
        Runtime.Reset();
    }

    public void Dispose()
    {
        work.CompleteAdding();
        thread.Join();
    }

    void Loop()
    {
        using var window = new Window("Tests", Width, Height, isOffscreen: true);
        using var device = new GraphicsDevice(Window.FunctionAddress);
        foreach (var test in work.GetConsumingEnumerable())
            test();
    }
}
