/*
 * Times three rounds of opening a file index, reading it whole and writing 1,000 rows to it. Run
 * fills a database in a temporary folder and closes it, so that each round starts from a closed
 * file. Timed prints how long a piece of work took and passes on its result, which is how the
 * connection and the row count get out.
 */
using System.Diagnostics;
using Microsoft.Data.Sqlite;

namespace Kelmo.Benchmarks;

/// <summary>
/// A database of 100,000 files, as the resource index keeps them: opened, read whole, written row by row.
/// </summary>
public static class CoreDatabase
{
    /// <summary>
    /// The primary key on path is what makes INSERT OR REPLACE overwrite a row instead of adding a
    /// second one.
    /// </summary>
    const string Schema = "CREATE TABLE IF NOT EXISTS files (path TEXT PRIMARY KEY, version INTEGER, md5 TEXT)";

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("kelmo-database-");
        ClientPaths.PersistentRoot = folder.FullName;
        var database = Open();
        // The recursive query counts from 1 to 100,000 inside SQLite, so one statement makes all
        // rows. Row 7 is '/res/model/part/7.ab' with version 7.
        SqliteDatabase.ExecuteQuery(
            database,
            "WITH n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100000) "
            + "INSERT INTO files SELECT '/res/model/part/' || i || '.ab', i, '0123456789abcdef0123456789abcdef' FROM n");
        SqliteDatabase.Close(database);
        for (var run = 0; run < 3; run++)
        {
            database = Timed("opened and checked", Open);
            var rows = Timed("read", () => SqliteDatabase.ExecuteQuery(database, "SELECT * FROM files")!.Rows.Count);
            Timed("1,000 rows written", () =>
            {
                // The paths /0 to /999 are new in the first round and replaced in the later ones.
                // The first read therefore finds 100,000 rows, the others 101,000.
                for (var i = 0; i < 1000; i++)
                {
                    SqliteDatabase.ExecuteQuery(
                        database, "INSERT OR REPLACE INTO files VALUES (?1, ?2, ?3)", $"/{i}", i, "md5");
                }

                // Timed needs a result to return; nothing uses this one.
                return rows;
            });
            SqliteDatabase.Close(database);
        }

        folder.Delete(recursive: true);
    }

    static SqliteConnection? Open()
    {
        SqliteDatabase.OpenOrCreate(out var database, "index.db", Schema, replaceDamaged: true);
        return database;
    }

    static T Timed<T>(string name, Func<T> work)
    {
        var watch = Stopwatch.StartNew();
        var result = work();
        Console.WriteLine($"{name}: {watch.Elapsed.TotalMilliseconds:f1} ms");
        return result;
    }
}
