/*
 * Lets a component search for others, test tags and send messages through the scene object that it
 * sits on. Each member hands on its arguments and nothing of the component itself, so two
 * components of one object ask the same question. The owner is read at each call through the
 * SceneObject property, which throws InvalidOperationException until Attach has set it.
 */
namespace Kelmo.Engine;

public partial class Component
{
    public Component? FindComponent(Type type) => SceneObject.FindComponent(type);

    public Component? FindComponent(string typeName) => SceneObject.FindComponent(typeName);

    /// <summary>
    /// The shorter overload calls the object's own shorter one, so what holds for inactive objects
    /// when nothing is said is decided there and not here.
    /// </summary>
    public Component? FindComponentBelow(Type type) => SceneObject.FindComponentBelow(type);

    public Component? FindComponentBelow(Type type, bool inactive) => SceneObject.FindComponentBelow(type, inactive);

    public Component? FindComponentAbove(Type type) => SceneObject.FindComponentAbove(type);

    public Component[] Components(Type type) => SceneObject.Components(type);

    public void Components(Type type, List<Component>? into) => SceneObject.Components(type, into);

    public Component[] ComponentsBelow(Type type) => SceneObject.ComponentsBelow(type);

    public Component[] ComponentsBelow(Type type, bool inactive) => SceneObject.ComponentsBelow(type, inactive);

    public Component[] ComponentsAbove(Type type) => SceneObject.ComponentsAbove(type);

    public Component[] ComponentsAbove(Type type, bool inactive) => SceneObject.ComponentsAbove(type, inactive);

    public bool HasTag(string tag) => SceneObject.HasTag(tag);

    public void SendMessage(string method) => SceneObject.SendMessage(method);

    public void SendMessage(string method, object? argument) => SceneObject.SendMessage(method, argument);

    public void SendMessage(string method, object? argument, MessageOptions options) =>
        SceneObject.SendMessage(method, argument, options);

    /// <summary>
    /// A second argument typed as MessageOptions binds here and not to the object overload, as the
    /// exact type wins. To send such a value as the message's argument, cast it to object or use
    /// the overload with three parameters.
    /// </summary>
    public void SendMessage(string method, MessageOptions options) => SceneObject.SendMessage(method, options);

    public void SendMessageBelow(string method) => SceneObject.SendMessageBelow(method);

    public void SendMessageBelow(string method, object? argument) => SceneObject.SendMessageBelow(method, argument);

    public void SendMessageBelow(string method, object? argument, MessageOptions options) =>
        SceneObject.SendMessageBelow(method, argument, options);

    public void SendMessageBelow(string method, MessageOptions options) => SceneObject.SendMessageBelow(method, options);

    public void SendMessageAbove(string method) => SceneObject.SendMessageAbove(method);

    public void SendMessageAbove(string method, object? argument) => SceneObject.SendMessageAbove(method, argument);

    public void SendMessageAbove(string method, object? argument, MessageOptions options) =>
        SceneObject.SendMessageAbove(method, argument, options);

    public void SendMessageAbove(string method, MessageOptions options) => SceneObject.SendMessageAbove(method, options);
}
