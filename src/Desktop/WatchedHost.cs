using System.Globalization;
using System.Reflection;

namespace Kelmo.Desktop;

/// <summary>A host that somebody looks at from outside: they hear of each call by its name, and may answer in its place.</summary>
internal class WatchedHost : DispatchProxy
{
    IHost host = null!;
    Func<string, object?[], string?> watcher = null!;

    /// <param name="watcher">Any thread. Null leaves the answer to the host.</param>
    public static IHost Of(IHost host, Func<string, object?[], string?> watcher)
    {
        var watched = Create<IHost, WatchedHost>();
        ((WatchedHost)watched).host = host;
        ((WatchedHost)watched).watcher = watcher;
        return watched;
    }

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        // What goes by name has its values in a list.
        var (name, values) = arguments is [string given, .., object?[] rest] ? (given, rest) : (method!.Name, arguments!);
        if (watcher(name, values) is not { } answer)
            return method!.Invoke(host, BindingFlags.DoNotWrapExceptions, null, arguments, null);
        return method!.ReturnType == typeof(void)
            ? null
            : Convert.ChangeType(answer, method.ReturnType, CultureInfo.InvariantCulture);
    }
}
