using System.Text;

namespace Kelmo;

public partial class MessageCodec
{
    public sbyte mLastInt8;
    public byte mLastUInt8;
    public short mLastInt16;
    public ushort mLastUInt16;

    /// <summary>One host value for each letter of the format; null for a text field without width.</summary>
    public object?[]? UnpackValues(string format)
    {
        var values = new object?[format.Count(char.IsAsciiLetter)];
        var fields = new MessageFormat(Encoding.Latin1.GetBytes(format));
        for (var i = 0; fields.MoveNext(); i++)
            values[i] = UnpackValue(fields.Letter, fields.Width);
        EndOf(fields);
        return fields.IsMalformed ? null : values;
    }

    public sbyte ReadInt8() => Read<sbyte>();

    public byte ReadUInt8() => Read<byte>();

    public short ReadInt16() => Read<short>();

    public ushort ReadUInt16() => Read<ushort>();

    public int ReadInt32() => Read<int>();

    public uint ReadUInt32() => Read<uint>();

    public long ReadInt64() => Read<long>();

    public ulong ReadUInt64() => Read<ulong>();

    public float ReadFloat() => Read<float>();

    public double ReadDouble() => Read<double>();

    /// <summary>Keeps the zero bytes that fill the field.</summary>
    public string ReadString(int width)
    {
        var reader = new MessageReader(mRecvBuffer, mReadPos);
        var text = Encoding.UTF8.GetString(reader.ReadBytes(width));
        mReadPos = reader.Position;
        return text;
    }

    /// <summary>The next number, which small integers leave behind in the variable of their type.</summary>
    internal double UnpackNumber(char letter) => letter switch
    {
        'C' => mLastUInt8 = ReadUInt8(),
        'c' => mLastInt8 = ReadInt8(),
        'H' => mLastUInt16 = ReadUInt16(),
        'h' => mLastInt16 = ReadInt16(),
        _ => ReadNumber(letter),
    };

    /// <summary>The next number as scripts get it; 64-bit integers lose what a double cannot hold.</summary>
    internal double ReadNumber(char letter) => letter switch
    {
        'C' => ReadUInt8(),
        'c' => ReadInt8(),
        'H' => ReadUInt16(),
        'h' => ReadInt16(),
        'I' => ReadUInt32(),
        'i' => ReadInt32(),
        'L' => ReadUInt64(),
        'l' => ReadInt64(),
        'f' => ReadFloat(),
        'd' => ReadDouble(),
        _ => throw new ArgumentOutOfRangeException(nameof(letter)),
    };

    /// <summary>The field's bytes up to the first zero, valid until the next message.</summary>
    internal ReadOnlySpan<byte> UnpackText(int width)
    {
        var reader = new MessageReader(mRecvBuffer, mReadPos);
        var text = reader.ReadText(width);
        mReadPos = reader.Position;
        return text;
    }

    object UnpackValue(char letter, int width) => letter switch
    {
        'C' => ReadUInt8(),
        'c' => ReadInt8(),
        'H' => ReadUInt16(),
        'h' => ReadInt16(),
        'I' => ReadUInt32(),
        'i' => ReadInt32(),
        'L' => ReadUInt64(),
        'l' => ReadInt64(),
        'f' => ReadFloat(),
        'd' => ReadDouble(),
        's' => ReadString(width),
        _ => ReadFile(),
    };

    T Read<T>()
        where T : unmanaged
    {
        var reader = new MessageReader(mRecvBuffer, mReadPos);
        var value = reader.Read<T>();
        mReadPos = reader.Position;
        return value;
    }
}
