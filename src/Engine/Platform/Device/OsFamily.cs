/*
 * Groups operating systems; SystemInfo chooses among them by testing the running platform.
 */
namespace Kelmo.Engine;

public enum OsFamily
{
    Other = 0,
    MacOs = 1,
    Windows = 2,
    Linux = 3,
}
