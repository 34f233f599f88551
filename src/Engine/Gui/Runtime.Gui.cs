/*
 * Gives each Runtime its own GuiSystem, which ScreenGui reaches through Runtime.Current.
 */
namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    public GuiSystem Gui { get; } = new();
}
