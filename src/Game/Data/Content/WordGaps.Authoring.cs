using System.Globalization;
using System.Text;

namespace Norvel.Data;

// The same markup for those who write it: every piece has a clip of its own.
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

    /// <param name="inIsList">Words alone, from which pupils build a sentence: there only "#" is a sign.</param>
    public static IEnumerable<WordModel> ReadWords(string? inText, string? inAudio, bool inIsList)
    {
        foreach (var (sign, text, clip) in PiecesOf(inText, inAudio, inIsList ? "#" : "&@_", "&@#_"))
        {
            var type = sign switch { '&' => WordType.Static, '@' => WordType.Field, '#' => WordType.Word, _ => WordType.Line };
            // Blanks between two words are no piece.
            if (type == WordType.Line || (type == WordType.Static ? text.Trim() : text).Length > 0) yield return new() { TextValue = text, Type = type, AudioId = clip ?? 0 };
        }
    }

    /// <summary>The piece whose voice reads the whole text: the first that has one, else the first that can get one.</summary>
    /// <param name="inWordsSpeak">The words that pupils put into the gaps speak for themselves.</param>
    public static WordModel? ReaderOf(IEnumerable<WordModel> inText, bool inWordsSpeak)
    {
        var able = inText.Where(piece => piece.Type == WordType.Static || piece.Type == WordType.Field && !inWordsSpeak).ToList();
        return able.Find(static piece => piece.AudioId > 0) ?? able.FirstOrDefault();
    }

    /// <summary>Wrong words in all forms that were ever stored; they are written in the newest.</summary>
    public static IEnumerable<WordModel> ReadDecoys(QuizFieldModel inField)
    {
        var isOldList = !inField.audioData.Contains('%') && !inField.textA.Contains('&');
        var words = isOldList ? Cut(inField.textA.Replace('#', '%'), '%').Select(word => (word, audioId: inField.textAVocal)) : DecoysOf(inField);
        return words.Select(static decoy => new WordModel { TextValue = decoy.word, AudioId = decoy.audioId, Type = WordType.Decoy });
    }
}
