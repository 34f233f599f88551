using System.Buffers.Binary;

namespace Kelmo;

/// <summary>
/// Builds and reads the game server's messages for scripts: a 32-bit id, then fields as a <see cref="MessageFormat"/>
/// names them, little-endian and without gaps. There is one message being built and one being read. Main thread only.
/// </summary>
public partial class MessageCodec
{
    public int mMsgId;
    public int mReadPos;
    public int mSpareA;
    public uint mSendMsgId;
    public int mWritePos;
    public int mSpareB;
    public int mSpareC;

    internal static MessageCodec Current => ClientParts.Of<MessageCodec>();

    const int BufferSize = ConnectionManager.MaxMessageLength;

    readonly byte[] cipherText = new byte[BufferSize];
    volatile bool isEncrypting;
    int receivedLength;

    /// <summary>The message that is read, from the start; scripts may put another buffer in its place.</summary>
    public byte[] mRecvBuffer { get; set => field = value ?? []; } = new byte[BufferSize];

    /// <summary>The message that is built, and zeros behind it.</summary>
    public byte[] mSendBuffer { get; set => field = value ?? []; } = new byte[BufferSize];

    public void EnableEncryption() => isEncrypting = true;

    public void DisableEncryption() => isEncrypting = false;

    public int BeginMessage(uint id)
    {
        mSendBuffer.AsSpan(0, Math.Clamp(mWritePos, 0, mSendBuffer.Length)).Clear();
        mWritePos = 0;
        mMsgId = (int)id;
        mSendMsgId = id;
        Write(id);
        return 0;
    }

    /// <summary>Says nothing about success; the message is gone from the buffer either way.</summary>
    public int Send(uint connection)
    {
        var message = new MessageWriter(mSendBuffer).Add(mWritePos);
        Send(NetClient.Current, connection, message, cipherText);
        message.Clear();
        return 0;
    }

    /// <summary>A message without fields, from any thread; the one being built is left alone.</summary>
    internal void SendBare(NetClient client, uint connection, uint id)
    {
        Span<byte> message = stackalloc byte[sizeof(uint)];
        BinaryPrimitives.WriteUInt32LittleEndian(message, id);
        Send(client, connection, message, stackalloc byte[2 * sizeof(uint)]);
    }

    /// <summary>Makes a message the one that is read; false and no change when it cannot be decrypted.</summary>
    internal bool Receive(Span<byte> message)
    {
        if (isEncrypting)
            message = message[..MessageCipher.Decrypt(message)];
        if (message.IsEmpty || Math.Max(message.Length, sizeof(int)) > mRecvBuffer.Length)
            return false;

        message.CopyTo(mRecvBuffer);
        var oldEnd = Math.Min(Math.Max(receivedLength, sizeof(int)), mRecvBuffer.Length);
        if (message.Length < oldEnd)
            mRecvBuffer.AsSpan(message.Length..oldEnd).Clear();
        receivedLength = message.Length;
        mMsgId = BinaryPrimitives.ReadInt32LittleEndian(mRecvBuffer);
        mReadPos = sizeof(int);
        return true;
    }

    void Send(NetClient client, uint connection, ReadOnlySpan<byte> message, Span<byte> encrypted)
    {
        if (isEncrypting)
            message = encrypted[..MessageCipher.Encrypt(message, encrypted)];
        client.Send(connection, message);
    }
}
