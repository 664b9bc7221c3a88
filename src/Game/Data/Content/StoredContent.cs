using System.Text;

namespace Norvel.Data;

/// <summary>
/// Converts content that is stored in another form than the one in which it is played. The repair after loading creates the played
/// form; this class restores the stored one before a save. What its author hasn't changed is sent back exactly as it was received.
/// </summary>
static class StoredContent
{
    /// <summary>The template id of an exercise kind in which the switches of texts are stored inverted.</summary>
    const int WriteOnPicture = 57;

    /// <summary>A record's form as it was received, and as it was after the repair.</summary>
    internal sealed record Origin(Form Stored, Form Played)
    {
        /// <summary>Used in play, where nothing is sent back and so no form has to be remembered.</summary>
        public static readonly Origin Forgotten = new([], []);
        /// <summary>True when a paragraph was received with the separators that are used in play. They aren't converted before a save.</summary>
        public bool IsPlain { get; init; }
        /// <summary>Fields of the question that the repair has removed. The back-end still has them.</summary>
        public List<QuizFieldModel> LeftOut { get; init; } = [];
    }

    /// <summary>Repairs a question that is still in its stored form. A question that has been repaired stays as it is.</summary>
    /// <param name="inKeeps">Whether the question may be saved again, so that its stored form must be remembered.</param>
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
        inQuestion.MarkStored(question);
        foreach (var (field, stored) in fields) field.MarkStored(stored);
        inQuestion.situation?.MarkStored(inQuestion.situation.ToForm());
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

    /// <summary>Swaps "&amp;" and "@": in the stored texts of two exercise kinds, "@" ends a fixed text and "&amp;" an answer.</summary>
    static string Exchange(string inText) => string.Concat(inText.Select(static sign => sign switch { '&' => '@', '@' => '&', _ => sign }));

    /// <summary>Converts a stored paragraph with gaps to the markup that <see cref="WordGaps"/> reads.</summary>
    public static string ReadParagraph(string inStored)
    {
        var text = new StringBuilder();
        foreach (var sign in inStored)
        {
            if (sign == '#') continue;
            // A line break also ends the text before it, unless that text has a separator of its own.
            if (sign == '_' && text.Length > 0 && text[^1] is not ('&' or '@')) text.Append('&');
            text.Append(sign switch { '@' or '~' => '&', '&' => '@', _ => sign });
        }
        if (text.Length > 0 && text[^1] is not ('&' or '@')) text.Append('&');
        return text.Replace("\r", "").Replace("\n", "").ToString();
    }
}
