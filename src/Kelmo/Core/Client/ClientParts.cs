using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// All that one client consists of: its managers, its settings, the values behind static members. There is one client a
/// process. A part is made when somebody first asks for it, so a new client begins with none.
/// </summary>
public class ClientParts
{
    static ClientParts current = new();
    static int kinds;

    readonly Lock gate = new();
    object?[] parts = new object?[256];

    protected static ClientParts Running => current;

    /// <summary>Any thread may ask; a part that worker threads need should be there before they start.</summary>
    public static T Of<T>()
        where T : class, new() => Find<T>() ?? current.Make(Kind<T>.Number, static () => new T());

    /// <summary>The part as it stands, without making one.</summary>
    public static T? Find<T>()
        where T : class => current.Find<T>(Kind<T>.Number);

    /// <summary>Puts another part in the place of the present one; with null the next use makes a new one.</summary>
    public static void Set<T>(T? part)
        where T : class => current.Put(Kind<T>.Number, part);

    /// <summary>The component of its kind, on an object of its own that outlives scene loads. A destroyed one is made anew.</summary>
    public static T Component<T>()
        where T : ScriptComponent, new()
    {
        var component = Find<T>();
        if (component == null)
        {
            var holder = new SceneObject(typeof(T).Name);
            EngineObject.Keep(holder);
            component = holder.AddComponent<T>();
            Set(component);
        }

        return component;
    }

    internal static int NewKind() => Interlocked.Increment(ref kinds) - 1;

    internal static T At<T>(int kind, Func<T> make)
        where T : class => current.Find<T>(kind) ?? current.Make(kind, make);

    /// <summary>From now on this is the client.</summary>
    protected void Begin() => current = this;

    T? Find<T>(int kind)
        where T : class
    {
        var all = parts;
        return kind < all.Length ? Unsafe.As<T?>(all[kind]) : null;
    }

    T Make<T>(int kind, Func<T> make)
        where T : class
    {
        lock (gate)
        {
            if (Find<T>(kind) is { } known)
                return known;
            var made = make();
            Put(kind, made);
            return made;
        }
    }

    void Put(int kind, object? part)
    {
        lock (gate)
        {
            if (kind >= parts.Length)
                Array.Resize(ref parts, kind * 2);
            Volatile.Write(ref parts[kind], part);
        }
    }

    static class Kind<T>
    {
        public static readonly int Number = NewKind();
    }
}
