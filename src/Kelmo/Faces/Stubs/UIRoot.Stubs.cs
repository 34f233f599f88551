/*
 * Answers a constant null, so callers must cope without a reserved object.
 */
using Kelmo.Engine;

namespace Kelmo;

public partial class UIRoot
{
    public SceneObject? GetReservedObject() => null;
}
