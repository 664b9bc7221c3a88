using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Content.Voices;

/// <summary>
/// Writes Arabic texts in the signs of the speech model. The texts must have their vowel marks. Between the methods, each sound is one
/// character: A, I and U are long vowels, N is the n of an ending and T the letter ة. The letters ح, ع, ص, ض, ط, ظ and ء are H, E, S, D, Q,
/// Z and '. A - follows the vowel of an article.
/// </summary>
static partial class ArabicReader
{
    const string Vowels = "aiuAIU";
    const char Shadda = '\u0651', Sukun = '\u0652';

    static readonly Dictionary<char, string> Consonants = new()
    {
        ['ء'] = "'", ['أ'] = "'", ['إ'] = "'", ['ؤ'] = "'", ['ئ'] = "'", ['ب'] = "b", ['ة'] = "T", ['ت'] = "t", ['ث'] = "θ", ['ج'] = "ʒ", ['ح'] = "H",
        ['خ'] = "x", ['د'] = "d", ['ذ'] = "ð", ['ر'] = "r", ['ز'] = "z", ['س'] = "s", ['ش'] = "ʃ", ['ص'] = "S", ['ض'] = "D", ['ط'] = "Q", ['ظ'] = "Z",
        ['ع'] = "E", ['غ'] = "ɣ", ['ف'] = "f", ['ق'] = "q", ['ك'] = "k", ['ل'] = "l", ['م'] = "m", ['ن'] = "n", ['ه'] = "h", ['و'] = "w", ['ي'] = "j",
    };

    static readonly Dictionary<char, string> Marks = new()
    {
        ['\u064b'] = "aN", ['\u064c'] = "uN", ['\u064d'] = "iN", ['\u064e'] = "a", ['\u064f'] = "u", ['\u0650'] = "i", ['\u0670'] = "A",
    };

    // What the model doesn't have is replaced by the signs that listeners understand best.
    static readonly (string Sound, string Signs)[] Signs =
        [("H", "hh"), ("E", "ɑ"), ("S", "s"), ("D", "d"), ("Q", "t"), ("Z", "ð"), ("'", ""), ("T", ""), ("A", "aː"), ("Ɑ", "ɑː"), ("I", "iː"), ("U", "uː")];

    [GeneratedRegex(@"([\u0621-\u063a\u0641-\u064a\u0671])([\u064b-\u0652\u0670]*)")]
    private static partial Regex Letter { get; }

    [GeneratedRegex(@"[«»“”""()\u0640]")]
    private static partial Regex Silent { get; }

    [GeneratedRegex(@"\s*([.!:…?,;—])(\s*[.!:…?,;—])*")]
    private static partial Regex Pause { get; }

    /// <param name="inKeepsEnding">True if the last vowel is spoken even before a pause.</param>
    public static string Read(string inText, bool inKeepsEnding)
    {
        var text = Silent.Replace(inText, "").Replace('؟', '?').Replace('،', ',').Replace('؛', ';').Replace('–', '—').Trim();
        var (signs, start) = (new StringBuilder(), 0);
        foreach (var (index, length, mark) in Pause.Matches(text).Select(static match => (match.Index, match.Length, match.Value.Trim()[..1])).Append((text.Length, 0, "")))
        {
            signs.Append(signs.Length > 0 && start < index ? " " : "").Append(ReadPhrase(text[start..index], inKeepsEnding)).Append(mark);
            start = index + length;
        }

        return signs.ToString();
    }

    static string ReadPhrase(string inText, bool inKeepsEnding)
    {
        var words = new List<string>();
        foreach (var word in inText.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var sounds = word == "ال" ? "'al" : ReadWord(word);
            if (sounds.StartsWith('+') && words.Count > 0)
            {
                // Nothing is spoken between the end of the word before and this word's second sound.
                sounds = sounds[2..];
                var before = words[^1];
                words[^1] = before[^1] switch { 'A' => before[..^1] + "a", 'I' => before[..^1] + "i", 'U' => before[..^1] + "u", 'a' or 'i' or 'u' => before, _ => before + "i" };
            }

            if (sounds.Length > 0)
                words.Add(sounds.TrimStart('+'));
        }

        if (words.Count > 0 && !inKeepsEnding)
            words[^1] = EndBeforePause(words[^1]);
        return string.Join(' ', words.Select(WriteWord));
    }

    /// <returns>The sounds of a word. A vowel that is silent after another word has a + before it.</returns>
    static string ReadWord(string inWord)
    {
        var letters = Letter.Matches(inWord).Select(static match => (Letter: match.Groups[1].Value[0], Marks: match.Groups[2].Value)).ToList();
        var sounds = new StringBuilder();
        for (var i = 0; i < letters.Count; i++)
        {
            var (letter, marks) = letters[i];
            var next = i + 1 < letters.Count ? letters[i + 1] : default;
            var vowel = string.Concat(marks.Where(Marks.ContainsKey).Select(mark => Marks[mark]));
            if (vowel == "aA")
                vowel = "A";
            var last = sounds.Length > 0 ? sounds[^1] : ' ';
            switch (letter)
            {
                case 'آ':
                    sounds.Append("'A");
                    break;
                case 'ا' or 'ٱ' when i == 0:
                    sounds.Append('+').Append(vowel != "" ? vowel : IsLam(next) ? "a-" : "i");
                    break;
                case 'ا' or 'ٱ' or 'ى' when vowel != "":
                    sounds.Append(vowel);
                    break;
                case 'ا' or 'ٱ' or 'ى':
                    if (last == 'N')
                        break;
                    if (IsJoined(letters, i))
                        sounds.Append(IsLam(next) ? "-" : "");
                    else if (IsArticle(letters, i - 1))
                        sounds.Append('i');
                    else if (last == 'a')
                        sounds[^1] = 'A';
                    else if (!Vowels.Contains(last))
                        sounds.Append('A');
                    break;
                case 'و' when marks == "" && last == 'N':
                    break;
                case 'و' or 'ي' when marks == "" && !IsConsonant(letters, i):
                    var (own, longer) = letter == 'و' ? ('u', 'U') : ('i', 'I');
                    if (last == own)
                        sounds[^1] = longer;
                    else
                        sounds.Append(Vowels.Contains(last) ? Consonants[letter][0] : longer);
                    break;
                case 'ل' when marks == "" && next.Marks?.Contains(Shadda) == true:
                    break;
                default:
                    sounds.Append(Consonants[letter]).Append(marks.Contains(Shadda) ? Consonants[letter] : "").Append(vowel);
                    break;
            }
        }

        return sounds.ToString();
    }

    /// <summary>True for the ل of an article, also in الَّذي.</summary>
    static bool IsLam((char Letter, string Marks) inLetter) => inLetter.Letter == 'ل' && (inLetter.Marks.Contains(Shadda) || !inLetter.Marks.Any(Marks.ContainsKey));

    static bool IsArticle(List<(char Letter, string Marks)> inLetters, int inAt) =>
        inAt > 0 && inLetters[inAt] is ('ل', "" or "\u0652") && inLetters[inAt - 1].Letter is 'ا' or 'ٱ' && (inAt == 1 || IsJoined(inLetters, inAt - 1));

    /// <summary>True for the silent ا of an article or of another word after وَ, فَ, بِ or كَ.</summary>
    static bool IsJoined(List<(char Letter, string Marks)> inLetters, int inAt) =>
        inAt is 1 or 2 && inLetters.Take(inAt).All(static letter => letter is ('و' or 'ف' or 'ب' or 'ك', "\u064e" or "\u0650"))
        && inAt + 1 < inLetters.Count && inLetters[inAt + 1] is var next && (next.Marks.Contains(Sukun) || next.Marks.Contains(Shadda) || next is ('ل', ""));

    static bool IsConsonant(List<(char Letter, string Marks)> inLetters, int inAt)
    {
        if (inAt == 0 || inLetters[inAt - 1].Marks.Contains(Sukun))
            return true;
        if (inAt + 1 == inLetters.Count || inLetters[inAt + 1] is not ('ا' or 'ى', _))
            return false;
        return inLetters[inAt].Letter != 'و' || inLetters[inAt + 1].Letter != 'ا' || inAt + 2 < inLetters.Count;
    }

    /// <summary>Before a pause, short endings aren't spoken.</summary>
    static string EndBeforePause(string inSounds)
    {
        var sounds = Regex.Replace(inSounds, "T[aiu]?N?$", "T");
        sounds = Regex.Replace(sounds, "aN$", "A");
        sounds = Regex.Replace(sounds, "[iu]N$", "");
        return Regex.Replace(sounds, "(?<![aiu][wj])[aiu]$", "");
    }

    static string WriteWord(string inSounds)
    {
        // Only a silent ة is still a T at the end. After a short vowel it doesn't count.
        var sounds = Stress(Regex.Replace(Regex.Replace(inSounds, "T(?=.)", "t"), "(?<=a)T$", "").Replace('N', 'n')).Replace("-", "");
        sounds = Regex.Replace(sounds, "a(?=ˈ?[SDQZqE])|(?<=[SDQZqE]ˈ?)a", "ɑ");
        sounds = Regex.Replace(sounds, "A(?=ˈ?[SDQZqE])|(?<=[SDQZqE]ˈ?)A", "Ɑ");
        return Signs.Aggregate(sounds, static (signs, pair) => signs.Replace(pair.Sound, pair.Signs));
    }

    /// <summary>Marks the stressed vowel. An article before the word is never stressed.</summary>
    static string Stress(string inSounds)
    {
        var start = inSounds.IndexOf('-') + 1;
        var vowels = Enumerable.Range(start, inSounds.Length - start).Where(at => Vowels.Contains(inSounds[at])).ToList();
        var last = vowels.Count - 1;
        return last < 0 ? inSounds : inSounds.Insert(vowels[IsHeavy(last) ? last : last > 0 && IsHeavy(last - 1) ? last - 1 : Math.Max(0, last - 2)], "ˈ");

        // A long vowel counts like a short one with a consonant.
        bool IsHeavy(int inVowel) =>
            (inVowel < last ? vowels[inVowel + 1] : inSounds.Length) - vowels[inVowel] - (char.IsUpper(inSounds[vowels[inVowel]]) ? 0 : 1) > 1;
    }
}
