using System.Globalization;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Writes tables of the scripts as <see cref="CookieText"/>. False, after a line in the log, means that the whole text is
/// of no use; whatever else cannot be kept is left out.
/// </summary>
sealed class CookieWriter
{
    const int LongestNumber = 32;

    /// <summary>Far beyond any game's. Each line repeats the path to its entry: a little data can make a text without end.</summary>
    const int MostText = 32 << 20;

    readonly nint L;
    readonly MemoryStream path = new();
    readonly List<int> openTables = [];

    public CookieWriter(nint L)
    {
        this.L = L;
        path.Write(CookieText.Root);
        WriteTable();
    }

    public MemoryStream Text { get; } = new();

    /// <summary>Writes all entries of the table on top.</summary>
    public bool WriteEntries()
    {
        LuaStackOps.Reserve(L, 8);
        var table = LuaStackOps.Count(L);
        openTables.Add(table);
        LuaStackOps.PushNil(L);
        while (LuaStackOps.Next(L, table))
        {
            if (!WriteEntry())
                return false;
            LuaStackOps.Drop(L, 1);
        }

        openTables.RemoveAt(openTables.Count - 1);
        return true;
    }

    /// <summary>Writes the entry whose value is on top, above its key.</summary>
    public bool WriteEntry()
    {
        var value = LuaStackOps.Count(L);
        var length = path.Length;
        if (!EnterKey(value - 1))
            return false;
        if (Text.Length + 2 * path.Length > MostText)
            return Refuse($"more than {MostText} bytes of text");
        if (LuaStackOps.TypeAt(L, value) == LuaType.Table)
        {
            if (openTables.Exists(table => LuaStackOps.IsSame(L, table, value)))
                return Refuse("a table that contains itself");
            WriteTable();
            if (!WriteEntries())
                return false;
        }
        else
        {
            WriteAssignment(value);
        }

        path.SetLength(length);
        return true;
    }

    /// <summary>Writes the table below a key of the table on top, and puts it there.</summary>
    public bool Enter(string key)
    {
        if (LuaStackOps.TypeAt(L, -1) != LuaType.Table)
            return Refuse($"{key}, because what should hold it is no table");
        LuaStackOps.PushString(L, key);
        EnterKey(LuaStackOps.Count(L));
        WriteTable();
        LuaStackOps.GetRaw(L, -2);
        return true;
    }

    bool EnterKey(int key)
    {
        path.WriteByte((byte)'[');
        if (!WriteLiteral(path, key))
            return Refuse($"a key of type {LuaStackOps.TypeAt(L, key)}");
        path.WriteByte((byte)']');
        return true;
    }

    void WriteTable()
    {
        path.WriteTo(Text);
        Text.WriteByte((byte)'=');
        path.WriteTo(Text);
        Text.Write(CookieText.OrNewTable);
        Text.WriteByte((byte)'\n');
    }

    void WriteAssignment(int value)
    {
        var start = Text.Length;
        path.WriteTo(Text);
        Text.WriteByte((byte)'=');
        if (WriteLiteral(Text, value))
        {
            Text.WriteByte((byte)'\n');
            return;
        }

        Text.SetLength(start);
        ClientLog.TellAuthor("A cookie leaves out a value of type {0}", LuaStackOps.TypeAt(L, value));
    }

    bool WriteLiteral(MemoryStream target, int index)
    {
        switch (LuaStackOps.TypeAt(L, index))
        {
            case LuaType.String when LuaStackOps.BytesOf(L, index).Length <= MostText:
                WriteString(target, LuaStackOps.BytesOf(L, index));
                return true;
            case LuaType.Number:
                WriteNumber(target, LuaStackOps.ToNumber(L, index));
                return true;
            case LuaType.Boolean:
                target.Write(LuaStackOps.ToBoolean(L, index) ? "true"u8 : "false"u8);
                return true;
            default:
                return false;
        }
    }

    static void WriteString(MemoryStream target, ReadOnlySpan<byte> bytes)
    {
        target.WriteByte(CookieText.Quote);
        for (int next; (next = bytes.IndexOfAny(CookieText.Escaped)) >= 0; bytes = bytes[(next + 1)..])
        {
            target.Write(bytes[..next]);
            var code = bytes[next];
            target.Write([CookieText.Escape, Digit(code / 100), Digit(code / 10), Digit(code)]);
        }

        target.Write(bytes);
        target.WriteByte(CookieText.Quote);
    }

    static byte Digit(int value) => (byte)('0' + value % 10);

    /// <summary>The shortest text that reads back as the same number.</summary>
    static void WriteNumber(MemoryStream target, double value)
    {
        if (double.IsNaN(value))
        {
            target.Write(CookieText.NoNumber);
        }
        else if (double.IsInfinity(value))
        {
            target.Write(value > 0 ? CookieText.Infinity : CookieText.MinusInfinity);
        }
        else
        {
            Span<byte> digits = stackalloc byte[LongestNumber];
            value.TryFormat(digits, out var length, default, CultureInfo.InvariantCulture);
            target.Write(digits[..length]);
        }
    }

    static bool Refuse(string what)
    {
        ClientLog.Error("Cookies cannot be written with {0}", what);
        return false;
    }
}
