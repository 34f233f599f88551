using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Kelmo;

/// <summary>
/// An exception on a thread of its own ends the test program at once, as it ends any other: a test that waits for that thread
/// would wait for ever.
/// </summary>
static class LoneThreads
{
    [ModuleInitializer]
    public static void Watch() => AppDomain.CurrentDomain.UnhandledException += static (_, failure) =>
    {
        Console.Error.WriteLine($"The test program ends: {failure.ExceptionObject}");
        Process.GetCurrentProcess().Kill();
    };
}
