using System.Text.RegularExpressions;

namespace Norvel.Content.Voices;

/// <summary>Writes a text in the signs that the speech model reads.</summary>
/// <param name="inPronounce">Returns the sounds of words in a language, in the International Phonetic Alphabet. Arabic doesn't need it.</param>
sealed partial class SignWriter(PronunciationList inPronunciation, Func<int, string, string> inPronounce)
{
    const int Arabic = 1;
    const string Gap = " … ", Vowels = "aeiouyøœɐɑɒæɔəɚɛɜɨɪɯɤʊʌᵻAIOQWYː\u0303";

    // Up to 300 signs that end with a sentence, or one longer sentence. The model reads at most 509 signs.
    [GeneratedRegex(@"\G *(?:(.{1,299}[.!?…]”?)(?= |$)|(.{1,508}?[.!?…]”?)(?= |$)|(.{1,509})(?= |$))")]
    private static partial Regex Sentences { get; }

    /// <returns>The signs of each part of the text. A part ends where a word is missing ("Le dragon … faim."). Long texts end a part after a sentence.</returns>
    public IReadOnlyList<string> Write(int inLanguage, string inText)
    {
        var text = inPronunciation.MendText(inLanguage, inLanguage == Arabic ? inText : LatinReader.Prepare(inLanguage, inText));
        if (inLanguage == Arabic)
            text = ArabicNumbers.Spell(text);
        // Lessons ask for the ending of a single word.
        var isWord = text.Split(' ').Count(static part => part.Any(char.IsLetterOrDigit)) == 1;
        return [.. text.Split(Gap)
            .Select(part => inPronunciation.MendSigns(inLanguage, inLanguage == Arabic ? ArabicReader.Read(part, isWord) : LatinReader.Read(inLanguage, part, words => inPronounce(inLanguage, words))))
            .SelectMany(static signs => signs.Length <= 300 ? [signs] : Sentences.Matches(signs).Select(static match => match.Value.Trim()))];
    }

    public static bool EndsInVowel(string inSigns) => Vowels.Contains(inSigns.LastOrDefault(static sign => !char.IsPunctuation(sign) && sign != ' '));
}
