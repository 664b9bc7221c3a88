using Microsoft.Data.Sqlite;
using Norvel.Backend.Editing;
using Norvel.Data;

namespace Norvel.Backend.Storage;

/// <summary>
/// The database file. It has one connection, which does one piece of work at a
/// time. Each piece has its own transaction: either all of it is stored or nothing.
/// </summary>
sealed class Store : IDisposable
{
    public const int SchemaVersion = 22;
    const int MostTries = 5;
    const string Wal = "WAL";

    readonly Lock gate = new();
    readonly string file;
    readonly SqliteConnection connection;
    /// <summary>An empty database beside this one. On a network drive, it is locked during each piece of work, so that other computers wait. Null on other drives.</summary>
    readonly SqliteConnection? turns;
    readonly Db db;
    /// <summary>The deleted users whose remains are still to be wiped; null when nothing is.</summary>
    List<string>? unwiped;

    public Store(string inFile)
    {
        file = inFile;
        var journalMode = JournalMode(inFile);
        if (!File.Exists(inFile))
            Begin(inFile, journalMode);
        // SQLite would take an empty file for a new database, and the loss of all families would go unnoticed.
        else if (new FileInfo(inFile).Length == 0)
            throw new InvalidDataException($"{inFile} is empty: what it held is lost. Put a copy in its place, or remove it to start from scratch. "
                + $"Before either, remove all files beside it whose names begin with {Path.GetFileName(inFile)}-: what they hold would be mixed in.");
        connection = Connect(inFile);
        try
        {
            connection.Open();
            Run($"PRAGMA journal_mode = {journalMode}");
            // A client that got a response may rely on it, even after a power cut.
            Run("PRAGMA synchronous = FULL");
            Run("PRAGMA foreign_keys = ON");
            // Deleted names, chats and codes are overwritten in the file.
            Run("PRAGMA secure_delete = ON");
            connection.CreateFunction<string, string>("plain", SearchText.Plain, isDeterministic: true);
            connection.CreateFunction<string, string>("print", Prints.Of, isDeterministic: true);
            connection.CreateFunction<string, string, string>("fullPhone", PhoneSpelling.Full, isDeterministic: true);
            connection.CreateFunction<string, string>("pupilName", Pupils.NameOf, isDeterministic: true);
            connection.CreateFunction<string, string>("firstName", Pupils.FirstNameOf, isDeterministic: true);
            db = new Db(connection);
            if (journalMode != Wal)
            {
                turns = Connect(Path.ChangeExtension(inFile, "turns"));
                turns.Open();
                // A journal file would be created and deleted for each piece of work, which fails on a full disk, or while another computer does the same.
                Run(turns, "PRAGMA journal_mode = MEMORY");
            }
            Upgrade();
        }
        catch
        {
            turns?.Dispose();
            connection.Dispose();
            throw;
        }
    }

    /// <summary>
    /// The write-ahead log (WAL) works only among programs of one computer, but several computers may use a database on a network drive. Its journal is
    /// emptied, not deleted, because other computers would try to open a deleted file for as long as it is in their cache.
    /// </summary>
    static string JournalMode(string inFile)
    {
        var folder = Path.GetDirectoryName(Path.GetFullPath(inFile))!;
        // DriveInfo refuses a path such as \\server\homes.
        return folder.StartsWith(@"\\", StringComparison.Ordinal) || new DriveInfo(folder).DriveType == DriveType.Network ? "TRUNCATE" : Wal;
    }

    /// <summary>Creates the file under another name first, so that an interrupted start leaves no empty database.</summary>
    static void Begin(string inFile, string inJournalMode)
    {
        var path = PrivateFile.Beside(inFile);
        try
        {
            // The files that SQLite creates beside the database get the same permissions.
            PrivateFile.Open(path).Dispose();
            using (var fresh = Connect(path))
            {
                fresh.Open();
                // Setting a value writes the first page, so that the file isn't empty.
                Run(fresh, $"PRAGMA journal_mode = {inJournalMode}; PRAGMA user_version = 0");
            }
            PrivateFile.Move(path, inFile, inOverwrite: false);
        }
        catch (IOException) when (File.Exists(inFile))
        {
            // Another process that started at the same time has created the file first.
        }
        finally
        {
            File.Delete(path);
            File.Delete(path + "-journal");
        }
    }

    static SqliteConnection Connect(string inFile) => new(new SqliteConnectionStringBuilder { DataSource = inFile, Pooling = false }.ToString());

    /// <summary>Upgrades a database of an earlier version step by step. Without an upgrade script for its version, it stays as it is.</summary>
    void Upgrade() => Do(db =>
    {
        var before = Version;
        while (Script($"UpgradeFrom{Version}.sql") is { } step)
            // The script may end with a comment, so the next statement begins on a new line.
            Run($"{step}\n; PRAGMA user_version = {Version + 1}");
        if (Version == before)
            return;
        Run(Script("Schema.sql")!);
        // The new version may require more, or less, of a complete question.
        Judge.Update(db, "1");
    });

    static string? Script(string inName)
    {
        if (typeof(Store).Assembly.GetManifestResourceStream(inName) is not { } script)
            return null;
        using var reader = new StreamReader(script);
        return reader.ReadToEnd();
    }

    /// <summary>The file in which a common back-end lists deleted users. It isn't part of backups, so a restore keeps it.</summary>
    public string DeletedUsers => Path.ChangeExtension(file, "deleted");

    /// <summary>Reads the whole file. False when it is damaged, such as after a copy was put in its place while a program was using it.</summary>
    public bool IsSound
    {
        get
        {
            using var check = connection.CreateCommand();
            check.CommandText = "PRAGMA quick_check(1)";
            return check.ExecuteScalar() is "ok";
        }
    }

    /// <summary>True once <see cref="Create"/> has succeeded, also in an earlier run.</summary>
    public bool IsFilled => Version switch
    {
        0 => false,
        SchemaVersion => true,
        _ => throw new OtherDataException(),
    };

    /// <summary>True when the stored lessons come from another version of the course.</summary>
    public bool HasOtherCourse(string inStamp) => Ask("SELECT count(*) FROM course WHERE stamp <> $stamp", new SqliteParameter("$stamp", inStamp)) > 0;

    /// <summary>True when the accounts file of this date was already read. Comparing the passwords of its staff takes long.</summary>
    public bool HasReadAccounts(long inChangedAt) => Ask("SELECT count(*) FROM documents WHERE kind = 'staff' AND json = $changedAt", new SqliteParameter("$changedAt", $"{inChangedAt}")) > 0;

    long Version => Ask("PRAGMA user_version");

    // Every start and every request waits for such a query, so it avoids the slower RowReader.
    long Ask(string inSql, params ReadOnlySpan<SqliteParameter> inValues)
    {
        using var command = connection.CreateCommand();
        command.CommandText = inSql;
        foreach (var value in inValues)
            command.Parameters.Add(value);
        return (long)command.ExecuteScalar()!;
    }

    /// <summary>Creates the tables and their first rows. If this is interrupted, the next start begins again.</summary>
    public void Create(Action<Db> inFill) => Do(db =>
    {
        // Another process that started at the same time may have created the tables first.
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
            db.Wiped = null;
            var result = Commit(inWork);
            if (db.Wiped is { } deleted)
                unwiped = [.. unwiped ?? [], .. deleted];
            if (unwiped != null)
                Wipe(unwiped);
            return result;
        }
    }

    /// <summary>
    /// Empties the write-ahead log, where deleted rows would otherwise stay until the log is overwritten. A common back-end lists the deleted users, because
    /// a restored backup would bring them back.
    /// </summary>
    void Wipe(List<string> inDeleted)
    {
        try
        {
            // The transaction keeps two processes from writing at the same time. The empty line ends an entry that a power cut has left incomplete.
            if (inDeleted.Count > 0 && File.Exists(DeletedUsers))
                Commit(_ =>
                {
                    File.AppendAllLines(DeletedUsers, ["", .. inDeleted]);
                    return true;
                });
            Run("PRAGMA wal_checkpoint(TRUNCATE)");
            unwiped = null;
        }
        catch (Exception full) when (full is IOException or SqliteException { SqliteErrorCode: SQLitePCL.raw.SQLITE_FULL or SQLitePCL.raw.SQLITE_IOERR })
        {
            // The change itself is stored, so its request succeeds. The next piece of work tries again.
        }
    }

    T Commit<T>(Func<Db, T> inWork)
    {
        using var turn = turns?.BeginTransaction();
        // Opening the file makes this computer drop its cached copy, which other computers may have changed since. This must come before BeginWork:
        // on Linux, closing the file releases the locks of an open transaction.
        if (turn != null)
            File.OpenHandle(file, share: FileShare.ReadWrite | FileShare.Delete).Dispose();
        BeginWork();
        try
        {
            // A newer program may have upgraded the database while this one was running.
            if (Version > SchemaVersion)
                throw new OtherDataException();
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
            // On a full disk SQLite ends the transaction by itself.
            if (SQLitePCL.raw.sqlite3_get_autocommit(connection.Handle) == 0)
                Run("ROLLBACK");
            throw;
        }
    }

    void BeginWork()
    {
        // SQLite itself waits while another process writes. When very many processes wait at once, it gives up early and expects a retry.
        for (var tries = 1; ; tries++)
            try
            {
                Run("BEGIN IMMEDIATE");
                return;
            }
            catch (SqliteException crowd) when (crowd.SqliteErrorCode == SQLitePCL.raw.SQLITE_PROTOCOL && tries < MostTries) { }
    }

    public void Dispose()
    {
        lock (gate)
        {
            turns?.Dispose();
            connection.Dispose();
        }
    }

    void Run(string inSql) => Run(connection, inSql);

    static void Run(SqliteConnection inConnection, string inSql)
    {
        using var command = inConnection.CreateCommand();
        command.CommandText = inSql;
        command.ExecuteNonQuery();
    }
}
