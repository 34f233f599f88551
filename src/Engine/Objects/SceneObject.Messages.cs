/*
 * Calls a method by name on the script components of one object, of it and its whole subtree, or
 * of it and its ancestors. The public overloads fill in what the caller left out, then go through
 * Send, SendBelow or SendAbove. Each of these delivers first and gathers whether a script heard
 * the message; Messages.Report then gets that result once, with the object where the send began.
 */
namespace Kelmo.Engine;

public sealed partial class SceneObject
{
    public void SendMessage(string method) => Send(method, Messages.NoArgument, MessageOptions.RequireReceiver);

    public void SendMessage(string method, object? argument) => Send(method, argument, MessageOptions.RequireReceiver);

    /// <summary>Calls the method of that name on each script component of the object, if the object is active.</summary>
    public void SendMessage(string method, object? argument, MessageOptions options) => Send(method, argument, options);

    /// <summary>
    /// An options value as second argument binds here, since its exact type beats boxing to object.
    /// To send such a value as the argument itself, use the overload with three parameters.
    /// </summary>
    public void SendMessage(string method, MessageOptions options) => Send(method, Messages.NoArgument, options);

    public void SendMessageBelow(string method) => SendBelow(method, Messages.NoArgument, MessageOptions.RequireReceiver);

    public void SendMessageBelow(string method, object? argument) =>
        SendBelow(method, argument, MessageOptions.RequireReceiver);

    public void SendMessageBelow(string method, object? argument, MessageOptions options) =>
        SendBelow(method, argument, options);

    public void SendMessageBelow(string method, MessageOptions options) => SendBelow(method, Messages.NoArgument, options);

    public void SendMessageAbove(string method) => SendAbove(method, Messages.NoArgument, MessageOptions.RequireReceiver);

    public void SendMessageAbove(string method, object? argument) =>
        SendAbove(method, argument, MessageOptions.RequireReceiver);

    public void SendMessageAbove(string method, object? argument, MessageOptions options) =>
        SendAbove(method, argument, options);

    public void SendMessageAbove(string method, MessageOptions options) => SendAbove(method, Messages.NoArgument, options);

    void Send(string method, object? argument, MessageOptions options) =>
        Messages.Report(this, method, options, Deliver(method, argument));

    void SendBelow(string method, object? argument, MessageOptions options) =>
        Messages.Report(this, method, options, DeliverBelow(method, argument));

    void SendAbove(string method, object? argument, MessageOptions options)
    {
        var isHeard = false;
        // Starts at the object itself and goes on to the root even after a script has heard: |=
        // still runs the right side when isHeard is true.
        for (var node = Node; node != null; node = node.Parent)
            isHeard |= node.Owner.Deliver(method, argument);
        Messages.Report(this, method, options, isHeard);
    }

    bool Deliver(string method, object? argument)
    {
        var isHeard = false;
        // Called scripts may switch the object off or add components, so Active and Count are read
        // anew each round; a foreach would throw on a changed list.
        for (var i = 0; Active && i < components.Count; i++)
            isHeard |= components[i] is ScriptComponent script && Messages.Deliver(script, method, argument);
        return isHeard;
    }

    bool DeliverBelow(string method, object? argument)
    {
        var isHeard = Deliver(method, argument);
        // By index for the same reason: a called script may change the children.
        for (var i = 0; i < Node.Children.Count; i++)
            isHeard |= Node.Children[i].Owner.DeliverBelow(method, argument);
        return isHeard;
    }
}
