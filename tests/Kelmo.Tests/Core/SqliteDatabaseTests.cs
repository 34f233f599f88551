/*
 * Tests SqliteDatabase on real files in a temporary folder. Open goes through OpenOrCreate, which
 * creates the table if needed and, when allowed, moves a damaged file aside and starts afresh; the
 * tests then run statements through ExecuteQuery and read the returned table. They separate what
 * counts as damage from what does not, such as a lock held by another connection or an empty file.
 * They also fix how values are converted and that failures come back as null or false.
 */
using Microsoft.Data.Sqlite;

namespace Kelmo.Tests;

public sealed class SqliteDatabaseTests : IDisposable
{
    const string Schema = "CREATE TABLE IF NOT EXISTS files (path TEXT PRIMARY KEY, version INTEGER)";

    readonly TemporaryFolder folder = new();

    /// <summary>
    /// Relative paths such as "db/index.db" are resolved against this root, so it must be set
    /// before a test opens a database.
    /// </summary>
    public SqliteDatabaseTests() => ClientPaths.PersistentRoot = folder.Root;

    public void Dispose() => folder.Dispose();

    string Database => folder["db/index.db"];

    /// <summary>
    /// Gives null when opening fails, and checks on the way that the returned flag and the database
    /// agree.
    /// </summary>
    static SqliteConnection? Open(bool replaceDamaged = true)
    {
        var opened = SqliteDatabase.OpenOrCreate(out var database, "db/index.db", Schema, replaceDamaged);
        Assert.Equal(opened, database != null);
        return database;
    }

    static int Count(SqliteConnection? database) =>
        (int)SqliteDatabase.ExecuteQuery(database, "SELECT count(*) AS n FROM files")![0]["n"]!;

    /// <summary>
    /// The recursive query counts from 1 to rows and inserts '/res/1' with version 1 and so on, in
    /// one statement. The database is closed afterwards, so tests can work on the file directly.
    /// </summary>
    static void CreateFilled(int rows)
    {
        var database = Open();
        SqliteDatabase.ExecuteQuery(
            database,
            "WITH n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?1) INSERT INTO files SELECT '/res/' || i, i FROM n",
            rows);
        SqliteDatabase.Close(database);
    }

    [Fact]
    public void Values_travel_as_parameters_and_come_back_by_type()
    {
        var database = Open();
        // Contains a quote that would end an SQL literal and a NUL that would end a C string; it
        // must come back whole.
        const string Hostile = "x'); DROP TABLE files; --\0 ü";

        SqliteDatabase.ExecuteQuery(database, "INSERT INTO files VALUES (?1, ?2)", Hostile, 5_000_000_000);
        var table = SqliteDatabase.ExecuteQuery(
            database, "SELECT path, version, ?1 AS real, ?2 AS bytes, ?3 AS none, 1 AS path2, 2 AS path2 FROM files",
            0.5f, new byte[] { 0, 1 }, null)!;

        Assert.Equal(["path", "version", "real", "bytes", "none", "path2", "path2"], table.ColumnNames);
        var row = table[0];
        // Integers come back as 32 bits: 5,000,000,000 - 4,294,967,296 = 705,032,704.
        Assert.Equal((Hostile, 705032704, 0.5, null), (row["path"], row["version"], row["real"], row["none"]));
        Assert.Equal(new byte[] { 0, 1 }, row["bytes"]);
        // Of two columns with one name, the lookup by name gives the last, though ColumnNames
        // lists both. An unknown name gives null.
        Assert.Equal((2, null), (row["path2"], row["missing"]));
        Assert.Throws<ArgumentOutOfRangeException>(() => table[1]);
        SqliteDatabase.Close(database);
    }

    [Fact]
    public void A_statement_that_fails_gives_no_table()
    {
        var database = Open();
        SqliteDatabase.ExecuteQuery(database, "INSERT INTO files VALUES ('a', 1)");

        // A repeated primary key, an unknown column, an empty statement, an unbound parameter and
        // a missing database all give null. A query that merely finds nothing gives a table
        // without rows instead.
        Assert.Null(SqliteDatabase.ExecuteQuery(database, "INSERT INTO files VALUES ('a', 1)"));
        Assert.Null(SqliteDatabase.ExecuteQuery(database, "SELECT nothing"));
        Assert.Null(SqliteDatabase.ExecuteQuery(database, ""));
        Assert.Null(SqliteDatabase.ExecuteQuery(database, "SELECT ?1"));
        Assert.Null(SqliteDatabase.ExecuteQuery(null, "SELECT 1"));
        Assert.Empty(SqliteDatabase.ExecuteQuery(database, "SELECT * FROM files WHERE path = 'b'")!.Rows);
        SqliteDatabase.Close(database);
        SqliteDatabase.Close(null);
    }

    [Fact]
    public void A_healthy_database_opens_again_with_all_it_holds()
    {
        CreateFilled(1000);

        var database = Open();
        SqliteDatabase.ExecuteQuery(database, "DELETE FROM files WHERE version > 10");
        var size = (int)SqliteDatabase.ExecuteQuery(database, "PRAGMA page_count")![0]["page_count"]!;
        // Deleting rows leaves free pages inside the file, so page_count drops only if maintenance
        // gives them back.
        SqliteDatabase.RunMaintenance(database);

        Assert.Equal(10, Count(database));
        Assert.True((int)SqliteDatabase.ExecuteQuery(database, "PRAGMA page_count")![0]["page_count"]! < size);
        SqliteDatabase.Close(database);
        Assert.True(SqliteDatabase.OpenReadOnly(out database, Database));
        Assert.Equal(10, Count(database));
        // The connection is read-only, so the statement fails and the rows stay.
        Assert.Null(SqliteDatabase.ExecuteQuery(database, "DELETE FROM files"));
        SqliteDatabase.Close(database);
    }

    [Fact]
    public void Scripts_find_no_file_of_it_that_is_mapped_into_memory()
    {
        for (var i = 0; i < 2; i++)
        {
            var database = Open();
            SqliteDatabase.ExecuteQuery(database, "INSERT INTO files VALUES (?1, 1)", i);
            // In write-ahead mode SQLite usually keeps a memory-mapped index in a third file
            // ending in -shm; it must not appear. The second round checks the same for a database
            // that already exists.
            Assert.Equal(["index.db", "index.db-wal"], Directory.GetFiles(folder["db"]).Select(Path.GetFileName).Order());
            SqliteDatabase.Close(database);
        }
    }

    [Fact]
    public void Whoever_looks_into_it_with_another_program_keeps_nobody_from_using_it()
    {
        CreateFilled(3);
        using var other = new SqliteConnection($"Data Source={Database};Pooling=False");
        other.Open();
        using var reading = other.BeginTransaction(deferred: true);
        // A deferred transaction takes its read lock only with its first query, so this count is
        // also what makes the other connection hold the database during the writes below.
        Assert.Equal(3, Count(other));
        var database = Open();
        SqliteDatabase.ExecuteQuery(database, "INSERT INTO files VALUES ('new', 1)");
        Assert.Equal(4, Count(database));
        SqliteDatabase.Close(database);
    }

    [Fact]
    public void The_last_of_several_statements_may_fail()
    {
        Assert.False(SqliteDatabase.OpenOrCreate(out _, "db/other.db", Schema + "; CREATE TABLE files (path TEXT)", true));
        var database = Open();
        // The first statement succeeds, so the result must reflect the failure of the one after
        // it.
        Assert.Equal(1, SqliteDatabase.Execute(database!, "SELECT 1; INSERT INTO nowhere VALUES (1)"));
        SqliteDatabase.Close(database);
    }

    public enum Harm
    {
        NoiseAll,
        NoiseInside,
        CutShort,
        CutInPage,
    }

    [Theory]
    [InlineData(Harm.NoiseAll)]
    [InlineData(Harm.NoiseInside)]
    [InlineData(Harm.CutShort)]
    [InlineData(Harm.CutInPage)]
    public void A_damaged_database_is_moved_aside_with_its_journals(Harm harm)
    {
        // Enough rows for the file to reach well beyond the 16384 bytes that the cases below cut
        // into.
        CreateFilled(5000);
        var bytes = File.ReadAllBytes(Database);
        var noise = new byte[bytes.Length];
        new Random(1).NextBytes(noise);
        // NoiseInside leaves the first 8192 bytes, and so the file header, intact. CutShort keeps
        // about half and ends on a multiple of 4096: 163840 bytes become 81920. CutInPage takes
        // off 5000 bytes, which is no multiple of 4096, so the file ends inside a page.
        bytes = harm switch
        {
            Harm.NoiseAll => noise,
            Harm.NoiseInside => [.. bytes[..8192], .. noise[..8192], .. bytes[16384..]],
            Harm.CutShort => bytes[..(bytes.Length / 8192 * 4096)],
            _ => bytes[..(bytes.Length - 5000)],
        };
        File.WriteAllBytes(Database, bytes);
        // Left in place, the old journal would lie beside the new database under the name SQLite
        // looks for. The earlier .damaged file must give way to the new one, as the comparison
        // below shows.
        File.WriteAllText(Database + "-journal", "old journal");
        File.WriteAllText(Database + ".damaged", "an earlier one");

        // Without permission to replace, opening fails and the file must stay as it was, byte for
        // byte. This has to come before the Open that moves it.
        Assert.Null(Open(replaceDamaged: false));
        Assert.Equal(bytes, File.ReadAllBytes(Database));

        var database = Open();
        Assert.Equal(0, Count(database));
        Assert.Equal(bytes, File.ReadAllBytes(Database + ".damaged"));
        SqliteDatabase.Close(database);
        // The replacement must itself open as a healthy database.
        Assert.Equal(0, Count(Open()));
    }

    /// <summary>The memory of a program has no first page to read, as a disk with a bad sector there.</summary>
    [Fact]
    public void What_the_disk_cannot_read_is_moved_aside()
    {
        Directory.CreateDirectory(folder["db"]);
        // Needs Linux, where reading this file at offset 0 gives an I/O error. Such an error must
        // be treated like damaged contents.
        File.CreateSymbolicLink(Database, "/proc/self/mem");
        Assert.Null(Open(replaceDamaged: false));
        Assert.Equal(0, Count(Open()));
    }

    [Fact]
    public void A_locked_database_is_left_alone()
    {
        CreateFilled(10);
        using var other = new SqliteConnection($"Data Source={Database};Pooling=False");
        other.Open();
        using var command = other.CreateCommand();
        // The transaction stays open, so the lock is held while Open is tried. A lock is not
        // damage: Open must fail without moving the file, even though replacing is allowed.
        command.CommandText = "PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE; INSERT INTO files VALUES ('x', 1)";
        command.ExecuteNonQuery();

        Assert.Null(Open());

        Assert.False(File.Exists(Database + ".damaged"));
        command.CommandText = "COMMIT";
        command.ExecuteNonQuery();
        // In exclusive locking mode a commit does not release the lock; closing the connection
        // does. The count is then the 10 rows plus the one committed here.
        other.Close();
        Assert.Equal(11, Count(Open()));
    }

    [Fact]
    public void An_empty_file_left_by_a_killed_run_gets_its_tables()
    {
        Directory.CreateDirectory(folder["db"]);
        // SQLite takes a file of zero length for a valid empty database, so the tables must be
        // created even though the file already exists.
        File.WriteAllText(Database, "");

        Assert.Equal(0, Count(Open()));
    }

    [Fact]
    public void What_cannot_be_opened_gives_no_database()
    {
        // A file with the folder's name keeps the folder from being created.
        File.WriteAllText(folder["db"], "a file where the folder should be");
        Assert.Null(Open());
        Assert.False(SqliteDatabase.OpenReadOnly(out _, folder["missing.db"]));
        // A path that leads out of the root is a caller's mistake, so it throws instead of
        // returning false.
        Assert.Throws<InvalidDataException>(() => SqliteDatabase.OpenOrCreate(out _, "../x.db", Schema, true));
    }
}
