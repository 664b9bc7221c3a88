namespace Norvel.Data;

/// <summary>
/// The characters that end the pieces of a stored text. Authors can't type them within
/// a piece, because it would become two pieces when the text is loaded again.
/// </summary>
public static class Separators
{
    /// <param name="inTemplate">The id of the exercise kind.</param>
    public static string Of(int inTemplate, QuizFieldsType inField) => (inField, inTemplate) switch
    {
        (QuizFieldsType.WordsGenerator, 15 or 49) => "#",
        // These two kinds are also read with the separators of older texts.
        (QuizFieldsType.WordsGenerator, 30 or 31) => "&@_#~",
        (QuizFieldsType.WordsGenerator or QuizFieldsType.ExtraWord, _) => "&@_",
        (QuizFieldsType.DecoysGenerator, 30 or 31) => "%#",
        (QuizFieldsType.DecoysGenerator, _) => "%",
        _ => "",
    };

    /// <summary>Returns the characters as a message lists them.</summary>
    public static string Named(string inSigns) => string.Join(' ', inSigns.ToCharArray());
}
