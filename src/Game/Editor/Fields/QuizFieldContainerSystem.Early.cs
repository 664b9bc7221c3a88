using Norvel.Editor.Chapter;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Fields;

// Authors go on typing while the back-end is still making a field. Their words go into it, and each Enter leads on from there.
partial class QuizFieldContainerSystem
{
    /// <summary>What was typed so far, by the question and the field that the new one goes into.</summary>
    readonly Dictionary<(QuestionModel question, QuizFieldModel? parent), string> early = [];

    EditedText? EarlyIn(QuizFieldModel? inParent) => inParent == null ? view.Early : ParentsFields.FirstOrDefault(field => field.model == inParent)?.Early;

    /// <returns>Nothing where the first text is none to type just like that.</returns>
    Func<Builder, EditedText>? EarlyText(QuestionModel inQuestion, QuizFieldModel? inParent, params IEnumerable<QuizFieldsType> inKinds) =>
        !inKinds.TakeWhile(static kind => kind is not (QuizFieldsType.WordsGenerator or QuizFieldsType.ExtraWord)).Any(FieldKinds.TakesText) ? null : inside =>
        {
            var text = EditedText.Build(inside, "Text", "Text");
            text.Field.MultiLine = true;
            text.Show(early.GetValueOrDefault((inQuestion, inParent), ""), new QuizFieldModel());
            text.OnTyped += typed => early[(inQuestion, inParent)] = typed;
            return text;
        };

    /// <summary>Grey lines for all that a question begins with.</summary>
    void ShowFirst(QuestionModel inQuestion, TemplateModel inTemplate)
    {
        var (count, most) = (inQuestion.Fields.Count, inTemplate.fieldsBoundaries.x);
        view.ShowMaking(count, most - count, EarlyText(inQuestion, null, Enumerable.Range(0, most).Select(place => inTemplate.GetType(place).type)));
    }

    /// <summary>What comes next begins without it.</summary>
    string TakeEarly(QuestionModel inQuestion, QuizFieldModel? inParent)
    {
        if (!early.Remove((inQuestion, inParent), out var typed)) return "";
        LostWords.Drop([typed]);
        return typed;
    }

    void WriteEarly(string inTyped, QuizFieldModel? inField)
    {
        if (inField == null || inTyped.Length == 0) return;
        if (AllFields.Find(field => field.model == inField) is { } shown) view.TypeOn(shown.Object.GetAll<EditedText>().First(), inTyped);
        else
        {
            // Its author is at another question by now, and all stands in one answer.
            inField.textA = inTyped.Replace('\n', ' ');
            Records.Save(inField);
        }
    }

    /// <summary>The field will never come.</summary>
    void OfferEarly(QuestionModel inQuestion, QuizFieldModel? inParent)
    {
        if (early.Remove((inQuestion, inParent)) && this.IsAlive()) Need<EditModeSystem>().Tell("");
    }
}
