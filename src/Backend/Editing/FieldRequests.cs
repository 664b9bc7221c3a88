namespace Norvel.Backend.Editing;

static class FieldRequests
{
    public static readonly string[] Keys =
    [
        "questionId", "parentId", "isParent", "isChild", "textA", "textB", "iconA", "iconB", "toggleA", "toggleB", "index", "type", "xPos", "yPos", "groupId",
        "textAVocal", "textBVocal", "fontFamily", "audioData", "additionalData",
    ];

    public static void Map(Api inApi)
    {
        inApi.Post("/v2/fields", Rights.Staff, call => Exercises.Field(call, call.Once(() => Store(call, new()).id)) ?? throw Refused.NotFound());
        inApi.Put("/v2/fields/{id}", Rights.Staff, call =>
            Store(call, call.Db.First<Field>("SELECT *, (SELECT templateId FROM questions WHERE id = questionId) AS templateId FROM fields WHERE id = @id",
                new { id = call.Id("id") }) ?? throw Refused.NotFound()));
        inApi.Delete("/v2/fields/{id}", Rights.Staff, call =>
        {
            var question = call.Db.First<int>("DELETE FROM fields WHERE id = @id OR parentId = @id RETURNING questionId", new { id = call.Id("id") });
            Judge.Update(call.Db, "id = @question", new { question });
            return null;
        });
    }

    static Field Store(Call inCall, Field inField)
    {
        Exercises.ToSent(inCall, inField);
        inCall.Form.Fill(inField, Keys);
        var template = inCall.Db.First<int?>("SELECT templateId FROM questions WHERE id = @questionId", new { inField.questionId })
            ?? throw Refused.NotFound();
        // The request names the template that a new field was created for. A colleague may have chosen another template since.
        if (inField.id == 0)
            QuestionRequests.DemandTemplate(template, inCall.Form.Number("templateId", template));
        inField.templateId = template;
        Exercises.ToStored(inCall, inField);
        // Two authors may add the same missing field: the second one gets the field that exists.
        if (inField.id == 0 && inCall.Form.Has("isOnly") && inCall.Db.First<int>(
            "SELECT id FROM fields WHERE questionId = @questionId AND [index] = @index AND isChild = @isChild AND (parentId = @parentId OR NOT isChild)", inField) is > 0 and var present)
            return Exercises.Field(inCall, present)!;
        if (inField.id == 0)
        {
            if (IsFull(inCall, inField))
                throw Refused.Taken();
            inField.index = PlaceFor(inCall, inField);
            inCall.Db.Insert("fields", inField);
        }
        else
            inCall.Db.Update("fields", inField);
        Judge.Update(inCall.Db, "id = @questionId", new { inField.questionId });
        return Exercises.Field(inCall, inField.id)!;
    }

    /// <summary>
    /// True when the question has no room for another field: two authors may each have added the last one. Fields that hold others are
    /// counted separately, and so are the fields inside each of them.
    /// </summary>
    static bool IsFull(Call inCall, Field inNew) => inCall.Db.First<int>("""
        SELECT count(*) FROM fields WHERE questionId = @questionId AND isParent = @isParent AND isChild = @isChild AND (parentId = @parentId OR NOT isChild)
        """, inNew) >= Kinds.Most(inNew.templateId, inNew.isChild);

    /// <summary>
    /// The index that the author chose, or the next free one when a colleague has used it: pupils would see only one of two fields with the
    /// same index.
    /// </summary>
    static int PlaceFor(Call inCall, Field inNew) => inCall.Db.First<int>("""
        SELECT CASE WHEN max([index] = @index AND isChild = @isChild AND (parentId = @parentId OR NOT isChild)) THEN max([index]) + 1 ELSE @index END
        FROM fields WHERE questionId = @questionId
        """, inNew);
}
