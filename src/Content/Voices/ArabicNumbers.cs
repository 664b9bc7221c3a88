using System.Globalization;
using System.Text.RegularExpressions;

namespace Norvel.Content.Voices;

/// <summary>
/// Writes the numbers and signs of an Arabic text as words, up to 999,999,999. A number has another form for feminine things. Their gender is known
/// from the ending of the counted word, except for the words that are listed here.
/// </summary>
static partial class ArabicNumbers
{
    static readonly (string Sign, string Word)[] signs = [("+", "زائِد"), ("−", "ناقِص"), ("×", "في"), ("÷", "عَلى"), ("=", "يُساوي")];

    static readonly string[] masculineUnits = ["", "واحِد", "اثْن", "ثَلاثَة", "أَرْبَعَة", "خَمْسَة", "سِتَّة", "سَبْعَة", "ثَمانِيَة", "تِسْعَة", "عَشَرَة"];
    static readonly string[] feminineUnits = ["", "واحِدَة", "اثْنَت", "ثَلاث", "أَرْبَع", "خَمْس", "سِتّ", "سَبْع", "ثَمانِي", "تِسْع", "عَشْر"];
    static readonly string[] tens = ["", "", "عِشْر", "ثَلاث", "أَرْبَع", "خَمْس", "سِتّ", "سَبْع", "ثَمان", "تِسْع"];

    // Their plural looks feminine, but the singular is masculine, or the other way round.
    static readonly HashSet<string> masculine = ["سَنْتيمِتْراتٍ", "كيلومِتْراتٍ", "لِتْراتٍ", "غِراماتٍ", "مُرَبَّعاتٍ", "حَيَواناتٍ", "أَحْذِيَةٍ", "أَصْواتٍ", "كيلوغِراماتٍ", "سَنْتيلِتْراتٍ", "مِلّيمِتْراتٍ", "مِلّيلِتْراتٍ", "صَنْتيمِتْراتٍ", "صَنْتيلِتْراتٍ"];
    static readonly HashSet<string> feminine = ["دَقائِقَ", "ثَوانٍ", "قِطَعٍ", "أَرْجُلٍ", "أَوْراقٍ", "كُؤوسٍ"];

    // A space between groups of three digits belongs to the number.
    [GeneratedRegex(@"\d{1,3}(?:[ \u00a0\u202f]\d{3})+(?!\d)|\d+")]
    private static partial Regex Number { get; }

    /// <summary>The end of a text before a number in the genitive: a preposition or a sign, also with other numbers between them.</summary>
    [GeneratedRegex(@"(?:^|[\s«(])[وف]?َ?(?:مِنْ|إِلى|في|عَلى|عَنْ|بَيْنَ|مَعَ|حَتّى|حَوالَيْ|بَعْدَ|قَبْلَ|نِصْفُ|ثُلُثُ|رُبُعُ|زائِد|ناقِص|ضِعْفُ|سَنَةَ|سَنَةِ|العَدَدِ|لِلْعَدَدِ|بِالرَّقْمِ) (?:\d[^.:؟!،]* (?:وَ|أَوْ |أَمْ ))?$|(?:^|\s)(?:وَ)?(?:بِ|لِ|كَ)ـ? ?$")]
    private static partial Regex BeforeGenitive { get; }

    [GeneratedRegex(@"(?:يُساوي|لِأَنَّ|يَعْرِفُ|أَجِدُ|آخُذُ|زِدْتُ|أَحْسُبُ|لِأَحْسُبَ|العَدَدَ|أَصُفُّ) $|السّاعَةَ \S+(?: عَشْرَة)? وَ$")]
    private static partial Regex BeforeAccusative { get; }

    /// <summary>The word after a number that names what is counted, known by its ending.</summary>
    [GeneratedRegex(@"^[ \u00a0\u202f]([\u0621-\u0652]+(?:ٍ|ً|ًا)|[\u0621-\u064a]َ[\u0621-\u064a]ا[\u0621-\u0652]+َ)(?![\u0621-\u0652])")]
    private static partial Regex Counted { get; }

    public static string Spell(string inText)
    {
        var text = signs.Aggregate(inText, static (text, pair) => text.Replace(pair.Sign, pair.Word));
        return Number.Replace(text, match =>
        {
            var (before, counted) = (text[..match.Index], Counted.Match(text[(match.Index + match.Length)..]).Groups[1].Value);
            var number = int.Parse(string.Concat(match.Value.Where(char.IsAsciiDigit)), CultureInfo.InvariantCulture);
            // Three to ten things are in the plural. In "6,3 seconds", the singular belongs to the whole number.
            if (number % 100 is >= 3 and <= 10 && counted.TrimEnd('ا').EndsWith('ً'))
                counted = "";
            var grammaticalCase = BeforeGenitive.IsMatch(before) ? Case.Genitive : BeforeAccusative.IsMatch(before) ? Case.Accusative : Case.Nominative;
            return Write(number, new Form(IsFeminine(counted), grammaticalCase, counted != ""));
        });
    }

    static bool IsFeminine(string inCounted) =>
        feminine.Contains(inCounted) || (!masculine.Contains(inCounted) && Regex.IsMatch(inCounted, "(?:ة|ات)[\u064b-\u0650]ا?$"));

    static string Write(int inNumber, Form inForm)
    {
        if (inNumber == 0)
            return "صِفْر" + inForm.Ending;
        var parts = new List<string>();
        var (millions, thousands, rest) = (inNumber / 1_000_000, inNumber / 1000 % 1000, inNumber % 1000);
        if (millions > 0)
            parts.Add(Multiple(millions, "مِلْيون", "مَلايينَ", inForm with { IsBeforeCounted = inForm.IsBeforeCounted && thousands + rest == 0 }));
        if (thousands > 0)
            parts.Add(Multiple(thousands, "أَلْف", "آلافٍ", inForm with { IsBeforeCounted = inForm.IsBeforeCounted && rest == 0 }));
        if (rest > 0)
            parts.Add(BelowThousand(rest, inForm));
        return string.Join(" وَ", parts);
    }

    /// <summary>Some thousands or millions.</summary>
    static string Multiple(int inCount, string inOne, string inMany, Form inForm) => (inCount, inCount % 100) switch
    {
        (1, _) => inOne + inForm.Ending,
        (2, _) => inOne + inForm.Pair,
        (_, >= 3 and <= 10) => $"{BelowThousand(inCount, Before(inForm))} {(inForm.IsBeforeCounted ? inMany.TrimEnd('َ', 'ٍ') + "ِ" : inMany)}",
        (_, > 10) => $"{BelowThousand(inCount, Before(inForm))} {inOne}{(inForm.IsBeforeCounted ? "َ" : "ًا")}",
        _ => $"{BelowThousand(inCount, Before(inForm))} {inOne}{(inForm.IsBeforeCounted ? "ِ" : "ٍ")}",
    };

    static Form Before(Form inForm) => new(false, inForm.Case, true);

    static string BelowThousand(int inNumber, Form inForm)
    {
        var (hundreds, rest) = (inNumber / 100, inNumber % 100);
        if (hundreds == 0)
            return BelowHundred(rest, inForm);
        var form = inForm with { IsBeforeCounted = inForm.IsBeforeCounted && rest == 0 };
        var hundred = hundreds switch
        {
            1 => "مِئَة" + form.Ending,
            2 => "مِئَت" + form.Pair,
            8 => "ثَمانِمِئَة" + (form with { Case = Case.Genitive }).Ending,
            _ => $"{feminineUnits[hundreds]}{(form with { IsBeforeCounted = true }).Ending}مِئَة{(form with { Case = Case.Genitive }).Ending}",
        };
        return rest == 0 ? hundred : $"{hundred} وَ{BelowHundred(rest, inForm)}";
    }

    static string BelowHundred(int inNumber, Form inForm)
    {
        var (unit, ten) = (inNumber % 10, tens[inNumber / 10] + (inForm.Case == Case.Nominative ? "ونَ" : "ينَ"));
        var (units, teen) = inForm.IsFeminine ? (feminineUnits, " عَشْرَةَ") : (masculineUnits, " عَشَرَ");
        return inNumber switch
        {
            2 => units[2] + (inForm with { IsBeforeCounted = false }).Pair,
            8 when inForm.IsFeminine => inForm.IsBeforeCounted ? "ثَماني" : "ثَمانٍ",
            <= 10 => units[inNumber] + inForm.Ending,
            11 => (inForm.IsFeminine ? "إِحْدى" : "أَحَدَ") + teen,
            12 => units[2] + (inForm with { IsBeforeCounted = true }).Pair + teen,
            < 20 => $"{units[unit]}َ{teen}",
            _ when unit == 0 => ten,
            _ when unit == 1 && inForm.IsFeminine => $"إِحْدى وَ{ten}",
            _ => $"{BelowHundred(unit, inForm with { IsBeforeCounted = false })} وَ{ten}",
        };
    }

    enum Case { Nominative, Accusative, Genitive }

    /// <param name="IsBeforeCounted">True if the counted word follows.</param>
    readonly record struct Form(bool IsFeminine, Case Case, bool IsBeforeCounted)
    {
        public string Ending => (Case, IsBeforeCounted) switch
        {
            (Case.Nominative, true) => "ُ",
            (Case.Nominative, _) => "ٌ",
            (Case.Accusative, true) => "َ",
            (Case.Accusative, _) => "ً",
            (_, true) => "ِ",
            _ => "ٍ",
        };

        /// <summary>The ending of two hundred, two thousand and the like.</summary>
        public string Pair => (Case, IsBeforeCounted) switch { (Case.Nominative, true) => "ا", (Case.Nominative, _) => "انِ", (_, true) => "َيْ", _ => "َيْنِ" };
    }
}
