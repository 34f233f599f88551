namespace Kelmo;

/// <summary>Files travel as a 32-bit length and their bytes; they stay in persistent storage on either side.</summary>
public partial class MessageCodec
{
    /// <summary>Where received files are saved; empty for the root of persistent storage.</summary>
    public string? mFileDir = "";

    /// <summary>Ends the names of received files.</summary>
    public string? mFileSuffix = ".dat";

    long lastFileTime;

    public void SetFileDirectory(string name) =>
        mFileDir = Directory.CreateDirectory(ClientPaths.PersistentPath(name)).FullName;

    public void SetFileSuffix(string? text) => mFileSuffix = text;

    /// <summary>Appends nothing for an empty name, and no bytes for a file that is missing but not required.</summary>
    internal void PackFile(string? name, bool isRequired)
    {
        if (name == "")
            return;
        var path = ClientPaths.PersistentPath(name ?? "");
        if (!isRequired && !File.Exists(path))
        {
            Write(0);
            return;
        }

        using var file = File.OpenHandle(path);
        var start = mWritePos;
        try
        {
            var length = (int)Math.Min(RandomAccess.GetLength(file), int.MaxValue);
            Write(length);
            var writer = new MessageWriter(mSendBuffer, mWritePos);
            var content = writer.Add(length);
            for (var read = 0; read < length;)
            {
                var count = RandomAccess.Read(file, content[read..], read);
                read += count > 0 ? count : throw new EndOfStreamException("The file became shorter.");
            }

            mWritePos = writer.Position;
        }
        catch
        {
            mWritePos = start;
            throw;
        }
    }

    /// <summary>Saves a received file under a name of its own, which is given also when saving failed.</summary>
    public string ReadFile()
    {
        var reader = new MessageReader(mRecvBuffer, mReadPos);
        var content = reader.ReadBytes(reader.Read<int>());
        mReadPos = reader.Position;

        // Never the same twice, also when one message holds several files.
        var microseconds = (DateTime.UtcNow - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMicrosecond;
        lastFileTime = Math.Max(lastFileTime + 1, microseconds);
        var name = lastFileTime + mFileSuffix;
        var folder = Path.GetFullPath(Path.Combine(ClientPaths.PersistentRoot, mFileDir ?? ""));
        var path = Path.GetRelativePath(ClientPaths.PersistentRoot, folder);
        if (!PathGuard.StaysInside(path) || !PathGuard.IsFileName(name))
            throw new InvalidDataException("Received files are saved in persistent storage only.");

        try
        {
            FileHelper.WriteBytes(content.ToArray(), Path.Combine(folder, name));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            ClientLog.Info("The received file {0} could not be saved: {1}", name, e.Message);
        }

        return name;
    }
}
