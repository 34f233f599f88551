using System.Globalization;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Makes the assignments of a <see cref="CookieText"/> in the scripts' tables. They are read, not run: whatever else a
/// text holds raises an <see cref="InvalidDataException"/>.
/// </summary>
readonly struct CookieReader(nint L, CookieGuard guard)
{
    /// <summary>The cookie table is on top of the stack.</summary>
    public void Read(ReadOnlySpan<byte> text)
    {
        var root = LuaStackOps.Count(L);
        foreach (var range in text.Split((byte)'\n'))
        {
            ReadLine(text[range]);
            LuaStackOps.Drop(L, LuaStackOps.Count(L) - root);
        }
    }

    void ReadLine(ReadOnlySpan<byte> line)
    {
        if (line.IsEmpty)
            return;
        var rest = Skip(line, CookieText.Root);
        if (rest.StartsWith("="u8))
        {
            CheckNewTable(rest[1..], CookieText.Root);
            return;
        }

        // Each key stands on the stack above its table.
        while (true)
        {
            LuaStackOps.Reserve(L, 8);
            rest = Skip(PushLiteral(Skip(rest, "["u8)), "]"u8);
            if (rest.StartsWith("="u8))
                break;
            LuaStackOps.GetRaw(L, -2);
            if (LuaStackOps.TypeAt(L, -1) != LuaType.Table)
                throw Unreadable();
        }

        var path = line[..^rest.Length];
        rest = rest[1..];
        if (rest.StartsWith(CookieText.Root))
        {
            CheckNewTable(rest, path);
            MakeTable();
        }
        else if (PushLiteral(rest).IsEmpty)
        {
            SetEntry();
        }
        else
        {
            throw Unreadable();
        }
    }

    static void CheckNewTable(ReadOnlySpan<byte> value, ReadOnlySpan<byte> path)
    {
        if (!Skip(value, path).SequenceEqual(CookieText.OrNewTable))
            throw Unreadable();
    }

    /// <summary>Keeps the table that is there.</summary>
    void MakeTable()
    {
        var key = LuaStackOps.Count(L);
        LuaStackOps.PushCopyOf(L, key);
        LuaStackOps.GetRaw(L, key - 1);
        if (LuaStackOps.TypeAt(L, -1) == LuaType.Table)
            return;
        LuaStackOps.Drop(L, 1);
        LuaStackOps.PushTable(L);
        guard.Protect(L);
        SetEntry();
    }

    void SetEntry()
    {
        try
        {
            LuaStackOps.SetRaw(L, -3);
        }
        catch (LuaScriptError)
        {
            throw Unreadable();
        }
    }

    /// <summary>Answers what follows the literal.</summary>
    ReadOnlySpan<byte> PushLiteral(ReadOnlySpan<byte> text)
    {
        if (text.StartsWith("\""u8))
            return PushText(text[1..]);
        var end = text.IndexOf((byte)']');
        var word = end < 0 ? text : text[..end];
        if (word.SequenceEqual("true"u8) || word.SequenceEqual("false"u8))
            LuaStackOps.PushBoolean(L, word.Length == 4);
        else
            LuaStackOps.PushNumber(L, NumberOf(word));
        return text[word.Length..];
    }

    static double NumberOf(ReadOnlySpan<byte> word)
    {
        if (word.SequenceEqual(CookieText.Infinity))
            return double.PositiveInfinity;
        if (word.SequenceEqual(CookieText.MinusInfinity))
            return double.NegativeInfinity;
        if (word.SequenceEqual(CookieText.NoNumber))
            return double.NaN;
        return double.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var value)
            ? value
            : throw Unreadable();
    }

    ReadOnlySpan<byte> PushText(ReadOnlySpan<byte> text)
    {
        var end = text.IndexOf(CookieText.Quote);
        if (end < 0)
            throw Unreadable();
        var content = text[..end];
        if (!content.Contains(CookieText.Escape))
        {
            LuaStackOps.PushBytes(L, content);
            return text[(end + 1)..];
        }

        var bytes = new MemoryStream(end);
        for (int next; (next = content.IndexOf(CookieText.Escape)) >= 0; content = content[(next + 4)..])
        {
            bytes.Write(content[..next]);
            if (content.Length < next + 4 || !byte.TryParse(content.Slice(next + 1, 3), null, out var code))
                throw Unreadable();
            bytes.WriteByte(code);
        }

        bytes.Write(content);
        LuaStackOps.PushBytes(L, bytes.GetBuffer().AsSpan(0, (int)bytes.Length));
        return text[(end + 1)..];
    }

    static ReadOnlySpan<byte> Skip(ReadOnlySpan<byte> text, ReadOnlySpan<byte> expected) =>
        text.StartsWith(expected) ? text[expected.Length..] : throw Unreadable();

    static InvalidDataException Unreadable() => new("A cookie holds more than plain entries of tables.");
}
