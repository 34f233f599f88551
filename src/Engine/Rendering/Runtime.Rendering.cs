/*
 * Creates the render system on first access, then keeps it.
 */
namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    RenderSystem? rendering;

    public RenderSystem Rendering => rendering ??= new RenderSystem();
}
