/*
 * Describes component classes by reflection and keeps one description for each class as long as
 * the process runs. Component.OwnType comes through Of, which on first use checks the class and
 * works out its flags; Callbacks and Create then need no second look.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Kelmo.Engine;

/// <summary>Callbacks that the frame loop steps.</summary>
[Flags]
internal enum StepCallbacks : byte
{
    None = 0,
    Fixed = 1,
    Frame = 2,
    Late = 4,
}

/// <summary>What the engine knows of a component class: how to make one and which stepped callbacks it overrides.</summary>
internal sealed class ComponentType
{
    static readonly ConcurrentDictionary<Type, ComponentType> Known = new();

    readonly Type type;

    ComponentType(Type type)
    {
        if (!typeof(Component).IsAssignableFrom(type) || type.IsAbstract)
            throw new ArgumentException($"{type.Name} is not a component that can be added");
        this.type = type;
        Callbacks = Overridden(nameof(ScriptComponent.OnFixed), StepCallbacks.Fixed)
            | Overridden(nameof(ScriptComponent.OnFrame), StepCallbacks.Frame)
            | Overridden(nameof(ScriptComponent.OnLate), StepCallbacks.Late);
    }

    public StepCallbacks Callbacks { get; }

    /// <summary>
    /// A class that the constructor rejects is not stored, so it throws again at each call.
    /// </summary>
    public static ComponentType Of(Type type) => Known.GetOrAdd(type, static key => new ComponentType(key));

    public Component Create() => (Component)Activator.CreateInstance(type, nonPublic: true)!;

    StepCallbacks Overridden(string method, StepCallbacks flag)
    {
        if (!typeof(ScriptComponent).IsAssignableFrom(type))
            return StepCallbacks.None;
        var found = type.GetMethod(method, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public, []);
        // DeclaringType is the most derived class that declares the method. A script that
        // overrides OnFixed and OnLate thus gets 1 | 4 = 5.
        return found!.DeclaringType == typeof(ScriptComponent) ? StepCallbacks.None : flag;
    }
}
