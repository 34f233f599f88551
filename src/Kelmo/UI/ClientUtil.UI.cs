/*
 * Passes on the reference resolution from UIConstants to callers of ClientUtil.
 */
using System.Numerics;

namespace Kelmo;

public partial class ClientUtil
{
    public static Vector2 GetUIReferenceResolution() => UIConstants.ReferenceResolution;
}
