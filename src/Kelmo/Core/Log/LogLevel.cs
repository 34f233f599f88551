/*
 * Ranks log lines, gravest lowest; the numbers index LogLine's LevelNames, so both must keep one
 * order.
 */
namespace Kelmo;

public enum LogLevel
{
    LL_CRITICAL = 0,
    LL_ERROR = 1,
    LL_MAINTENANCE = 2,
    LL_WARNING = 3,
    LL_INFO = 4,
    LL_DEBUG = 5,
    LL_COUNT = 6,
}
