/*
 * Tells not knowing, 0, from knowing that there is none, 1.
 */
namespace Kelmo.Engine;

public enum SandboxType
{
    Unknown = 0,
    None = 1,
    Sandboxed = 2,
}
