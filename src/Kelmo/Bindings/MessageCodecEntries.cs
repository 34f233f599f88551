/*
 * Gives scripts their way into MessageCodec.Current: an entry takes a Lua state, reads its
 * arguments from the stack slots counted from 1, and returns how many results it leaves there.
 * Packing and reading act on that one shared codec, so the order of a script's calls is the order
 * in which the codec meets the fields. Single numbers go through PackNumber and ReadNumber with a
 * format letter, while PackFromLua and UnpackToLua walk a whole format by means of MessageFormat.
 * Wrong argument counts are logged, but a value of the wrong type can still end in an exception.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// The message codec for scripts. Its functions are older than the generated ones and more forgiving: a wrong number of
/// arguments is logged, and the call goes on with what is there. Messages cross without passing through host objects.
/// </summary>
static class MessageCodecEntries
{
    const int ErrorLevel = 1;

    public static int BeginMessage(nint L)
    {
        ScriptHost.ExpectArgCount(L, 1);
        return Push(L, MessageCodec.Current.BeginMessage(Maths.ToUInt32(LuaStackOps.ToNumber(L, 1))));
    }

    public static int Send(nint L)
    {
        ScriptHost.ExpectArgCount(L, 1);
        return Push(L, MessageCodec.Current.Send(Maths.ToUInt32(LuaStackOps.ToNumber(L, 1))));
    }

    public static int EnableEncryption(nint L)
    {
        ScriptHost.ExpectArgCount(L, 0);
        MessageCodec.Current.EnableEncryption();
        return 0;
    }

    public static int DisableEncryption(nint L)
    {
        ScriptHost.ExpectArgCount(L, 0);
        MessageCodec.Current.DisableEncryption();
        return 0;
    }

    public static int SetFileDirectory(nint L)
    {
        ScriptHost.ExpectArgCount(L, 1);
        // A missing text becomes an empty directory, so the codec gets no null here.
        MessageCodec.Current.SetFileDirectory(ScriptHost.ValueToString(L, 1) ?? "");
        return 0;
    }

    public static int SetFileSuffix(nint L)
    {
        ScriptHost.ExpectArgCount(L, 1);
        // Unlike in SetFileDirectory, a null text reaches the codec unchanged.
        MessageCodec.Current.SetFileSuffix(ScriptHost.ValueToString(L, 1));
        return 0;
    }

    public static int StaticReturnOne(nint L)
    {
        ScriptHost.ExpectArgCount(L, 0);
        return Push(L, MessageCodec.Current.StaticReturnOne());
    }

    /// <summary>
    /// Slot 1 holds the format and the slots from 2 on hold the values, which are gathered as host
    /// objects; PackFromLua does without that step. The count is not checked, because it depends on
    /// the format.
    /// </summary>
    public static int PackValues(nint L) =>
        Push(L, MessageCodec.Current.PackValues(ScriptHost.ValueToString(L, 1) ?? "", LuaStackOps.CheckTail<object?>(L, 2)));

    /// <summary>
    /// Packs the fields of the format in slot 1 with the values from slot 2 on: for the letters i,
    /// s and F they come from slots 2, 3 and 4. The script gets the result of EndOf.
    /// </summary>
    public static int PackFromLua(nint L)
    {
        var fields = new MessageFormat(LuaStackOps.BytesOf(L, 1));
        var last = LuaStackOps.Count(L);
        // The slot is tested before MoveNext, so the format does not advance to a field that has
        // no value. With two fields and one value, slot 2 is packed, slot 3 ends the loop, and
        // EndOf receives the format still standing on its first field. Values beyond the last
        // field are ignored.
        for (var slot = 2; slot <= last && fields.MoveNext(); slot++)
        {
            switch (fields.Letter)
            {
                case 's':
                    MessageCodec.Current.PackCutText(CheckText(L, slot), fields.Width);
                    break;
                case 'F':
                    MessageCodec.Current.PackFile(LuaStackOps.CheckString(L, slot), isRequired: false);
                    break;
                default:
                    MessageCodec.Current.PackNumber(fields.Letter, LuaStackOps.ToNumber(L, slot));
                    break;
            }
        }

        return Push(L, MessageCodec.Current.EndOf(fields));
    }

    /// <summary>
    /// Integer letters are lower case for signed and upper case for unsigned types, and f and d
    /// stand for the floating-point ones. The Read entries use the same letters, so change both
    /// sides together.
    /// </summary>
    public static int PackLuaInt8(nint L) => PackNumber(L, 'c');

    public static int PackLuaUInt8(nint L) => PackNumber(L, 'C');

    public static int PackLuaInt16(nint L) => PackNumber(L, 'h');

    public static int PackLuaUInt16(nint L) => PackNumber(L, 'H');

    public static int PackLuaInt32(nint L) => PackNumber(L, 'i');

    public static int PackLuaUInt32(nint L) => PackNumber(L, 'I');

    public static int PackLuaInt64(nint L) => PackNumber(L, 'l');

    public static int PackLuaUInt64(nint L) => PackNumber(L, 'L');

    public static int PackLuaFloat(nint L) => PackNumber(L, 'f');

    public static int PackLuaDouble(nint L) => PackNumber(L, 'd');

    /// <summary>Answers 0, and writes nothing, for a text longer than its field.</summary>
    public static int PackLuaString(nint L)
    {
        ScriptHost.ExpectArgCount(L, 2);
        // CheckText comes first, so a value that is no string throws before anything is packed.
        // Slot 2 is the width of the field.
        var isWritten = MessageCodec.Current.PackText(CheckText(L, 1), Maths.ToInt32(LuaStackOps.ToNumber(L, 2)));
        return Push(L, isWritten ? 1 : 0);
    }

    public static int PackLuaFile(nint L)
    {
        ScriptHost.ExpectArgCount(L, 1);
        MessageCodec.Current.PackFile(LuaStackOps.CheckString(L, 1), isRequired: false);
        // This 0 is a constant and does not tell how the packing went.
        return Push(L, 0);
    }

    public static int UnpackValues(nint L)
    {
        ScriptHost.ExpectArgCount(L, 1);
        return LuaStackOps.PushArrayAndCount(L, MessageCodec.Current.UnpackValues(ScriptHost.ValueToString(L, 1) ?? ""));
    }

    public static int UnpackToLua(nint L)
    {
        ScriptHost.ExpectArgCount(L, 1);
        var format = LuaStackOps.BytesOf(L, 1);
        // A field leaves one value on the stack, so the length of the format is room enough as
        // long as a field takes at least one byte of it: three letters give at most three values.
        LuaStackOps.Reserve(L, format.Length);
        var fields = new MessageFormat(format);
        var count = 0;
        // The count goes up after a value has been pushed, so it equals the number of results; an
        // empty format gives 0.
        for (; fields.MoveNext(); count++)
        {
            switch (fields.Letter)
            {
                case 's':
                    LuaStackOps.PushBytes(L, MessageCodec.Current.UnpackText(fields.Width));
                    break;
                case 'F':
                    LuaStackOps.PushString(L, MessageCodec.Current.ReadFile());
                    break;
                default:
                    LuaStackOps.PushNumber(L, MessageCodec.Current.UnpackNumber(fields.Letter));
                    break;
            }
        }

        // The codec is told where the format ended, but the result is not passed to the script as
        // it is in PackFromLua.
        MessageCodec.Current.EndOf(fields);
        return count;
    }

    public static int ReadInt8(nint L) => ReadNumber(L, 'c');

    public static int ReadUInt8(nint L) => ReadNumber(L, 'C');

    public static int ReadInt16(nint L) => ReadNumber(L, 'h');

    public static int ReadUInt16(nint L) => ReadNumber(L, 'H');

    public static int ReadInt32(nint L) => ReadNumber(L, 'i');

    public static int ReadUInt32(nint L) => ReadNumber(L, 'I');

    public static int ReadInt64(nint L) => ReadNumber(L, 'l');

    public static int ReadUInt64(nint L) => ReadNumber(L, 'L');

    public static int ReadFloat(nint L) => ReadNumber(L, 'f');

    public static int ReadDouble(nint L) => ReadNumber(L, 'd');

    /// <summary>
    /// One argument asks for the text itself. With two, the text is unpacked, nothing is returned,
    /// and the first argument is not looked at.
    /// </summary>
    public static int ReadString(nint L)
    {
        var count = LuaStackOps.Count(L);
        if (count is not (1 or 2))
            return WrongCount(nameof(ReadString), count);
        // The width is the last argument in both forms, so the count doubles as its slot: 1 in the
        // short form, 2 in the long one.
        var width = Maths.ToInt32(LuaStackOps.ToNumber(L, count));
        if (count == 2)
        {
            MessageCodec.Current.UnpackText(width);
            return 0;
        }

        LuaStackOps.PushString(L, MessageCodec.Current.ReadString(width));
        return 1;
    }

    public static int ReadFile(nint L)
    {
        ScriptHost.ExpectArgCount(L, 0);
        LuaStackOps.PushString(L, MessageCodec.Current.ReadFile());
        return 1;
    }

    /// <summary>
    /// Returns 1 for the one value pushed, so that an entry can end by returning this call.
    /// </summary>
    static int Push(nint L, int result)
    {
        LuaStackOps.PushNumber(L, result);
        return 1;
    }

    /// <summary>
    /// Shared by the one-number packers, which always answer 1. The letter goes into the
    /// expected-count message, since the method does not know which entry called it.
    /// </summary>
    static int PackNumber(nint L, char letter)
    {
        ScriptHost.ExpectArgCount(L, 1, $"PackLua '{letter}'");
        MessageCodec.Current.PackNumber(letter, LuaStackOps.ToNumber(L, 1));
        return Push(L, 1);
    }

    // The form with an argument, once the number of a Lua state, only takes note of the field.
    static int ReadNumber(nint L, char letter)
    {
        var count = LuaStackOps.Count(L);
        switch (count)
        {
            case 0:
                LuaStackOps.PushNumber(L, MessageCodec.Current.ReadNumber(letter));
                return 1;
            case 1:
                MessageCodec.Current.UnpackNumber(letter);
                return 0;
            // The codec has not been touched at this point, so a wrong call does not use up a
            // field.
            default:
                return WrongCount($"Read '{letter}'", count);
        }
    }

    /// <summary>
    /// Returns 0 as the number of results, so the script receives nothing from the call.
    /// </summary>
    static int WrongCount(string entry, int count)
    {
        ScriptLog.Log(ErrorLevel, $"MessageCodec: {entry} has no form for {count} arguments");
        return 0;
    }

    /// <summary>
    /// Takes only a real string. A number, which Lua would readily turn into text, throws instead.
    /// </summary>
    static ReadOnlySpan<byte> CheckText(nint L, int slot) => LuaStackOps.TypeAt(L, slot) == LuaType.String
        ? LuaStackOps.BytesOf(L, slot)
        : throw LuaStackOps.WrongType(L, slot, "string");
}
