using System.Text;
using Kelmo.Engine;

namespace Kelmo;

public partial class MessageCodec
{
    /// <summary>
    /// Appends host values, rounded and checked against the range of their fields. One that fails is left out.
    /// Gives the number of format characters used, 0 for a text field without width.
    /// </summary>
    public int PackValues(string format, params object?[] values)
    {
        var fields = new MessageFormat(Encoding.Latin1.GetBytes(format));
        for (var i = 0; i < values.Length && fields.MoveNext(); i++)
        {
            try
            {
                PackValue(fields.Letter, fields.Width, values[i]);
            }
            catch (Exception e) when (e is not OutOfMemoryException)
            {
                // Neither the value nor the error's text, which may quote it: it can be a password.
                var kind = values[i] is string text ? $"text of {text.Length} characters" : values[i]?.GetType().Name;
                ClientLog.Error("Message {0}: value {1} ({2}) left out: {3}", mSendMsgId, i, kind, e.GetType().Name);
            }
        }

        return EndOf(fields);
    }

    internal int EndOf(MessageFormat fields)
    {
        if (!fields.IsMalformed)
            return fields.Position;
        ClientLog.Info("Message {0}: a text field has no width.", mMsgId);
        return 0;
    }

    /// <summary>Appends a script's number: cut to an integer, of which the field keeps the low bits.</summary>
    internal void PackNumber(char letter, double value)
    {
        switch (letter)
        {
            case 'C':
                Write(Maths.ToByte(value));
                break;
            case 'c':
                Write(Maths.ToSByte(value));
                break;
            case 'H':
                Write(Maths.ToUInt16(value));
                break;
            case 'h':
                Write(Maths.ToInt16(value));
                break;
            case 'I':
                Write(Maths.ToUInt32(value));
                break;
            case 'i':
                Write(Maths.ToInt32(value));
                break;
            case 'L':
                Write(value < 0 ? (ulong)ToInt64(value) : (ulong)value);
                break;
            case 'l':
                Write(ToInt64(value));
                break;
            case 'f':
                Write((float)value);
                break;
            case 'd':
                Write(value);
                break;
        }
    }

    /// <summary>False, and nothing written, when the text is longer than its field.</summary>
    internal bool PackText(ReadOnlySpan<byte> text, int width)
    {
        var writer = new MessageWriter(mSendBuffer, mWritePos);
        var isWritten = writer.WriteText(text, width);
        mWritePos = writer.Position;
        return isWritten;
    }

    /// <summary>Cuts a text that is too long between two characters: the fields after it keep their places.</summary>
    internal void PackCutText(ReadOnlySpan<byte> text, int width)
    {
        if (PackText(text, width))
            return;
        ClientLog.Warning("Message {0}: a text of {1} bytes cut to {2}.", mSendMsgId, text.Length, width);
        var end = width;
        while (end > 0 && (text[end] & 0xC0) == 0x80)
            end--;
        PackText(text[..end], width);
    }

    void PackValue(char letter, int width, object? value)
    {
        switch (letter)
        {
            case 'C':
                Write(Convert.ToByte(value));
                break;
            case 'c':
                Write(Convert.ToSByte(value));
                break;
            case 'H':
                Write(Convert.ToUInt16(value));
                break;
            case 'h':
                Write(Convert.ToInt16(value));
                break;
            case 'I':
                Write(Convert.ToUInt32(value));
                break;
            case 'i':
                Write(Convert.ToInt32(value));
                break;
            case 'L':
                Write(Convert.ToUInt64(value));
                break;
            case 'l':
                Write(Convert.ToInt64(value));
                break;
            case 'f':
                Write(Convert.ToSingle(value));
                break;
            case 'd':
                Write(Convert.ToDouble(value));
                break;
            case 's':
                PackCutText(Encoding.UTF8.GetBytes((string)value!), width);
                break;
            case 'F':
                PackFile(Convert.ToString(value), isRequired: true);
                break;
        }
    }

    void Write<T>(T value)
        where T : unmanaged
    {
        var writer = new MessageWriter(mSendBuffer, mWritePos);
        writer.Write(value);
        mWritePos = writer.Position;
    }

    long ToInt64(double value) => double.IsPositiveInfinity(value) ? long.MinValue : (long)value;
}
