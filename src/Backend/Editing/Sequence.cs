namespace Norvel.Backend.Editing;

/// <summary>
/// The order of the exercises in a chapter and of the questions in an exercise. Whoever moves one says how all of them stand:
/// single places mean something else as soon as a colleague has added, moved or deleted another one. Names of tables and columns are constant.
/// </summary>
sealed record Sequence(string Table, string Holder, int First)
{
    public static readonly Sequence Exercises = new("exercises", "chapterId", 0), Questions = new("questions", "exerciseId", 1);

    public List<int> Of(Call inCall, int inHolder) =>
        inCall.Db.Query<int>($"SELECT id FROM {Table} WHERE {Holder} = @inHolder ORDER BY [index], id", new { inHolder });

    /// <summary>The place behind the last one, where everything new stands. Its author may not know all that is there.</summary>
    public int End(Call inCall, int inHolder) =>
        inCall.Db.First<int>($"SELECT ifnull(max([index]) + 1, {First}) FROM {Table} WHERE {Holder} = @inHolder", new { inHolder });

    /// <summary>The named ones come first, in this order; those that the sender didn't know follow in their old one. What isn't here any more stays where a colleague has put it.</summary>
    public void Put(Call inCall, int inHolder, List<int> inNamed)
    {
        var all = Of(inCall, inHolder);
        foreach (var (place, id) in inNamed.Intersect(all).Union(all).Index())
            inCall.Db.Execute($"UPDATE {Table} SET [index] = @index WHERE id = @id AND [index] <> @index", new { index = First + place, id });
    }

    /// <summary>One has gone.</summary>
    public void CloseGap(Call inCall, int inHolder) => Put(inCall, inHolder, []);
}
