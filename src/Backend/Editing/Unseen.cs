using Norvel.Data;

namespace Norvel.Backend.Editing;

/// <summary>
/// Whoever deletes something sends prints of all that its author knows there. When a colleague has written more since, the author
/// has to see that first. Earlier tools send none, and are not asked.
/// </summary>
static class Unseen
{
    const string Known = "known";

    public static void Refuse(Call inCall, IEnumerable<Question> inQuestions) =>
        Refuse(inCall, inQuestions.SelectMany(question => question.fields.Select(Contents).Append(Contents(question)).Append(Contents(question.situation))));

    public static void Refuse(Call inCall, IEnumerable<Field> inFields) => Refuse(inCall, inFields.Select(Contents));
    public static void Refuse(Call inCall, Situation? inSituation) => Refuse(inCall, [Contents(inSituation)]);

    /// <summary>Nor does anybody delete what a colleague has moved elsewhere, and the author's list still shows in its former place.</summary>
    /// <param name="inExercise">In which it is, or that it is itself; 0 when it is gone.</param>
    public static void RefuseElsewhere(Call inCall, int inExercise)
    {
        var place = inCall.Db.First<string>("SELECT chapterId || ',' || id FROM exercises WHERE id = @inExercise", new { inExercise });
        if (place != null && inCall.Form.Text("place", place) != place)
            throw Refused.Taken();
    }

    static void Refuse(Call inCall, IEnumerable<IEnumerable<string>> inContents)
    {
        var known = inCall.Form.List(Known);
        if (known.Count > 0 && inContents.SelectMany(contents => contents).Except(known.SelectMany(prints => prints.Split(','))).Any())
            throw Refused.Taken();
    }

    static IEnumerable<string> Contents(Question inQuestion) => Contents(inQuestion.id, inQuestion, QuestionRequests.Keys)
        .Concat(Prints.OfContent(inQuestion.id, "tags", string.Join(',', inQuestion.tags.Select(tag => tag.id))));

    static IEnumerable<string> Contents(Field inField) => Contents(inField.id, inField, FieldRequests.Keys, inField.templateId, inField.type);
    static IEnumerable<string> Contents(Situation? inSituation) => inSituation is null ? [] : Contents(inSituation.questionId, inSituation, SituationRequests.Keys);

    /// <param name="inKeys">All that can be changed there.</param>
    static IEnumerable<string> Contents(int inOwner, object inRecord, string[] inKeys, int inTemplate = 0, string inType = "") =>
        from key in inKeys
        let value = Convert.ToString(inRecord.GetType().GetField(key)!.GetValue(inRecord), CultureInfo.InvariantCulture) ?? ""
        from print in Prints.OfContent(inOwner, key, value, inTemplate, inType)
        select print;
}
