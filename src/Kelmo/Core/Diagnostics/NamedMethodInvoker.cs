using System.Reflection;

namespace Kelmo;

/// <summary>Calls the one method without parameters that is registered for an object's class.</summary>
public class NamedMethodInvoker : Singleton<NamedMethodInvoker>
{
    const BindingFlags AnyPublic = BindingFlags.Public | BindingFlags.IgnoreCase
        | BindingFlags.Instance | BindingFlags.Static | BindingFlags.FlattenHierarchy;

    readonly Dictionary<Type, string> methods = [];

    /// <summary>The first registration of a class stays.</summary>
    public void Register(Type type, string methodName) => methods.TryAdd(type, methodName);

    /// <summary>Does nothing for a class that is not registered itself, whatever its base is.</summary>
    public void Invoke(object target)
    {
        if (!methods.TryGetValue(target.GetType(), out var name))
            return;
        try
        {
            target.GetType().GetMethod(name, AnyPublic, [])!.Invoke(target, null);
        }
        catch (Exception exception)
        {
            ClientLog.Warning("The method {0} failed: {1}", name, exception);
        }
    }
}
