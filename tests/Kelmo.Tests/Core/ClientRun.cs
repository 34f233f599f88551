using System.Reflection;
using System.Runtime.Loader;

namespace Kelmo.Tests;

/// <summary>
/// One run of the client as far as its statics go: a copy of the client's assembly with state of its own.
/// </summary>
sealed class ClientRun : IDisposable
{
    readonly AssemblyLoadContext context = new(null, isCollectible: true);
    readonly Assembly client;

    public ClientRun(string persistentFolder)
    {
        // With an engine of its own: else its component types would take the place of ours there.
        context.LoadFromAssemblyPath(typeof(Engine.EngineObject).Assembly.Location);
        context.LoadFromAssemblyPath(typeof(Lua.LuaVmState).Assembly.Location);
        client = context.LoadFromAssemblyPath(typeof(ClientLog).Assembly.Location);
        Set("ClientPaths", "PersistentRoot", persistentFolder);
    }

    public void Set(string type, string property, object value) =>
        client.GetType("Kelmo." + type)!.InvokeMember(
            property, BindingFlags.SetProperty | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic,
            null, null, [value]);

    /// <summary>The log's own operations; the last argument is its list of arguments where it takes one.</summary>
    public void Log(string operation, params object?[] arguments)
    {
        try
        {
            client.GetType("Kelmo.ClientLog")!.InvokeMember(
                operation,
                BindingFlags.InvokeMethod | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic,
                null, null, arguments);
        }
        catch (TargetInvocationException exception)
        {
            throw exception.InnerException!;
        }
    }

    public void Info(string text) => Log("Info", text, Array.Empty<object>());

    public void Dispose() => context.Unload();
}
