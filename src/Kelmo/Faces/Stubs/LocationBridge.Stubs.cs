/*
 * Answers both queries with a constant true, and passes each command to the current host under its
 * method's own name, so renaming a method changes what the host is told.
 */
namespace Kelmo;

public partial class LocationBridge
{
    public bool FixedTrue1() => true;

    public bool FixedTrue2() => true;

    public void SendLocationCommand1() => IHost.Current.Tell(nameof(SendLocationCommand1));

    public void SendLocationCommand2() => IHost.Current.Tell(nameof(SendLocationCommand2));
}
