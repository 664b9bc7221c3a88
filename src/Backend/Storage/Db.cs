using System.Reflection;
using Microsoft.Data.Sqlite;

namespace Norvel.Backend.Storage;

/// <summary>The open database inside one transaction. Values are always passed as parameters; the SQL texts are constants.</summary>
sealed class Db(SqliteConnection connection)
{
    readonly Dictionary<(string, Type), RowWriter> writers = [];

    /// <summary>The users that this transaction has deleted. An empty list if only other deleted data must be overwritten after the commit; null if nothing must.</summary>
    public List<string>? Wiped { get; set; }

    /// <summary>Overwrites deleted data in the database's files after the commit. A common back-end also adds the deleted users to its list.</summary>
    public void WipeAfterwards(params IEnumerable<string> inDeletedUsers) => Wiped = [.. Wiped ?? [], .. inDeletedUsers];

    /// <summary>Returns the rows as records, or the values of their only column.</summary>
    /// <param name="inValues">An object whose members are named like the parameters. A list of ids can be used after IN.</param>
    public List<T> Query<T>(string inSql, object? inValues = null)
    {
        using var command = RowReader.Command(connection, inSql, inValues);
        return [.. RowReader.Read(command, typeof(T)).Select(static row => row is T filled ? filled : default!)];
    }

    /// <summary>Returns the first row, or the type's default when there is no row or its value is NULL.</summary>
    public T? First<T>(string inSql, object? inValues = null)
    {
        using var command = RowReader.Command(connection, inSql, inValues);
        return RowReader.Read(command, typeof(T)).FirstOrDefault() is T row ? row : default;
    }

    public int Execute(string inSql, object? inValues = null)
    {
        using var command = RowReader.Command(connection, inSql, inValues);
        return command.ExecuteNonQuery();
    }

    /// <summary>Inserts a record: every field that has a column. If the id is 0 or taken, the database assigns one and it is written back to the record.</summary>
    public int Insert(string inTable, object inRecord) => Writer(inTable, inRecord).Insert(inRecord);

    /// <summary>Updates the row that has the record's id.</summary>
    public void Update(string inTable, object inRecord) => Writer(inTable, inRecord).Update(inRecord);

    RowWriter Writer(string inTable, object inRecord)
    {
        var key = (inTable, inRecord.GetType());
        if (!writers.TryGetValue(key, out var writer))
            writers[key] = writer = new RowWriter(connection, inTable, inRecord.GetType());
        return writer;
    }

    /// <summary>The INSERT and UPDATE commands for one table, prepared once. Their parameters are filled from the fields of the same name.</summary>
    sealed class RowWriter
    {
        readonly FieldInfo id;
        readonly List<FieldInfo> fields;
        readonly SqliteCommand insert, update;

        public RowWriter(SqliteConnection inConnection, string inTable, Type inType)
        {
            using var columns = RowReader.Command(inConnection, "SELECT name FROM pragma_table_info(@inTable)", new { inTable });
            fields = [.. RowReader.Read(columns, typeof(string)).Select(name => inType.GetField((string)name!)).OfType<FieldInfo>()];
            id = fields.Find(field => field.Name == "id") ?? throw new InvalidOperationException($"{inType.Name} has no id to store in {inTable}");
            insert = Command(inConnection,
                $"INSERT INTO {inTable} ({Join(field => $"[{field.Name}]")}) VALUES ({Join(field => field != id ? "$" + field.Name
                    : $"(SELECT $id WHERE NOT EXISTS (SELECT 1 FROM {inTable} WHERE id = $id))")}) RETURNING id");
            update = Command(inConnection, $"UPDATE {inTable} SET {Join(field => $"[{field.Name}] = ${field.Name}")} WHERE id = $id");
        }

        public int Insert(object inRecord)
        {
            Fill(insert, inRecord);
            var given = Convert.ToInt32(insert.ExecuteScalar(), CultureInfo.InvariantCulture);
            id.SetValue(inRecord, given);
            return given;
        }

        public void Update(object inRecord)
        {
            Fill(update, inRecord);
            update.ExecuteNonQuery();
        }

        string Join(Func<FieldInfo, string> inPart) => string.Join(", ", fields.Select(inPart));

        SqliteCommand Command(SqliteConnection inConnection, string inSql)
        {
            var command = inConnection.CreateCommand();
            command.CommandText = inSql;
            foreach (var field in fields)
                command.Parameters.Add(new SqliteParameter { ParameterName = "$" + field.Name });
            return command;
        }

        void Fill(SqliteCommand inCommand, object inRecord)
        {
            for (var i = 0; i < fields.Count; i++)
            {
                var value = fields[i].GetValue(inRecord);
                inCommand.Parameters[i].Value = value is null || (fields[i] == id && value is 0) ? DBNull.Value : value;
            }
        }
    }
}
