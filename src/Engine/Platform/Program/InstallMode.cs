/*
 * Keeps 0, the value of an unset field, for Unknown.
 */
namespace Kelmo.Engine;

public enum InstallMode
{
    Unknown = 0,
    Store = 1,
    Developer = 2,
}
