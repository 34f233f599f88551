using System.Globalization;

namespace Kelmo;

/// <summary>Bit operations on 64-bit integers, which scripts carry as decimal text because their numbers cannot hold them.</summary>
public class Int64BitOps
{
    public static string Not(string a) => Text(~Parse(a));

    public static string And(string a, string b) => Text(Parse(a) & Parse(b));

    public static string Or(string a, string b) => Text(Parse(a) | Parse(b));

    /// <summary>The sign bit is copied. The count is taken modulo 64, here and to the left.</summary>
    public static string ShiftRight(string a, string n) => Text(Parse(a) >> Count(n));

    public static string ShiftLeft(string a, string n) => Text(Parse(a) << Count(n));

    public static string Xor(string a, string b) => Text(Parse(a) ^ Parse(b));

    static long Parse(string text) => long.Parse(text, CultureInfo.InvariantCulture);

    static int Count(string text) => int.Parse(text, CultureInfo.InvariantCulture);

    static string Text(long value) => value.ToString(CultureInfo.InvariantCulture);
}
