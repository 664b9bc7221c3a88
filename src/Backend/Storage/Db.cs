using System.Reflection;
using Dapper;
using Microsoft.Data.Sqlite;

namespace Norvel.Backend.Storage;

/// <summary>
/// The open database inside one transaction. Values always travel as parameters; the SQL texts are constants.
/// </summary>
sealed class Db(SqliteConnection connection)
{
    readonly Dictionary<(string, Type), RowWriter> writers = [];

    public List<T> Query<T>(string inSql, object? inValues = null) => connection.Query<T>(inSql, inValues).AsList();

    public T? First<T>(string inSql, object? inValues = null) => connection.QueryFirstOrDefault<T>(inSql, inValues);

    public int Execute(string inSql, object? inValues = null) => connection.Execute(inSql, inValues);

    /// <summary>Stores a record: every field that has a column. An id of 0 is given by the database and written back.</summary>
    public int Insert(string inTable, object inRecord) => Writer(inTable, inRecord).Insert(inRecord);

    /// <summary>Rewrites the record with the same id.</summary>
    public void Update(string inTable, object inRecord) => Writer(inTable, inRecord).Update(inRecord);

    RowWriter Writer(string inTable, object inRecord)
    {
        var key = (inTable, inRecord.GetType());
        if (!writers.TryGetValue(key, out var writer))
            writers[key] = writer = new RowWriter(connection, inTable, inRecord.GetType());
        return writer;
    }

    /// <summary>The insert and update commands of one table, prepared once and filled by field name.</summary>
    sealed class RowWriter
    {
        readonly FieldInfo id;
        readonly List<FieldInfo> fields;
        readonly SqliteCommand insert, update;

        public RowWriter(SqliteConnection inConnection, string inTable, Type inType)
        {
            var columns = inConnection.Query<string>("SELECT name FROM pragma_table_info(@inTable)", new { inTable });
            fields = [.. columns.Select(inType.GetField).OfType<FieldInfo>()];
            id = fields.Find(field => field.Name == "id") ?? throw new InvalidOperationException($"{inType.Name} has no id to store in {inTable}");
            insert = Command(inConnection,
                $"INSERT INTO {inTable} ({Join(field => $"[{field.Name}]")}) VALUES ({Join(field => "$" + field.Name)}) RETURNING id");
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
