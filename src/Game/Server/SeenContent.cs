using Norvel.App;

namespace Norvel.Server;

/// <summary>
/// What its author knows of an exercise or a question: whatever was seen, is written, and was sent there. It goes along when anything
/// in it is deleted, so that the back-end refuses to delete what a colleague has written there since.
/// </summary>
sealed class SeenContent
{
    // One text of a form has room for some thousands.
    const int MostTogether = 1000;

    readonly HashSet<string> prints = [];

    /// <param name="inWholes">Exercises, questions or situations.</param>
    public static SeenContent Of(IEnumerable<AppModel> inWholes)
    {
        var seen = new SeenContent();
        foreach (var record in inWholes.SelectMany(RecordsIn))
            foreach (var form in (IEnumerable<Form>)[record.Stored ?? [], record.ToForm(), .. Application.GetSystem<SavingDesk>()?.SentOf(record) ?? []])
                seen.prints.UnionWith(PrintsOf(record, form));
        return seen;
    }

    /// <param name="inNow">A question as the back-end has it by now, before any repair.</param>
    /// <param name="inWords">Gets what people read there and its author has not seen.</param>
    /// <param name="inGoes">Which of its records are to be deleted; all, when nothing is said. Its author may have written in the others meanwhile.</param>
    /// <returns>Whether anything was new. From now on it counts as seen.</returns>
    public bool Learn(QuestionModel inNow, List<string> inWords, Predicate<AppModel>? inGoes = null)
    {
        var before = prints.Count;
        foreach (var record in RecordsIn(inNow).Where(record => inGoes == null || inGoes(record)))
            foreach (var value in record.PlainForm())
                foreach (var print in PrintsOf(record, [value]))
                    if (prints.Add(print) && record.WordsIn(value.Key) is { Length: > 0 } words) inWords.Add(words);
        return prints.Count > before;
    }

    public void Add(SeenContent inOther) => prints.UnionWith(inOther.prints);

    /// <returns>Itself, without what the other one knows.</returns>
    public SeenContent Without(SeenContent inOther)
    {
        prints.ExceptWith(inOther.prints);
        return this;
    }

    public void GoWith(RestRequest inRequest)
    {
        inRequest.form.AddList("known", prints.Chunk(MostTogether).Select(static some => string.Join(',', some)).DefaultIfEmpty(""));
        inRequest.seesTo = DataBaseManager.IsTaken;
    }

    static IEnumerable<AppModel> RecordsIn(AppModel inWhole) => inWhole switch
    {
        ExerciseModel exercise => exercise.Questions.SelectMany(RecordsIn),
        QuestionModel question => [question, .. question.Fields, .. question.origin?.LeftOut ?? [], .. question.situation is { id: > 0 } situation ? [situation] : (IEnumerable<AppModel>)[]],
        _ => [inWhole],
    };

    static IEnumerable<string> PrintsOf(AppModel inRecord, IEnumerable<KeyValuePair<string, string>> inValues)
    {
        var owner = inRecord is SituationModel situation ? situation.questionId : inRecord.GetId();
        var (template, type) = inRecord is QuizFieldModel field ? (field.templateId, field.type) : (0, "");
        return inValues.SelectMany(value => Prints.OfContent(owner, value.Key, value.Value, template, type));
    }
}
