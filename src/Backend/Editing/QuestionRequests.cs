namespace Norvel.Backend.Editing;

static class QuestionRequests
{
    public static readonly string[] Keys =
    [
        "index", "templateId", "exerciseId", "languageId", "mainQuestion", "subQuestion", "hint", "time", "points", "additionalData", "useMathExpressions",
        "mainQuestionVocalId", "subQuestionVocalId", "successVocalId", "isAutoPlay", "successMessage", "fontFamily", "successIconId", "difficultyLevel",
    ];

    public static void Map(Api inApi)
    {
        inApi.Post("/v2/questions", Rights.Staff, call => Made(call, () => Store(call, new()).id));
        inApi.Put("/v2/questions/{id}", Rights.Staff, call => Store(call, Stored(call, call.Id("id")) ?? throw Refused.NotFound()));
        inApi.Delete("/v2/questions/{id}", Rights.Staff, call =>
        {
            Sequence.Questions.CloseGap(call, call.Db.First<int>("DELETE FROM questions WHERE id = @id RETURNING exerciseId", new { id = call.Id("id") }));
            return null;
        });
        inApi.Post("/v2/questions/{q}/exercises/{e}/clone", Rights.Staff, call => Made(call, () =>
        {
            var exercise = call.Id("e");
            call.RequireExisting("exercises", exercise);
            var question = Stored(call, call.Id("q")) ?? throw Refused.NotFound();
            return Copy(call, question, exercise, Sequence.Questions.End(call, exercise));
        }));
    }

    static Question Made(Call inCall, Func<int> inMake) => Exercises.Question(inCall, inCall.Once(inMake)) ?? throw Refused.NotFound();

    static Question? Stored(Call inCall, int inQuestion) => inCall.Db.First<Question>("SELECT * FROM questions WHERE id = @inQuestion", new { inQuestion });

    static Question Store(Call inCall, Question inQuestion)
    {
        var (oldExercise, oldTime, oldTemplate, oldLayout) = (inQuestion.exerciseId, inQuestion.time, inQuestion.templateId, inQuestion.additionalData);
        inCall.Form.Fill(inQuestion, Keys);
        DemandTemplate(inQuestion.templateId, inCall.Form.Number("layoutOf", inQuestion.templateId));
        var isOther = !IsSameKind(oldTemplate, inQuestion.templateId);
        // Choosing another template clears the layout. When a colleague has chosen the same template before, the layout stays.
        if (!isOther && inCall.Form.Has("templateId") && inCall.Form.Text("additionalData", "") == "")
            inQuestion.additionalData = oldLayout;
        inQuestion.successIconId = Math.Max(0, inQuestion.successIconId);
        // The request has no timer type: it follows from the new time.
        if (inQuestion.time != oldTime)
            inQuestion.timerType = inQuestion.time switch
            {
                0 => 0,
                > 0 => 1,
                // Negative: the pupil can check the answer only after that time.
                _ => 2,
            };
        if (inQuestion.id == 0 || inQuestion.exerciseId != oldExercise)
        {
            inCall.RequireExisting("exercises", inQuestion.exerciseId);
            inQuestion.index = Sequence.Questions.End(inCall, inQuestion.exerciseId);
        }
        if (inQuestion.id == 0)
            inCall.Db.Insert("questions", inQuestion);
        else
            inCall.Db.Update("questions", inQuestion);
        if (inQuestion.exerciseId != oldExercise)
            Sequence.Questions.CloseGap(inCall, oldExercise);
        if (isOther)
            inCall.Db.Execute("DELETE FROM fields WHERE questionId = @id", new { inQuestion.id });
        if (inCall.Form.Has("tags"))
        {
            // The request is refused when a colleague has changed the question's labels meanwhile. Ids of labels that no longer exist are ignored.
            var known = string.Join(',', inCall.Db.Query<int>("SELECT labelId FROM questionLabels WHERE questionId = @id ORDER BY labelId", new { inQuestion.id }));
            var tags = inCall.Form.Value("tags", known, text => string.Join(',', inCall.Db.Query<int>("SELECT id FROM labels WHERE id IN @ids ORDER BY id", new { ids = Form.ToIds(text) })));
            inCall.Db.Execute("DELETE FROM questionLabels WHERE questionId = @id", new { inQuestion.id });
            inCall.Db.Execute("INSERT INTO questionLabels (questionId, labelId) SELECT @id, id FROM labels WHERE id IN @tags", new { inQuestion.id, tags = Form.ToIds(tags) });
        }
        Judge.Update(inCall.Db, "id = @id", new { inQuestion.id });
        return Exercises.Question(inCall, inQuestion.id)!;
    }

    /// <summary>Refuses fields and layouts that were created for another template than the question's.</summary>
    public static void DemandTemplate(int inTemplate, int inMadeFor)
    {
        if (!IsSameKind(inTemplate, inMadeFor))
            throw Refused.Conflict();
    }

    /// <summary>True when the fields of one template suit the other. Questions may still have the old numbers of two templates: 41 is now 6, and 12 is 11.</summary>
    static bool IsSameKind(int inOld, int inNew) => inOld == inNew || (inOld, inNew) is (41, 6) or (12, 11);

    /// <summary>Copies a question with its labels, situation and fields, and returns the id of the copy.</summary>
    public static int Copy(Call inCall, Question inOriginal, int inExercise, int inIndex)
    {
        var db = inCall.Db;
        var original = inOriginal.id;
        (inOriginal.id, inOriginal.exerciseId, inOriginal.index) = (0, inExercise, inIndex);
        var copy = db.Insert("questions", inOriginal);
        db.Execute("INSERT INTO questionLabels (questionId, labelId) SELECT @copy, labelId FROM questionLabels WHERE questionId = @original",
            new { copy, original });
        if (db.First<Situation>("SELECT * FROM situations WHERE questionId = @original", new { original }) is { } situation)
        {
            (situation.id, situation.questionId) = (0, copy);
            db.Insert("situations", situation);
        }
        // Parents first, so that the copied children can point to them.
        var copies = new Dictionary<int, int>();
        foreach (var field in db.Query<Field>("SELECT * FROM fields WHERE questionId = @original ORDER BY parentId > 0, id", new { original }))
        {
            var old = field.id;
            (field.id, field.questionId, field.parentId) = (0, copy, copies.GetValueOrDefault(field.parentId, -1));
            copies[old] = db.Insert("fields", field);
        }
        return copy;
    }
}
