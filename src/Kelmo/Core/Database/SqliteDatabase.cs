using Microsoft.Data.Sqlite;

namespace Kelmo;

/// <summary>
/// SQLite for the client's own tables. Failures are logged and give false or null, never an exception. Values travel as
/// parameters (?1, ?2 ...), never inside the text of a statement. One connection serves several threads.
/// </summary>
public static class SqliteDatabase
{
    const int Busy = 5, Damaged = 11, NoDatabase = 26;

    /// <summary>An extended code: the disk cannot read the file. Full disks and missing rights have others.</summary>
    const int Unreadable = 8458;

    const int BusySeconds = 2;
    const string AsideSuffix = ".damaged";

    // A journal left beside a new database would be played into it.
    static readonly string[] Journals = ["-journal", "-wal", "-shm"];

    // Commits survive a killed process without waiting for the disk; after a power cut the last ones may be missing.
    const string WriteAhead = "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;";

    static SqliteDatabase() => SQLitePCL.Batteries_V2.Init();

    /// <summary>
    /// Opens a database in persistent storage and runs the schema, which creates what is missing. With
    /// <paramref name="replaceDamaged"/>, a damaged file is moved aside once and a new one takes its place; a file that
    /// is locked or may not be read is left alone.
    /// </summary>
    public static bool OpenOrCreate(out SqliteConnection? database, string name, string schema, bool replaceDamaged)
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

        database = Open(path, SqliteOpenMode.ReadWriteCreate, WriteAhead + schema, out var isDamaged);
        if (isDamaged && replaceDamaged && MoveAside(path))
            database = Open(path, SqliteOpenMode.ReadWriteCreate, WriteAhead + schema, out _);
        return database != null;
    }

    /// <summary>Opens a file that exists, wherever it lies.</summary>
    public static bool OpenReadOnly(out SqliteConnection? database, string path)
    {
        database = null;
        if (File.Exists(path))
            database = Open(path, SqliteOpenMode.ReadOnly, "SELECT 1", out _);
        else
            ClientLog.Warning("There is no database {0}.", path);
        return database != null;
    }

    /// <summary>True when the database reports itself sound.</summary>
    public static bool CheckIntegrity(SqliteConnection? database) =>
        ExecuteQuery(database, "PRAGMA integrity_check(1)") is { Rows: [var answer, ..] } && answer["integrity_check"] is "ok";

    /// <summary>Runs one statement to its end. Null when it failed; without result rows the table is empty.</summary>
    public static DataTable? ExecuteQuery(SqliteConnection? database, string statement, params object?[] values) =>
        Read(database, statement, values, static rows =>
        {
            var table = new DataTable([.. Enumerable.Range(0, rows.FieldCount).Select(rows.GetName)]);
            while (rows.Read())
                table.Rows.Add(new DataRow(table, ReadRow(rows)));
            return table;
        });

    /// <summary>The same, with the rows as they come. Null when the statement failed.</summary>
    internal static T? Read<T>(
        SqliteConnection? database, string statement, object?[] values, Func<SqliteDataReader, T> read) where T : class
    {
        if (database == null)
            return null;
        if (string.IsNullOrWhiteSpace(statement))
        {
            ClientLog.Warning("There is no statement to run.");
            return null;
        }

        try
        {
            lock (database)
            {
                using var command = database.CreateCommand();
                command.CommandText = statement;
                for (var i = 0; i < values.Length; i++)
                    command.Parameters.AddWithValue($"?{i + 1}", values[i] ?? DBNull.Value);
                using var rows = command.ExecuteReader();
                return read(rows);
            }
        }
        catch (Exception exception) when (exception is SqliteException or InvalidOperationException)
        {
            ClientLog.Warning("{0} in: {1}", exception.Message, statement);
            return null;
        }
    }

    /// <summary>Runs any number of statements without values; the result is SQLite's code.</summary>
    public static int Execute(SqliteConnection database, string statements)
    {
        try
        {
            lock (database)
                Run(database, statements);
            return 0;
        }
        catch (SqliteException exception)
        {
            return exception.SqliteErrorCode;
        }
    }

    /// <summary>Gives unused space back when it has become a quarter of the file.</summary>
    public static void RunMaintenance(SqliteConnection? database)
    {
        var answer = ExecuteQuery(
            database,
            "SELECT freelist_count * 4 > page_count AS wasteful FROM pragma_freelist_count, pragma_page_count");
        if (answer?[0]["wasteful"] is not 1)
            return;
        ExecuteQuery(database, "VACUUM");
        ExecuteQuery(database, "PRAGMA optimize");
    }

    public static void Close(SqliteConnection? database) => database?.Dispose();

    /// <param name="isAlone">Nobody else looks into the file. Whoever does so already keeps no game from starting.</param>
    static SqliteConnection? Open(string path, SqliteOpenMode mode, string schema, out bool isDamaged, bool isAlone = true)
    {
        isDamaged = false;
        var database = new SqliteConnection(new SqliteConnectionStringBuilder
        {
            DataSource = path, Mode = mode, DefaultTimeout = BusySeconds, Pooling = false,
        }.ToString());
        try
        {
            database.Open();

            // Else an index would be mapped into memory at the first look, and whoever shortens that file ends the program.
            if (isAlone && mode != SqliteOpenMode.ReadOnly)
                Run(database, "PRAGMA locking_mode = EXCLUSIVE");
            if (Run(database, "PRAGMA integrity_check(1)") is not "ok")
                throw new SqliteException("It contradicts itself", Damaged);
            Run(database, schema);
            return database;
        }
        catch (SqliteException exception) when (isAlone && exception.SqliteErrorCode == Busy)
        {
            database.Dispose();
            return Open(path, mode, schema, out isDamaged, isAlone: false);
        }
        catch (SqliteException exception)
        {
            isDamaged = exception.SqliteErrorCode is Damaged or NoDatabase || exception.SqliteExtendedErrorCode == Unreadable;
            ClientLog.Error("The database {0} is {1}: {2}", path, isDamaged ? "damaged" : "out of reach", exception.Message);
            database.Dispose();
            return null;
        }
    }

    /// <summary>The first value of the first row, if there is one.</summary>
    static object? Run(SqliteConnection database, string statements)
    {
        using var command = database.CreateCommand();
        command.CommandText = statements;
        using var rows = command.ExecuteReader();
        var first = rows.Read() ? rows.GetValue(0) : null;

        // What follows the first rows also runs when the reader closes, but then nobody hears of its failures.
        while (rows.NextResult())
        {
        }

        return first;
    }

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

    static object?[] ReadRow(SqliteDataReader rows)
    {
        var row = new object?[rows.FieldCount];
        for (var i = 0; i < row.Length; i++)
            row[i] = rows.GetValue(i) switch
            {
                long number => unchecked((int)number),
                DBNull => null,
                var value => value,
            };
        return row;
    }
}
