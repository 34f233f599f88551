/*
 * Takes an array without reading it, and answers null where a list is asked for, so callers must
 * check before enumerating.
 */
namespace Kelmo;

public partial class KeyedStringDescriptor
{
    public static void IgnoreArray(string[]? texts)
    {
    }

    public static List<string>? NullList() => null;
}
