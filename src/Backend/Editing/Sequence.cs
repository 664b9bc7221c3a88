namespace Norvel.Backend.Editing;

/// <summary>
/// The order of the exercises in a chapter and of the questions in an exercise. To move one, the authoring tool sends the whole order: a
/// single index would mean something else once a colleague has added, moved or deleted another one. The table and column names are
/// constants, so they are safe in SQL.
/// </summary>
sealed record Sequence(string Table, string Holder, int First)
{
    public static readonly Sequence Exercises = new("exercises", "chapterId", 0), Questions = new("questions", "exerciseId", 1);

    public List<int> Of(Call inCall, int inHolder) =>
        inCall.Db.Query<int>($"SELECT id FROM {Table} WHERE {Holder} = @inHolder ORDER BY [index], id", new { inHolder });

    /// <summary>The index after the last one, which every new record gets. The author may not know all records that exist.</summary>
    public int End(Call inCall, int inHolder) =>
        inCall.Db.First<int>($"SELECT ifnull(max([index]) + 1, {First}) FROM {Table} WHERE {Holder} = @inHolder", new { inHolder });

    /// <summary>
    /// Stores the order: the named records first, then those that the sender didn't know, in their old order. Records that a colleague has
    /// moved elsewhere stay there.
    /// </summary>
    public void Put(Call inCall, int inHolder, List<int> inNamed)
    {
        var all = Of(inCall, inHolder);
        foreach (var (place, id) in inNamed.Intersect(all).Union(all).Index())
            inCall.Db.Execute($"UPDATE {Table} SET [index] = @index WHERE id = @id AND [index] <> @index", new { index = First + place, id });
    }

    /// <summary>Renumbers the remaining records after one was deleted or moved away.</summary>
    public void CloseGap(Call inCall, int inHolder) => Put(inCall, inHolder, []);
}
