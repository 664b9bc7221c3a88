namespace Norvel.Backend.Storage;

/// <summary>
/// The order of the levels, of the subjects, and of the chapters of one type. Authors see places, counted from 1. Stored are numbers that only
/// sort the records: they may have gaps, and earlier versions of the program have stored some of them twice.
/// </summary>
static class Places
{
    /// <summary>
    /// Returns the number to store for a record at this place. If there is no room for it, the records behind it get higher numbers.
    /// </summary>
    /// <param name="inRecord">The record, also a new one, with the level, subject and type in which the place counts.</param>
    public static int MakeRoom(Db inDb, string inTable, object inRecord, int inPlace)
    {
        var all = Sorted(inDb, inTable, inRecord);
        var list = all.FindAll(row => row.isShown);
        var now = list.FindIndex(row => row.isIt);
        var place = Math.Clamp(inPlace, 1, now < 0 ? list.Count + 1 : list.Count) - 1;
        if (place == now)
            return list[now].index;
        all.RemoveAll(row => row.isIt);
        list.RemoveAll(row => row.isIt);
        var next = place < list.Count ? all.IndexOf(list[place]) : all.Count;
        var number = next == 0 ? 1 : all[next - 1].index + 1;
        for (var i = next; i < all.Count && all[i].index <= number + i - next; i++)
            Shipped.Renumber(inDb, inTable, all[i].id, number + 1 + i - next);
        return number;
    }

    /// <summary>
    /// Notes the places of the records that stay when a newer course replaces the others, and returns the action that restores them. The new
    /// course may have other numbers, so what counts is between which records each one stands.
    /// </summary>
    public static Action Remember(Db inDb, string inTable, HashSet<int> inStaying)
    {
        var records = inDb.Query<Row>($"SELECT * FROM {inTable} WHERE id IN @inStaying ORDER BY [index], id", new { inStaying });
        var orders = records.ConvertAll(Order);
        return () =>
        {
            foreach (var (record, old) in records.Zip(orders))
            {
                var (order, at) = (Order(record), old.IndexOf(record.id));
                var (now, previous) = (order.IndexOf(record.id), old.Take(at).LastOrDefault(order.Contains));
                // Records that stay and come later in the list are still to be placed, so they say nothing.
                var next = old.Skip(at).FirstOrDefault(id => !inStaying.Contains(id) && order.Contains(id));
                if (order.IndexOf(previous) < now && (next == 0 || now < order.IndexOf(next)))
                    continue;
                order.Remove(record.id);
                Shipped.Renumber(inDb, inTable, record.id, MakeRoom(inDb, inTable, record, order.IndexOf(previous) + 2));
            }
        };

        List<int> Order(Row inRecord) => Sorted(inDb, inTable, inRecord).ConvertAll(row => row.id);
    }

    // A subject has one number for all its levels, but its place counts in one of them, or among all subjects if that level is 0. The table
    // names are constants, so they are safe in SQL.
    static List<Row> Sorted(Db inDb, string inTable, object inRecord) => inDb.Query<Row>($"SELECT id, [index], id = @id AS isIt, {inTable switch
    {
        "levels" => "1 AS isShown FROM levels",
        "subjects" => "@levelId = 0 OR id IN (SELECT subjectId FROM levelSubjects WHERE levelId = @levelId) AS isShown FROM subjects",
        _ => "1 AS isShown FROM chapters WHERE levelId = @levelId AND subjectId = @subjectId AND chapterTypeId = @chapterTypeId",
    }} ORDER BY [index], id", inRecord);

    sealed class Row
    {
        public int id = 0, index = 0, levelId = 0, subjectId = 0, chapterTypeId = 0;
        /// <summary>Whether the row is that of the given record, and whether authors see the row in the same list.</summary>
        public bool isIt = false, isShown = false;
    }
}
