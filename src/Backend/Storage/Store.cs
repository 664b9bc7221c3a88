using Microsoft.Data.Sqlite;

namespace Norvel.Backend.Storage;

/// <summary>
/// The database file. One connection, one piece of work at a time, each in a transaction of its own: either all of it is
/// stored or nothing.
/// </summary>
sealed class Store : IDisposable
{
    const long SchemaVersion = 3;

    readonly Lock gate = new();
    readonly SqliteConnection connection;
    readonly Db db;

    public Store(string inFile)
    {
        // The files that the database puts beside it take over its rights.
        if (!File.Exists(inFile))
            PrivateFile.Open(inFile).Dispose();
        connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = inFile, Pooling = false }.ToString());
        connection.Open();
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = NORMAL");
        Run("PRAGMA foreign_keys = ON");
        db = new Db(connection);
        if (Version == 2)
            Do(_ => Run("""
                CREATE TABLE IF NOT EXISTS reports (
                    pupilId INTEGER NOT NULL REFERENCES users ON DELETE CASCADE, number TEXT NOT NULL,
                    donuts INTEGER NOT NULL, cakes INTEGER NOT NULL, coins INTEGER NOT NULL, addedTime INTEGER NOT NULL,
                    PRIMARY KEY (pupilId, number)) WITHOUT ROWID;
                PRAGMA user_version = 3
                """));
    }

    /// <summary>True once <see cref="Create"/> has gone through, also in an earlier run.</summary>
    public bool IsFilled => Version switch
    {
        0 => false,
        SchemaVersion => true,
        var other => throw new InvalidOperationException($"{connection.DataSource} has version {other}, not {SchemaVersion}. Remove it to start anew."),
    };

    /// <summary>True when the lessons come from another course file and staff have not made them their own.</summary>
    public bool HasOtherCourse(string inStamp) => Ask("SELECT count(*) FROM course WHERE NOT isEdited AND stamp <> $stamp",
        new SqliteParameter("$stamp", inStamp)) > 0;

    long Version => Ask("PRAGMA user_version");

    // Without the mapper: these questions are asked at every start, before anyone can connect.
    long Ask(string inSql, params ReadOnlySpan<SqliteParameter> inValues)
    {
        using var command = connection.CreateCommand();
        command.CommandText = inSql;
        foreach (var value in inValues)
            command.Parameters.Add(value);
        return (long)command.ExecuteScalar()!;
    }

    /// <summary>Makes the tables and their first rows. When it breaks off, the next start begins anew.</summary>
    public void Create(Action<Db> inFill) => Do(db =>
    {
        // Another process that started at the same time may have been quicker.
        if (IsFilled)
            return;
        using var reader = new StreamReader(typeof(Store).Assembly.GetManifestResourceStream("Schema.sql")!);
        Run(reader.ReadToEnd());
        inFill(db);
        Run($"PRAGMA user_version = {SchemaVersion}");
    });

    /// <summary>For work that takes rows away for a moment on which others depend.</summary>
    public void DoUnlinked(Action<Db> inWork)
    {
        Run("PRAGMA foreign_keys = OFF");
        Do(inWork);
        Run("PRAGMA foreign_keys = ON");
    }

    public void Do(Action<Db> inWork) => Do(db =>
    {
        inWork(db);
        return true;
    });

    public T Do<T>(Func<Db, T> inWork)
    {
        lock (gate)
        {
            Run("BEGIN IMMEDIATE");
            try
            {
                var result = inWork(db);
                Run("COMMIT");
                return result;
            }
            catch (Refused refused) when (refused.Keep)
            {
                Run("COMMIT");
                throw;
            }
            catch
            {
                // A full disk ends the transaction by itself.
                if (SQLitePCL.raw.sqlite3_get_autocommit(connection.Handle) == 0)
                    Run("ROLLBACK");
                throw;
            }
        }
    }

    public void Dispose()
    {
        lock (gate)
            connection.Dispose();
    }

    void Run(string inSql)
    {
        using var command = connection.CreateCommand();
        command.CommandText = inSql;
        command.ExecuteNonQuery();
    }
}
