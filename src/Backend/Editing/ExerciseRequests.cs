/*
 * Creates, changes, deletes, reorders and copies exercises for staff. Create and Clone go through
 * Made, which loads the exercise again by the id that their insertion returns. Sequence manages
 * the positions: a new, copied or moved exercise goes to the end of its chapter, and a chapter
 * that loses one has its gap closed afterwards.
 */
namespace Norvel.Backend.Editing;

static class ExerciseRequests
{
    /// <summary>
    /// The fields that Create and Update take from the form. The id isn't among them, so a form
    /// can't redirect an update to another row.
    /// </summary>
    public static readonly string[] Keys = ["chapterId", "title", "index", "scoreId"];

    public static void Map(Api inApi)
    {
        inApi.Post("/v2/exercises", Rights.Staff, Create);
        inApi.Put("/v2/exercises/{id}", Rights.Staff, Update);
        // Deleting an exercise that no longer exists succeeds too: the authoring tool still has to remove it from its list.
        inApi.Delete("/v2/exercises/{id}", Rights.Staff, call =>
        {
            // The deletion runs first, as the argument of CloseGap, and returns the chapter, which
            // couldn't be looked up once the row is gone.
            Sequence.Exercises.CloseGap(call, call.Db.First<int>("DELETE FROM exercises WHERE id = @id RETURNING chapterId", new { id = call.Id("id") }));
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
        inCall.RequireExisting("chapters", exercise.chapterId);
        // Replaces any index from the form, so that a new exercise comes last.
        exercise.index = Sequence.Exercises.End(inCall, exercise.chapterId);
        return inCall.Db.Insert("exercises", exercise);
    });

    static Exercise Update(Call inCall)
    {
        var exercise = inCall.Db.First<Exercise>("SELECT * FROM exercises WHERE id = @id", new { id = inCall.Id("id") }) ?? throw Refused.NotFound();
        // Has to be read before Fill, which may overwrite the chapter.
        var oldChapter = exercise.chapterId;
        inCall.Form.Fill(exercise, Keys);
        if (exercise.chapterId != oldChapter)
        {
            inCall.RequireExisting("chapters", exercise.chapterId);
            // An exam begins without results, and those of the exercise must not get lost: it can only be copied there.
            if (inCall.Db.First<bool>("SELECT EXISTS (SELECT 1 FROM chapters JOIN scores ON exerciseId = @id WHERE chapters.id = @chapterId AND chapterCategory = 2)", exercise))
                throw Refused.Taken();
            // The index from the form counts only if the exercise stays in its chapter.
            exercise.index = Sequence.Exercises.End(inCall, exercise.chapterId);
        }
        // The row must have left the old chapter before the gap there is closed.
        inCall.Db.Update("exercises", exercise);
        if (exercise.chapterId != oldChapter)
            Sequence.Exercises.CloseGap(inCall, oldChapter);
        // A form without "questions" leaves them as they are.
        if (inCall.Form.Has("questions"))
            Sequence.Questions.Put(inCall, exercise.id, inCall.Form.JoinedIds("questions"));
        return Exercises.Find(inCall, exercise.id)!;
    }

    /// <summary>
    /// Stores the order of a chapter's exercises. The authoring tool names the chapter, because a colleague may have moved some of them to
    /// another one.
    /// </summary>
    static object? Reorder(Call inCall)
    {
        var named = inCall.Form.JoinedIds("reorderedQuestionGroups");
        // The field "indexIn" holds a chapter's id. Without it, the chapter is derived from the
        // named exercises: those of two chapters are refused, and if none exists, nothing is
        // stored.
        var chapters = inCall.Form.Has("indexIn") ? [inCall.Form.Number("indexIn")]
            : inCall.Db.Query<int>("SELECT DISTINCT chapterId FROM exercises WHERE id IN @named", new { named });
        if (chapters.Count > 1)
            throw Refused.Value();
        foreach (var chapter in chapters)
            Sequence.Exercises.Put(inCall, chapter, named);
        return null;
    }

    static Exercise Clone(Call inCall) => Made(inCall, () =>
    {
        var copy = inCall.Db.First<Exercise>("SELECT * FROM exercises WHERE id = @id", new { id = inCall.Id("e") }) ?? throw Refused.NotFound();
        // The loaded object itself becomes the copy, so the old id is kept for finding the
        // questions.
        var original = copy.id;
        copy.id = 0;
        copy.chapterId = inCall.Id("c");
        inCall.RequireExisting("chapters", copy.chapterId);
        copy.index = Sequence.Exercises.End(inCall, copy.chapterId);
        // The lines below rely on Insert having put the new id into the copy.
        inCall.Db.Insert("exercises", copy);
        foreach (var question in inCall.Db.Query<Question>("SELECT * FROM questions WHERE exerciseId = @original ORDER BY [index], id", new { original }))
            QuestionRequests.Copy(inCall, question, copy.id, question.index);
        return copy.id;
    });
}
