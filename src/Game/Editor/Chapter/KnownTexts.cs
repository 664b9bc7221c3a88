using Norvel.App;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>The texts of an exercise or a question that the author has seen, typed or sent to the back-end.</summary>
sealed class KnownTexts
{
    readonly HashSet<string> texts = [];

    /// <param name="inWholes">Exercises, questions or situations.</param>
    public KnownTexts(params IEnumerable<AppModel> inWholes)
    {
        foreach (var record in inWholes.SelectMany(RecordsIn))
            foreach (var form in (IEnumerable<Form>)[record.Stored ?? [], record.PlainForm(), record.ToForm(), .. Application.GetSystem<SavingDesk>()?.SentOf(record) ?? []])
                foreach (var (_, text) in form) Learn(text);
    }

    /// <returns>True if the text was not known yet.</returns>
    public bool Learn(string inText) => texts.Add(Prints.Short(inText));

    /// <param name="inNow">The exercise or question as the back-end has it now.</param>
    /// <param name="inGoes">Selects the records that count; null for all.</param>
    /// <returns>The visible texts that the author has not seen yet. From now on they count as known.</returns>
    public List<string> Learn(AppModel inNow, Predicate<AppModel>? inGoes = null) =>
    [
        .. from record in RecordsIn(inNow)
           where inGoes == null || inGoes(record)
           from value in record.PlainForm()
           let words = record.WordsIn(value.Key)
           where words.Length > 0 && Learn(value.Value)
           select words
    ];

    static IEnumerable<AppModel> RecordsIn(AppModel inWhole) => inWhole switch
    {
        ExerciseModel exercise => exercise.Questions.SelectMany(RecordsIn),
        QuestionModel question => [question, .. question.Fields, .. question.origin?.LeftOut ?? [], .. question.situation is { id: > 0 } situation ? [situation] : (IEnumerable<AppModel>)[]],
        _ => [inWhole],
    };
}
