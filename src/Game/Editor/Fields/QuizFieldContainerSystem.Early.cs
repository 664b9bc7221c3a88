using Norvel.Editor.Chapter;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Fields;

// Lets authors type while the back-end is still creating a field. Then the text is entered there, and each line break acts like the Enter key.
partial class QuizFieldContainerSystem
{
    /// <summary>The text typed for each field that is being created. The key names its question, and the field that will contain it.</summary>
    readonly Dictionary<(QuestionModel question, QuizFieldModel? parent), string> early = [];

    EditedText? EarlyIn(QuizFieldModel? inParent) => inParent == null ? view.Early : ParentsFields.FirstOrDefault(field => field.model == inParent)?.Early;

    /// <returns>Null if the first text can't be typed into an ordinary input field.</returns>
    Func<Builder, EditedText>? EarlyText(QuestionModel inQuestion, QuizFieldModel? inParent, params IEnumerable<QuizFieldsType> inKinds) =>
        !inKinds.TakeWhile(static kind => kind is not (QuizFieldsType.WordsGenerator or QuizFieldsType.ExtraWord)).Any(FieldKinds.TakesText) ? null : inside =>
        {
            var text = EditedText.Build(inside, "Text", "Text");
            text.Field.MultiLine = true;
            text.Show(early.GetValueOrDefault((inQuestion, inParent), ""), new QuizFieldModel());
            text.OnTyped += typed => early[(inQuestion, inParent)] = typed;
            return text;
        };

    /// <summary>Shows grey lines for the fields that a new question begins with.</summary>
    void ShowFirst(QuestionModel inQuestion, TemplateModel inTemplate)
    {
        var (count, most) = (inQuestion.Fields.Count, inTemplate.fieldsBoundaries.x);
        view.ShowMaking(count, most - count, EarlyText(inQuestion, null, Enumerable.Range(0, most).Select(place => inTemplate.GetType(place).type)));
    }

    /// <summary>Returns the text typed for a new field and removes it here, so that the next new field begins empty.</summary>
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
            // The author has opened another question, so the whole text goes into this one field.
            inField.textA = inTyped.Replace('\n', ' ');
            Records.Save(inField);
        }
    }

    /// <summary>Called when the field can't be created. The author is then offered the typed text for copying.</summary>
    void OfferEarly(QuestionModel inQuestion, QuizFieldModel? inParent)
    {
        if (early.Remove((inQuestion, inParent)) && this.IsAlive()) Need<EditModeSystem>().ShowNews("");
    }
}
