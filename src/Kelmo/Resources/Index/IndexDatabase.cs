using Microsoft.Data.Sqlite;

namespace Kelmo;

/// <summary>
/// The part of the resource index that outlives the run. Any thread may write; while closed, nothing happens.
/// </summary>
internal sealed class IndexDatabase
{
    const string Name = "resources.db";

    const string Schema = """
        CREATE TABLE IF NOT EXISTS numbers (name TEXT PRIMARY KEY, value INTEGER) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS files (path TEXT PRIMARY KEY, version INTEGER, md5 TEXT) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS unpacked (path TEXT PRIMARY KEY, md5 TEXT) WITHOUT ROWID;
        """;

    readonly Lock gate = new();
    SqliteConnection? database;

    public bool IsOpen => database != null;

    /// <summary>
    /// Writers of other threads wait meanwhile, so that nothing is lost. False, after a line in the log, when it
    /// failed.
    /// </summary>
    public bool Reopen(bool maintain)
    {
        lock (gate)
        {
            Close();
            if (SqliteDatabase.OpenOrCreate(out database, Name, Schema, replaceDamaged: true) && maintain)
                SqliteDatabase.RunMaintenance(database);
            return IsOpen;
        }
    }

    public void Close()
    {
        lock (gate)
        {
            SqliteDatabase.Close(database);
            database = null;
        }
    }

    /// <summary>The next one begins empty.</summary>
    public void Delete()
    {
        Close();
        foreach (var suffix in (string[])["", "-wal", "-shm"])
            FileHelper.Delete(ClientPaths.PersistentPath(Name + suffix));
    }

    public int ReadNumber(string name) => Read("SELECT value FROM numbers WHERE name = ?1", name) as int? ?? 0;

    /// <summary>False when it failed, as on a full disk.</summary>
    public bool WriteNumber(string name, int value) =>
        Change("INSERT OR REPLACE INTO numbers VALUES (?1, ?2)", name, value);

    public string? ReadUnpacked(string path) => Read("SELECT md5 AS value FROM unpacked WHERE path = ?1", path) as string;

    public void WriteUnpacked(string path, string md5) => Change("INSERT OR REPLACE INTO unpacked VALUES (?1, ?2)", path, md5);

    /// <summary>False when it failed.</summary>
    public bool WriteFile(string path, ResourceEntry file) =>
        Change("INSERT OR REPLACE INTO files VALUES (?1, ?2, ?3)", path, file.Version, file.Md5);

    /// <summary>False when it failed.</summary>
    public bool RemoveAllFiles() => Change("DELETE FROM files");

    /// <summary>False when it failed.</summary>
    public bool RemoveFile(string path) => Change("DELETE FROM files WHERE path = ?1", path);

    /// <summary>Row by row: a table in between would take as long again. Null when the rows cannot be read.</summary>
    public Dictionary<string, ResourceEntry>? ReadFiles()
    {
        lock (gate)
            return SqliteDatabase.Read(database, "SELECT path, version, md5 FROM files", [], static rows =>
            {
                var files = new Dictionary<string, ResourceEntry>(StringComparer.Ordinal);
                while (rows.Read())
                    files[rows.GetString(0)] = new ResourceEntry(rows.GetInt32(1), rows.GetString(2));
                return files;
            });
    }

    object? Read(string statement, string name) =>
        Run(statement, name) is { Rows: [var row, ..] } ? row["value"] : null;

    bool Change(string statement, params object?[] values) => Run(statement, values) != null || !IsOpen;

    DataTable? Run(string statement, params object?[] values)
    {
        lock (gate)
            return SqliteDatabase.ExecuteQuery(database, statement, values);
    }
}
