using System.Globalization;
using System.Text;

namespace Norvel.Data;

// Reads and writes texts with gaps for authors. For them, a piece without a clip id has no voice; for pupils, Read gives it the clip of the piece before.
partial class WordGaps
{
    static char SignOf(WordType inType) => inType switch
    {
        WordType.Static => '&',
        WordType.Field => '@',
        WordType.Word => '#',
        WordType.Decoy => '%',
        _ => '_',
    };

    public static (string text, string audio) Write(IEnumerable<WordModel> inWords)
    {
        StringBuilder text = new(), audio = new();
        foreach (var word in inWords)
        {
            var sign = SignOf(word.Type);
            if (word.Type != WordType.Line)
            {
                text.Append(word.TextValue);
                audio.Append(CultureInfo.InvariantCulture, $"{word.AudioId}");
            }
            text.Append(sign);
            audio.Append(sign);
        }
        return (text.ToString(), audio.ToString());
    }

    /// <param name="inIsList">True for a list of words from which pupils build a sentence. There "#" is the only separator.</param>
    public static IEnumerable<WordModel> ReadWords(string? inText, string? inAudio, bool inIsList)
    {
        foreach (var (sign, text, clip) in PiecesOf(inText, inAudio, inIsList ? "#" : "&@_", "&@#_"))
        {
            var type = sign switch { '&' => WordType.Static, '@' => WordType.Field, '#' => WordType.Word, _ => WordType.Line };
            // Blanks between two words don't count as a piece.
            if (type == WordType.Line || (type == WordType.Static ? text.Trim() : text).Length > 0) yield return new() { TextValue = text, Type = type, AudioId = clip ?? 0 };
        }
    }

    /// <summary>Returns the piece whose voice reads the whole text: the first one with a voice, or else the first that can get one.</summary>
    /// <param name="inWordsSpeak">True when the words that pupils put into the gaps have voices of their own.</param>
    public static WordModel? ReaderOf(IEnumerable<WordModel> inText, bool inWordsSpeak)
    {
        var able = inText.Where(piece => piece.Type == WordType.Static || piece.Type == WordType.Field && !inWordsSpeak).ToList();
        return able.Find(static piece => piece.AudioId > 0) ?? able.FirstOrDefault();
    }

    /// <summary>Reads wrong words in every form in which they were ever stored. They are always written in the newest one.</summary>
    public static IEnumerable<WordModel> ReadDecoys(QuizFieldModel inField)
    {
        var isOldList = !inField.audioData.Contains('%') && !inField.textA.Contains('&');
        var words = isOldList ? Cut(inField.textA.Replace('#', '%'), '%').Select(word => (word, audioId: inField.textAVocal)) : DecoysOf(inField);
        return words.Select(static decoy => new WordModel { TextValue = decoy.word, AudioId = decoy.audioId, Type = WordType.Decoy });
    }
}
