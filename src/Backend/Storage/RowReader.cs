using System.Reflection;
using Microsoft.Data.Sqlite;

namespace Norvel.Backend.Storage;

/// <summary>
/// Sets the parameters of a command from the fields of an object, and the fields of a record from the columns of a row, by name. A general
/// mapper would compile code for every statement at run time, which costs each player time and memory.
/// </summary>
static class RowReader
{
    const BindingFlags All = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    public static SqliteCommand Command(SqliteConnection inConnection, string inSql, object? inValues)
    {
        var command = inConnection.CreateCommand();
        foreach (var field in inValues?.GetType().GetFields(All) ?? [])
        {
            var (name, value) = (Name(field), field.GetValue(inValues));
            if (value is IEnumerable<int> ids)
            {
                value = $"[{string.Join(',', ids)}]";
                inSql = inSql.Replace($"IN @{name}", $"IN (SELECT value FROM json_each(@{name}))", StringComparison.Ordinal);
            }
            command.Parameters.Add(new SqliteParameter("@" + name, value ?? DBNull.Value));
        }
        command.CommandText = inSql;
        return command;
    }

    public static IEnumerable<object?> Read(SqliteCommand inCommand, Type inType)
    {
        using var rows = inCommand.ExecuteReader();
        var isValue = inType.IsValueType || inType == typeof(string);
        var fields = isValue ? [] : inType.GetFields(All).ToDictionary(Name);
        var columns = Enumerable.Range(0, isValue ? 0 : rows.FieldCount).Select(column => fields.GetValueOrDefault(rows.GetName(column))).ToArray();
        while (rows.Read())
        {
            if (isValue)
            {
                yield return Value(rows, 0, inType);
                continue;
            }
            var record = Activator.CreateInstance(inType);
            for (var column = 0; column < columns.Length; column++)
                if (columns[column] is { } field && Value(rows, column, field.FieldType) is { } value)
                    field.SetValue(record, value);
            yield return record;
        }
    }

    static object? Value(SqliteDataReader inRows, int inColumn, Type inType)
    {
        if (inRows.IsDBNull(inColumn))
            return null;
        var value = inRows.GetValue(inColumn);
        return inType.IsInstanceOfType(value) ? value : Convert.ChangeType(value, Nullable.GetUnderlyingType(inType) ?? inType, CultureInfo.InvariantCulture);
    }

    /// <summary>The name of a property's backing field contains the property's name in angle brackets.</summary>
    static string Name(FieldInfo inField) => inField.Name is ['<', .. var rest] ? rest[..rest.IndexOf('>')] : inField.Name;
}
