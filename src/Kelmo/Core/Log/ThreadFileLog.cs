namespace Kelmo;

/// <summary>A log file for one worker thread, with the line format of the client log.</summary>
public sealed class ThreadFileLog
{
    readonly string date = LogLine.DateOf(DateTime.Now);
    LogFile? file;

    /// <summary>Keeps the last run's file of that name as a copy. The level is not used.</summary>
    public void Open(int level, string fileName)
    {
        var folder = ClientPaths.PersistentPath("");
        var path = PathGuard.Combine(folder, fileName);
        LogFile.Keep(path, PathGuard.Combine(folder, "last_" + fileName));
        file = new LogFile(path);
    }

    public void Info(string format, params object?[] arguments) => Write((int)LogLevel.LL_INFO, format, arguments);

    public void Write(int level, string format, params object?[] arguments)
    {
        var message = LogLine.Expand(format, arguments);
        if (level == (int)LogLevel.LL_ERROR)
            ClientLog.ReportError("Client", message);
        if (level <= (int)LogLevel.LL_DEBUG)
            file?.WriteLine(LogLine.Compose(date, level, message));
    }

    /// <summary>Later lines are dropped.</summary>
    public void Close()
    {
        file?.Close();
        file = null;
    }
}
