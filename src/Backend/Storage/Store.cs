using Microsoft.Data.Sqlite;
using Norvel.Data;

namespace Norvel.Backend.Storage;

/// <summary>
/// The database file. One connection, one piece of work at a time, each in a transaction of its own: either all of it is
/// stored or nothing.
/// </summary>
sealed class Store : IDisposable
{
    public const int SchemaVersion = 15;
    const int MostTries = 5;

    readonly Lock gate = new();
    readonly SqliteConnection connection;
    readonly Db db;

    public Store(string inFile)
    {
        if (!File.Exists(inFile))
            Begin(inFile);
        // The database would take it for a new one, and nobody would learn that the families are gone.
        else if (new FileInfo(inFile).Length == 0)
            throw new InvalidDataException($"{inFile} is empty: what it held is lost. Put a copy in its place, or remove it to start anew. "
                + $"Before either, remove {Path.GetFileName(inFile)}-wal and {Path.GetFileName(inFile)}-shm beside it: what they hold would be mixed in.");
        connection = Connect(inFile);
        try
        {
            connection.Open();
            Run("PRAGMA journal_mode = WAL");
            // Whoever got an answer may rely on it, even after a power cut.
            Run("PRAGMA synchronous = FULL");
            Run("PRAGMA foreign_keys = ON");
            // Names, chats and codes are gone from the file once they are deleted.
            Run("PRAGMA secure_delete = ON");
            connection.CreateFunction<string, string>("plain", SearchText.Plain, isDeterministic: true);
            connection.CreateFunction<string, string>("print", Prints.Of, isDeterministic: true);
            connection.CreateFunction<string, string, string>("fullPhone", PhoneSpelling.Full, isDeterministic: true);
            db = new Db(connection);
            Upgrade();
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }

    /// <summary>Made beside its place, so that no start that breaks off leaves an empty one.</summary>
    static void Begin(string inFile)
    {
        var path = PrivateFile.Beside(inFile);
        try
        {
            // The files that the database puts beside it take over its rights.
            PrivateFile.Open(path).Dispose();
            using (var fresh = Connect(path))
            {
                fresh.Open();
                Run(fresh, "PRAGMA journal_mode = WAL");
            }
            PrivateFile.Move(path, inFile, inOverwrite: false);
        }
        catch (IOException) when (File.Exists(inFile))
        {
            // Another process that started at the same time was quicker.
        }
        finally
        {
            File.Delete(path);
        }
    }

    static SqliteConnection Connect(string inFile) => new(new SqliteConnectionStringBuilder { DataSource = inFile, Pooling = false }.ToString());

    /// <summary>Brings a store of an earlier version along, step by step. One to which no step leads stays as it is.</summary>
    void Upgrade() => Do(_ =>
    {
        var before = Version;
        while (Script($"UpgradeFrom{Version}.sql") is { } step)
            Run($"{step}; PRAGMA user_version = {Version + 1}");
        if (Version != before)
            Run(Script("Schema.sql")!);
    });

    static string? Script(string inName)
    {
        if (typeof(Store).Assembly.GetManifestResourceStream(inName) is not { } script)
            return null;
        using var reader = new StreamReader(script);
        return reader.ReadToEnd();
    }

    /// <summary>True once <see cref="Create"/> has gone through, also in an earlier run.</summary>
    public bool IsFilled => Version switch
    {
        0 => false,
        SchemaVersion => true,
        _ => throw new OtherDataException(),
    };

    /// <summary>True when the lessons come from another course file.</summary>
    public bool HasOtherCourse(string inStamp) => Ask("SELECT count(*) FROM course WHERE stamp <> $stamp", new SqliteParameter("$stamp", inStamp)) > 0;

    /// <summary>True when staff are those of the accounts file that was changed then: comparing their passwords takes long.</summary>
    public bool HasStaffOf(long inChangedAt) => Ask("SELECT count(*) FROM documents WHERE kind = 'staff' AND json = $changedAt", new SqliteParameter("$changedAt", $"{inChangedAt}")) > 0;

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
        Run(Script("Schema.sql")!);
        inFill(db);
        Run($"PRAGMA user_version = {SchemaVersion}");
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
            BeginWork();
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

    void BeginWork()
    {
        // The database waits for a neighbour by itself. Where very many want in at once it gives up early, and asks to be called again.
        for (var tries = 1; ; tries++)
            try
            {
                Run("BEGIN IMMEDIATE");
                return;
            }
            catch (SqliteException crowd) when (crowd.SqliteErrorCode == SQLitePCL.raw.SQLITE_PROTOCOL && tries < MostTries) { }
    }

    /// <summary>Takes deleted rows out of the log beside the file as well, where they would lie until it is written anew.</summary>
    public void Wipe()
    {
        lock (gate)
            Run("PRAGMA wal_checkpoint(TRUNCATE)");
    }

    public void Dispose()
    {
        lock (gate)
            connection.Dispose();
    }

    void Run(string inSql) => Run(connection, inSql);

    static void Run(SqliteConnection inConnection, string inSql)
    {
        using var command = inConnection.CreateCommand();
        command.CommandText = inSql;
        command.ExecuteNonQuery();
    }
}
