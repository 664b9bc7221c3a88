using Microsoft.Data.Sqlite;

namespace Norvel.Backend.Storage;

/// <summary>
/// The database file. One connection, one piece of work at a time, each in a transaction of its own: either all of it is
/// stored or nothing.
/// </summary>
sealed class Store : IDisposable
{
    readonly Lock gate = new();
    readonly SqliteConnection connection;
    readonly Db db;

    public Store(string inFile)
    {
        // The files that the database puts beside it take over its rights.
        if (!File.Exists(inFile))
            PrivateFile.Create(inFile).Dispose();
        connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = inFile, Pooling = false }.ToString());
        connection.Open();
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = NORMAL");
        Run("PRAGMA foreign_keys = ON");
        db = new Db(connection);
    }

    /// <summary>True once <see cref="Create"/> has gone through, also in an earlier run.</summary>
    public bool IsFilled
    {
        get
        {
            using var command = connection.CreateCommand();
            command.CommandText = "PRAGMA user_version";
            return (long)command.ExecuteScalar()! > 0;
        }
    }

    /// <summary>Makes the tables and their first rows. When it breaks off, the next start begins anew.</summary>
    public void Create(Action<Db> inFill) => Do(db =>
    {
        using var reader = new StreamReader(typeof(Store).Assembly.GetManifestResourceStream("Schema.sql")!);
        Run(reader.ReadToEnd());
        inFill(db);
        Run("PRAGMA user_version = 1");
    });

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
