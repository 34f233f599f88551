/*
 * Holds the navigation world that components reach through Runtime.Current.
 */
namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    public NavigationWorld Navigation { get; } = new();
}
