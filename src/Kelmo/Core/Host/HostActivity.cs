using System.Collections.Concurrent;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The program around the client: it answers calls by name and sends messages back. This one knows nothing but the
/// package's files, which is enough for tools.
/// </summary>
public class HostActivity
{
    readonly ConcurrentQueue<(string Method, string? Text)> messages = new();

    public static HostActivity Current
    {
        get => ClientParts.Of<HostActivity>();
        set => ClientParts.Set(value);
    }

    internal int MessageCount => messages.Count;

    /// <summary>
    /// Any thread. A method that the host does not have raises a <see cref="MissingMethodException"/>.
    /// </summary>
    public virtual object? Call(string method, params ReadOnlySpan<object?> arguments) => method switch
    {
        nameof(AndroidBridge.ReadPackageFile) => ReadPackageFile((string)arguments[0]!),
        nameof(AndroidBridge.GetResourceConfigPath) => PackageLayout.DecodingConfig,
        _ => throw new MissingMethodException($"The host has no method {method}."),
    };

    /// <summary>What scripts print, and all errors. Any thread.</summary>
    public virtual void Show(LogKind kind, string? line)
    {
    }

    /// <summary>Calls a method of the client's message handler at the start of the next frame. Any thread.</summary>
    public void Send(string method, string? text) => messages.Enqueue((method, text));

    internal bool TakeMessage(out (string Method, string? Text) message) => messages.TryDequeue(out message);

    static byte[]? ReadPackageFile(string path)
    {
        var file = PathGuard.StaysInside(path) ? PathGuard.Combine(ClientPaths.StreamingAssetsRoot, path) : null;
        return File.Exists(file) ? File.ReadAllBytes(file) : null;
    }
}
