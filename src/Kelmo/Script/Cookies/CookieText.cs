using System.Buffers;

namespace Kelmo;

/// <summary>
/// How cookies are written: one assignment of Lua a line, each with the whole path from the global table, such as
/// <c>Cookies["bag"]["gold"]=12</c> or, for a table, <c>Cookies["bag"]=Cookies["bag"] or {}</c>. Inside a text, quotes,
/// backslashes and control characters are written as \ and three digits; all other bytes stay as they are.
/// </summary>
static class CookieText
{
    public const byte Quote = (byte)'"';
    public const byte Escape = (byte)'\\';

    public static readonly SearchValues<byte> Escaped =
        SearchValues.Create([Quote, Escape, .. Enumerable.Range(0, 32).Select(code => (byte)code)]);

    public static ReadOnlySpan<byte> Root => "Cookies"u8;

    public static ReadOnlySpan<byte> OrNewTable => " or {}"u8;

    public static ReadOnlySpan<byte> Infinity => "1/0"u8;

    public static ReadOnlySpan<byte> MinusInfinity => "-1/0"u8;

    public static ReadOnlySpan<byte> NoNumber => "0/0"u8;
}
