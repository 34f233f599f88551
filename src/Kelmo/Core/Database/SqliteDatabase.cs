using SQLitePCL;
using static SQLitePCL.raw;

namespace Kelmo;

/// <summary>
/// SQLite for the client's own tables. Failures are logged and give false or null, never an exception. Values travel as
/// parameters (?1, ?2 ...), never inside the text of a statement. One connection serves several threads.
/// </summary>
public static class SqliteDatabase
{
    const int OpenFlags = SQLITE_OPEN_FULLMUTEX | SQLITE_OPEN_SHAREDCACHE;
    const int BusyTimeout = 2000;
    const string AsideSuffix = ".damaged";

    // A journal left beside a new database would be played into it.
    static readonly string[] Journals = ["-journal", "-wal", "-shm"];

    // Commits survive a killed process without waiting for the disk; after a power cut the last ones may be missing.
    const string WriteAhead = "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;";

    static SqliteDatabase() => Batteries_V2.Init();

    enum Soundness
    {
        Sound,
        Damaged,
        Unreachable,
    }

    /// <summary>
    /// Opens a database in persistent storage and runs the schema, which creates what is missing. With
    /// <paramref name="replaceDamaged"/>, a damaged file is moved aside once and a new one takes its place; a file that
    /// is locked or may not be read is left alone.
    /// </summary>
    public static bool OpenOrCreate(out sqlite3? database, string name, string schema, bool replaceDamaged)
    {
        database = null;
        var path = ClientPaths.PersistentPath(name);
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            ClientLog.Info("No folder for the database {0}: {1}", path, exception.Message);
            return false;
        }

        var state = Open(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, WriteAhead + schema, out database);
        if (state == Soundness.Damaged && replaceDamaged && MoveAside(path))
            state = Open(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, WriteAhead + schema, out database);
        return state == Soundness.Sound;
    }

    /// <summary>Opens a file that exists, wherever it lies.</summary>
    public static bool OpenReadOnly(out sqlite3? database, string path)
    {
        if (File.Exists(path))
            return Open(path, SQLITE_OPEN_READONLY, "", out database) == Soundness.Sound;
        ClientLog.Warning("There is no database {0}.", path);
        database = null;
        return false;
    }

    /// <summary>True when the database reports itself sound.</summary>
    public static bool CheckIntegrity(sqlite3? database) => Check(database) == Soundness.Sound;

    /// <summary>Runs one statement to its end. Null when it failed; without result rows the table is empty.</summary>
    public static DataTable? ExecuteQuery(sqlite3? database, string statement, params object?[] values)
    {
        if (database == null)
            return null;
        var table = Run(database, statement, values, out var code);
        if (table == null)
            ClientLog.Warning("{0} in: {1}", GetErrorMessage(database, code), statement);
        return table;
    }

    /// <summary>Runs any number of statements without values; the result is SQLite's code.</summary>
    public static int Execute(sqlite3 database, string statements) => sqlite3_exec(database, statements);

    /// <summary>Gives unused space back when it has become a quarter of the file.</summary>
    public static void RunMaintenance(sqlite3? database)
    {
        var answer = ExecuteQuery(
            database,
            "SELECT freelist_count * 4 > page_count AS wasteful FROM pragma_freelist_count, pragma_page_count");
        if (answer?[0]["wasteful"] is not 1)
            return;
        ExecuteQuery(database, "VACUUM");
        ExecuteQuery(database, "PRAGMA optimize");
    }

    public static void Close(sqlite3? database)
    {
        if (database == null)
            return;
        var code = sqlite3_close(database);
        if (code != SQLITE_OK)
            ClientLog.Warning("A database did not close: code {0}.", code);
    }

    static string GetErrorMessage(sqlite3 database, int code) =>
        $"SQLite error {code} ({sqlite3_errmsg(database).utf8_to_string()})";

    static Soundness Open(string path, int access, string schema, out sqlite3? database)
    {
        var code = sqlite3_open_v2(path, out database, access | OpenFlags, null);
        var state = SoundnessOf(code);
        if (state == Soundness.Sound)
        {
            sqlite3_busy_timeout(database, BusyTimeout);
            state = Check(database);
        }

        if (state == Soundness.Sound)
        {
            code = Execute(database, schema);
            state = SoundnessOf(code);
        }

        if (state == Soundness.Sound)
            return state;
        ClientLog.Error("The database {0} is {1}: {2}", path, state, GetErrorMessage(database, code));
        Close(database);
        database = null;
        return state;
    }

    static Soundness Check(sqlite3? database)
    {
        if (database == null)
            return Soundness.Unreachable;
        var answer = Run(database, "PRAGMA integrity_check(1)", [], out var code);
        return answer == null ? SoundnessOf(code)
            : answer.Rows.Count > 0 && answer[0]["integrity_check"] is "ok" ? Soundness.Sound
            : Soundness.Damaged;
    }

    static Soundness SoundnessOf(int code) => (code & 0xFF) switch
    {
        SQLITE_OK => Soundness.Sound,
        SQLITE_CORRUPT or SQLITE_NOTADB => Soundness.Damaged,
        _ => Soundness.Unreachable,
    };

    static bool MoveAside(string path)
    {
        try
        {
            foreach (var journal in Journals)
                MoveOver(path + journal, path + AsideSuffix + journal);
            MoveOver(path, path + AsideSuffix);
            ClientLog.Info("It was moved aside.");
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            ClientLog.Error("It could not be moved aside: {0}", exception.Message);
            return Delete(path);
        }
    }

    static bool Delete(string path)
    {
        try
        {
            foreach (var journal in Journals)
                File.Delete(path + journal);
            File.Delete(path);
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            ClientLog.Error("It could not be deleted: {0}", exception.Message);
            return false;
        }
    }

    static void MoveOver(string path, string target)
    {
        File.Delete(target);
        if (File.Exists(path))
            File.Move(path, target);
    }

    static DataTable? Run(sqlite3 database, string statement, object?[] values, out int code)
    {
        code = sqlite3_prepare_v2(database, statement, out var prepared);
        if (code != SQLITE_OK || prepared == null)
            return null;
        using (prepared)
        {
            for (var i = 0; i < values.Length; i++)
            {
                code = Bind(prepared, i + 1, values[i]);
                if (code != SQLITE_OK)
                    return null;
            }

            var names = new string[sqlite3_column_count(prepared)];
            for (var i = 0; i < names.Length; i++)
                names[i] = sqlite3_column_name(prepared, i).utf8_to_string();
            var table = new DataTable(names);
            while ((code = sqlite3_step(prepared)) == SQLITE_ROW)
                table.Rows.Add(new DataRow(table, ReadRow(prepared, names.Length)));
            return code == SQLITE_DONE ? table : null;
        }
    }

    static int Bind(sqlite3_stmt prepared, int index, object? value) => value switch
    {
        null => sqlite3_bind_null(prepared, index),
        string text => sqlite3_bind_text(prepared, index, text),
        byte[] bytes => sqlite3_bind_blob(prepared, index, bytes),
        double or float => sqlite3_bind_double(prepared, index, Convert.ToDouble(value)),
        _ => sqlite3_bind_int64(prepared, index, Convert.ToInt64(value)),
    };

    static object?[] ReadRow(sqlite3_stmt prepared, int count)
    {
        var row = new object?[count];
        for (var i = 0; i < count; i++)
        {
            row[i] = sqlite3_column_type(prepared, i) switch
            {
                SQLITE_INTEGER => sqlite3_column_int(prepared, i),
                SQLITE_FLOAT => sqlite3_column_double(prepared, i),
                SQLITE_TEXT => sqlite3_column_text(prepared, i).utf8_to_string(),
                SQLITE_BLOB => sqlite3_column_blob(prepared, i).ToArray(),
                _ => null,
            };
        }

        return row;
    }
}
