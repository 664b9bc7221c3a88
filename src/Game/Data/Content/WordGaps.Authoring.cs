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
        var text = inText ?? "";
        if (inIsList && text.Length > 0 && text[^1] != '#') text += '#';
        var clips = new Queue<int>((inAudio ?? "").Split('&', '@', '#', '_').Where(static piece => int.TryParse(piece, CultureInfo.InvariantCulture, out _)).Select(static piece => int.Parse(piece, CultureInfo.InvariantCulture)));
        for (int at = 0, start = 0; at < text.Length; at++)
        {
            if (!(inIsList ? "#" : "&@_").Contains(text[at])) continue;
            var run = text[start..at];
            start = at + 1;
            var type = text[at] switch { '&' => WordType.Static, '@' => WordType.Field, '#' => WordType.Word, _ => WordType.Line };
            if (type == WordType.Line) yield return new() { Type = type };
            else if (run.Length > 0)
            {
                // Blanks between two words are no piece, but have a number.
                clips.TryDequeue(out var clip);
                if (type != WordType.Static || !string.IsNullOrWhiteSpace(run)) yield return new() { TextValue = run, Type = type, AudioId = clip };
            }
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
