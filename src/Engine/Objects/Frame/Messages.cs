using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Reflection;

namespace Kelmo.Engine;

/// <summary>Calls methods of script components by name, whatever their visibility.</summary>
internal static class Messages
{
    /// <summary>Stands for a message without argument; null is an argument too.</summary>
    public static readonly object NoArgument = new();

    const BindingFlags Declared =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly ConcurrentDictionary<(Type Type, string Name), MethodInfo?> Known = new();

    /// <summary>False when the script has no such method.</summary>
    public static bool Deliver(ScriptComponent script, string method, object? argument)
    {
        if (!TryFind(script, method, out var found))
            return false;
        try
        {
            Invoke(script, found, argument);
        }
        catch (Exception exception)
        {
            EngineLog.Write(exception, script);
        }

        return true;
    }

    public static bool TryFind(ScriptComponent script, string method, [NotNullWhen(true)] out MethodInfo? found)
    {
        found = Known.GetOrAdd((script.GetType(), method), static key => Search(key.Type, key.Name));
        return found != null;
    }

    /// <summary>A method without parameter leaves the argument out; one with a parameter gets none as its default.</summary>
    public static object? Invoke(ScriptComponent script, MethodInfo method, object? argument)
    {
        var parameters = method.GetParameters();
        object?[] arguments = parameters.Length == 0 ? [] : [Convert(argument, parameters[0].ParameterType)];
        return method.Invoke(script, BindingFlags.DoNotWrapExceptions, null, arguments, null);
    }

    public static void Report(SceneObject target, string method, MessageOptions options, bool isHeard)
    {
        if (!isHeard && options == MessageOptions.RequireReceiver)
            EngineLog.Write($"{target.Name} has no receiver for the message {method}", LogKind.Warning);
    }

    /// <summary>The most derived method with that name and at most one parameter.</summary>
    static MethodInfo? Search(Type type, string name)
    {
        for (var level = type; level != typeof(Component); level = level.BaseType!)
        {
            var found = level.GetMethods(Declared).FirstOrDefault(
                method => method.Name == name && !method.IsGenericMethod && method.GetParameters().Length <= 1);
            if (found != null)
                return found;
        }

        return null;
    }

    /// <summary>Scripts know one kind of number; whole ones arrive truncated.</summary>
    static object? Convert(object? value, Type type)
    {
        if (value == NoArgument)
            return null;
        if (value is not double number)
            return value;
        if (type == typeof(float))
            return (float)number;
        if (type.IsEnum)
            return Enum.ToObject(type, Maths.ToInt32(number));
        return type == typeof(int) ? Maths.ToInt32(number) : value;
    }
}
