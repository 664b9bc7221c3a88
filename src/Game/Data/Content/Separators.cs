namespace Norvel.Data;

/// <summary>The signs with which a stored text ends its pieces. Nobody can write them there: the text would come back in other pieces.</summary>
public static class Separators
{
    /// <param name="inTemplate">The number of the exercise kind.</param>
    public static string Of(int inTemplate, QuizFieldsType inField) => (inField, inTemplate) switch
    {
        (QuizFieldsType.WordsGenerator, 15 or 49) => "#",
        // These two are read with the signs of older texts as well.
        (QuizFieldsType.WordsGenerator, 30 or 31) => "&@_#~",
        (QuizFieldsType.WordsGenerator or QuizFieldsType.ExtraWord, _) => "&@_",
        (QuizFieldsType.DecoysGenerator, 30 or 31) => "%#",
        (QuizFieldsType.DecoysGenerator, _) => "%",
        _ => "",
    };

    /// <summary>The signs as a message names them.</summary>
    public static string Named(string inSigns) => string.Join(' ', inSigns.ToCharArray());
}
