/*
 * Gives the runtime its canvas system, created once with the instance.
 */
namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    public CanvasSystem Canvases { get; } = new();
}
