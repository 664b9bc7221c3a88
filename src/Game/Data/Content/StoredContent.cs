using System.Text;

namespace Norvel.Data;

/// <summary>
/// Some content is stored in another form than it is played in. The repair after loading turns it into the played one;
/// what goes back to the back-end is turned here. What nobody edited goes back letter by letter as it came.
/// </summary>
static class StoredContent
{
    /// <summary>A kind of exercise in which the switches of texts are stored the other way round.</summary>
    const int WriteOnPicture = 57;

    /// <summary>What a record's form held when it came, and after the repair.</summary>
    internal sealed record Origin(Form Stored, Form Played)
    {
        /// <summary>In play nothing is ever sent back, so nothing is kept.</summary>
        public static readonly Origin Forgotten = new([], []);
        /// <summary>The signs of a paragraph came as they are played, and go back unchanged.</summary>
        public bool IsPlain { get; init; }
        /// <summary>Fields that the question came with, and the repair has taken out. The back-end still has them.</summary>
        public List<QuizFieldModel> LeftOut { get; init; } = [];
    }

    /// <summary>Runs a repair on a question that is still as it was stored; one that is repaired already stays as it is.</summary>
    /// <param name="inKeeps">Whether it may be saved again.</param>
    public static void Repair(QuestionModel inQuestion, bool inKeeps, Action inRepair)
    {
        if (inQuestion.origin != null) return;
        if (!inKeeps)
        {
            inRepair();
            inQuestion.origin = Origin.Forgotten;
            return;
        }
        var question = inQuestion.PlainForm();
        var fields = inQuestion.fields.Select(static field => (field, stored: field.PlainForm())).ToList();
        inQuestion.KnowStored(question);
        foreach (var (field, stored) in fields) field.KnowStored(stored);
        inQuestion.situation?.KnowStored(inQuestion.situation.ToForm());
        inRepair();
        inQuestion.origin = new(question, inQuestion.PlainForm()) { LeftOut = [.. fields.Select(static entry => entry.field).Except(inQuestion.fields)] };
        foreach (var (field, stored) in fields) field.origin = new(stored, field.PlainForm()) { IsPlain = inQuestion.skipFixingData };
    }

    public static Form ToStored(QuestionModel inQuestion) => Restored(inQuestion.PlainForm(), inQuestion.origin, static (_, value) => value);

    public static Form ToStored(QuizFieldModel inField) => Restored(inField.PlainForm(), inField.origin, (inField.templateId, inField.QFType) switch
    {
        (30 or 31, QuizFieldsType.WordsGenerator) when inField.origin is not { IsPlain: true } => static (key, value) => key is "textA" or "audioData" ? Exchange(value) : value,
        (WriteOnPicture, QuizFieldsType.ToggleText) => static (key, value) => key != "toggleA" ? value : value == "True" ? "False" : "True",
        _ => static (_, value) => value,
    });

    static Form Restored(Form inNow, Origin? inOrigin, Func<string, string, string> inTranslate)
    {
        foreach (var key in inNow.Keys.ToList())
            inNow[key] = inOrigin != null && inOrigin.Played.GetValueOrDefault(key) == inNow[key] ? inOrigin.Stored[key] : inTranslate(key, inNow[key]);
        return inNow;
    }

    /// <summary>Two kinds of exercises are stored with the signs of fixed text and gap exchanged.</summary>
    static string Exchange(string inText) => string.Concat(inText.Select(static sign => sign switch { '&' => '@', '@' => '&', _ => sign }));

    /// <summary>A paragraph with gaps, as it is stored, in the markup that <see cref="WordGaps"/> reads.</summary>
    public static string ReadParagraph(string inStored)
    {
        var text = new StringBuilder();
        foreach (var sign in inStored)
        {
            if (sign == '#') continue;
            // A line break ends the run before it, unless that one ended itself.
            if (sign == '_' && text.Length > 0 && text[^1] is not ('&' or '@')) text.Append('&');
            text.Append(sign switch { '@' or '~' => '&', '&' => '@', _ => sign });
        }
        if (text.Length > 0 && text[^1] is not ('&' or '@')) text.Append('&');
        return text.Replace("\r", "").Replace("\n", "").ToString();
    }
}
