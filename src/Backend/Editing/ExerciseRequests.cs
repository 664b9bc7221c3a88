namespace Norvel.Backend.Editing;

static class ExerciseRequests
{
    public static readonly string[] Keys = ["chapterId", "title", "index", "scoreId", "enabled"];

    public static void Map(Api inApi)
    {
        inApi.Post("/v2/exercises", Rights.Staff, Create);
        inApi.Put("/v2/exercises/{id}", Rights.Staff, Update);
        // Gone already is as good: the device's list still has to drop the entry.
        inApi.Delete("/v2/exercises/{id}", Rights.Staff, call =>
        {
            CloseGap(call, call.Db.First<int>("DELETE FROM exercises WHERE id = @id RETURNING chapterId", new { id = call.Id("id") }));
            return null;
        });
        inApi.Post("/v2/exercises/reorder", Rights.Staff, Reorder);
        inApi.Post("/v2/exercises/{e}/chapters/{c}/clone", Rights.Staff, Clone);
    }

    static Exercise Made(Call inCall, Func<int> inMake) => Exercises.Find(inCall, inCall.Once(inMake)) ?? throw Refused.NotFound();

    static Exercise Create(Call inCall) => Made(inCall, () =>
    {
        var exercise = new Exercise();
        inCall.Form.Fill(exercise, Keys);
        inCall.Demand("chapters", exercise.chapterId);
        return inCall.Db.Insert("exercises", exercise);
    });

    static Exercise Update(Call inCall)
    {
        var exercise = inCall.Db.First<Exercise>("SELECT * FROM exercises WHERE id = @id", new { id = inCall.Id("id") }) ?? throw Refused.NotFound();
        var (oldChapter, oldIndex) = (exercise.chapterId, exercise.index);
        inCall.Form.Fill(exercise, Keys);
        if (!inCall.Form.NumbersIn(oldChapter))
            exercise.index = oldIndex;
        if (exercise.chapterId != oldChapter)
        {
            inCall.Demand("chapters", exercise.chapterId);
            exercise.index = End(inCall, exercise.chapterId);
        }
        inCall.Db.Update("exercises", exercise);
        if (exercise.chapterId != oldChapter)
            CloseGap(inCall, oldChapter);
        return Exercises.Find(inCall, exercise.id)!;
    }

    /// <summary>The others move up here, for a device may have an older order than a colleague has saved since.</summary>
    static void CloseGap(Call inCall, int inChapter) => inCall.Db.Execute("""
        UPDATE exercises SET [index] = place
        FROM (SELECT id AS moved, row_number() OVER (ORDER BY [index], id) - 1 AS place FROM exercises WHERE chapterId = @inChapter)
        WHERE id = moved AND [index] <> place
        """, new { inChapter });

    static int End(Call inCall, int inChapter) =>
        inCall.Db.First<int>("SELECT ifnull(max([index]) + 1, 0) FROM exercises WHERE chapterId = @inChapter", new { inChapter });

    /// <summary>The named exercises come first, in this order; the chapter's others follow in their old one. What a colleague has moved elsewhere meanwhile stays there.</summary>
    static object? Reorder(Call inCall)
    {
        var named = inCall.Form.JoinedIds("reorderedQuestionGroups");
        var chapters = inCall.Db.Query<int>("SELECT DISTINCT chapterId FROM exercises WHERE id IN @named", new { named }).Where(inCall.Form.NumbersIn).ToList();
        if (chapters.Count > 1)
            throw Refused.Value();
        var all = inCall.Db.Query<int>("SELECT id FROM exercises WHERE chapterId IN @chapters ORDER BY [index], id", new { chapters });
        var order = named.Where(all.Contains).Concat(all.Except(named)).ToList();
        for (var index = 0; index < order.Count; index++)
            inCall.Db.Execute("UPDATE exercises SET [index] = @index WHERE id = @id", new { index, id = order[index] });
        return null;
    }

    static Exercise Clone(Call inCall) => Made(inCall, () =>
    {
        var copy = inCall.Db.First<Exercise>("SELECT * FROM exercises WHERE id = @id", new { id = inCall.Id("e") }) ?? throw Refused.NotFound();
        var original = copy.id;
        copy.id = 0;
        copy.chapterId = inCall.Id("c");
        inCall.Demand("chapters", copy.chapterId);
        copy.index = End(inCall, copy.chapterId);
        inCall.Db.Insert("exercises", copy);
        foreach (var question in inCall.Db.Query<Question>("SELECT * FROM questions WHERE exerciseId = @original ORDER BY [index], id", new { original }))
            QuestionRequests.Copy(inCall, question, copy.id, question.index);
        return copy.id;
    });
}
