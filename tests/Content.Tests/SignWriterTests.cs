/*
 * Turns short texts into signs through SignWriter and compares them with expected strings, one
 * string for each part that the speech model gets. The helper Write builds a new writer per call
 * from the real content folder and from a function that the test passes to pronounce words. That
 * function decides what is tested: it throws where Arabic has to be read from its vowel marks,
 * adds brackets where the splitting matters, and returns the words unchanged where lengths are
 * counted. Arabic numbers are also tested directly on ArabicNumbers.Spell, without a writer.
 */
using Norvel.Content;
using Norvel.Content.Voices;

namespace Norvel.Tests;

/// <summary>What the speech model is given to read.</summary>
public class SignWriterTests
{
    /// <summary>
    /// The function given to Write throws, so a text passes only if its signs are found without
    /// asking for a pronunciation. A text of one word keeps its short ending: الشَّمْسُ. ends in
    /// "su.". In a longer text that ending is dropped before a pause, so نامَ gives "nˈaːm", though
    /// هُوَ keeps its last vowel.
    /// </summary>
    [Theory]
    [InlineData("أَبٌ", "ˈabun")]
    [InlineData("مُعَلِّمٌ", "muɑˈɑllimun")]
    [InlineData("المَدْرَسَةِ", "almadrˈasati")]
    [InlineData("الشَّمْسُ.", "aʃʃˈamsu.")]
    [InlineData("اِسْمٌ", "ˈismun")]
    [InlineData("سَيّارَةٌ", "sajjˈaːratun")]
    [InlineData("زَرْقاءُ", "zarqˈɑːu")]
    [InlineData("شايٌ", "ʃˈaːjun")]
    [InlineData("طاوُوسٌ", "tɑːwˈuːsun")]
    [InlineData("أَيْنَ يوجَدُ هٰذا؟", "ˈajna jˈuːʒadu hˈaːðaː?")]
    [InlineData("حَلْوى لَذيذَةٌ", "hhˈalwaː laðˈiːða")]
    [InlineData("الأَوْلادُ ذَهَبوا.", "alawlˈaːdu ðˈahabuː.")]
    [InlineData("كِتابًا جَميلًا", "kitˈaːban ʒamˈiːlaː")]
    [InlineData("كَتَبَ بِالقَلَمِ، وَالوَلَدُ نامَ", "kˈataba bilqˈɑlam, walwˈaladu nˈaːm")]
    [InlineData("كَانَ الْوَالِدُ فِي الْبَيْتِ", "kˈaːna lwˈaːlidu fˈi lbˈajt")]
    [InlineData("العَسَلُ لِلنَّحْلَةِ", "alɑˈɑsalu linnˈahhla")]
    [InlineData("قِطٌّ اسْمُهُ «فُلْفُلٌ»!", "qˈittuni smˈuhu fˈulful!")]
    [InlineData("يَوْمُ الاثْنَيْنِ", "jˈawmu liθnˈajn")]
    [InlineData("مَنْ هُوَ؟ نامَتِ القِطَّةُ.", "mˈan hˈuwa? nˈaːmati lqˈittɑ.")]
    [InlineData("ما مَعْنى «ال»؟", "mˈaː mˈɑɑnaː ˈal?")]
    [InlineData("السَّمَكَةُ تَسْبَحُ … الماءِ.", "assamˈakatu tˈasbahh", "almˈaː.")]
    [InlineData("3 كُتُبٍ", "θalˈaːθatu kˈutub")]
    public void ArabicIsReadByItsVowelMarks(string inText, params string[] inSigns) =>
        Assert.Equal(inSigns, Write(1, inText, static _ => throw new InvalidOperationException("Nothing else needs to be asked.")));

    /// <summary>
    /// The counted noun decides the form of the number, and the words around it decide the case. 3
    /// before دَنانيرَ becomes ثَلاثَةُ, but 5 before تُفّاحاتٍ becomes خَمْسُ, without the ة.
    /// After بَيْنَ, 20 is عِشْرينَ instead of عِشْرونَ.
    /// </summary>
    [Theory]
    [InlineData("7 + 8 = 15", "سَبْعَةٌ زائِد ثَمانِيَةٍ يُساوي خَمْسَةَ عَشَرَ")]
    [InlineData("20 − 6", "عِشْرونَ ناقِص سِتَّةٍ")]
    [InlineData("40 + 8 = 48، لِأَنَّ 8", "أَرْبَعونَ زائِد ثَمانِيَةٍ يُساوي ثَمانِيَةً وَأَرْبَعينَ، لِأَنَّ ثَمانِيَةً")]
    [InlineData("4 × 12 ÷ 2", "أَرْبَعَةٌ في اثْنَيْ عَشَرَ عَلى اثْنَيْنِ")]
    [InlineData("بَيْنَ 20 وَ30", "بَيْنَ عِشْرينَ وَثَلاثينَ")]
    [InlineData("3 دَنانيرَ، 5 تُفّاحاتٍ", "ثَلاثَةُ دَنانيرَ، خَمْسُ تُفّاحاتٍ")]
    [InlineData("8 بَيْضاتٍ أَوْ 18 بَيْضَةً أَوْ 28 بَيْضَةً", "ثَماني بَيْضاتٍ أَوْ ثَمانِيَ عَشْرَةَ بَيْضَةً أَوْ ثَمانٍ وَعِشْرونَ بَيْضَةً")]
    [InlineData("9 سَنْتيمِتْراتٍ في 9 دَقائِقَ", "تِسْعَةُ سَنْتيمِتْراتٍ في تِسْعِ دَقائِقَ")]
    [InlineData("11 يَوْمًا، 21 بَيْضَةً", "أَحَدَ عَشَرَ يَوْمًا، إِحْدى وَعِشْرونَ بَيْضَةً")]
    [InlineData("100 غِرامٍ، 200 غِرامٍ، 345", "مِئَةُ غِرامٍ، مِئَتا غِرامٍ، ثَلاثُمِئَةٍ وَخَمْسَةٌ وَأَرْبَعونَ")]
    [InlineData("1 000 مِتْرٍ، 2 500، 99 999", "أَلْفُ مِتْرٍ، أَلْفانِ وَخَمْسُمِئَةٍ، تِسْعَةٌ وَتِسْعونَ أَلْفًا وَتِسْعُمِئَةٍ وَتِسْعَةٌ وَتِسْعونَ")]
    [InlineData("7 000 000، 100 000، 0", "سَبْعَةُ مَلايينَ، مِئَةُ أَلْفٍ، صِفْرٌ")]
    [InlineData("سَنَةَ 1850 أَكَلَ", "سَنَةَ أَلْفٍ وَثَمانِمِئَةٍ وَخَمْسينَ أَكَلَ")]
    [InlineData("العَدَدَ 7، وَلِـ3 أَطْفالٍ", "العَدَدَ سَبْعَةً، وَلِـثَلاثَةِ أَطْفالٍ")]
    public void ArabicNumbersAgreeWithWhatIsCounted(string inText, string inWords) => Assert.Equal(inWords, ArabicNumbers.Spell(inText));

    /// <summary>Here, brackets enclose the words that are looked up together.</summary>
    [Theory]
    [InlineData(10, "It costs 1,000. Is it 10:30?", "[It costs 1,000]. [Is it 10:30]?")]
    [InlineData(10, "“Oh no!” said Tom: “7.82…”", "“[Oh no]!” [said Tom]: “[7.82]…”")]
    [InlineData(10, "1 m, 2 m and 1,500 km", "[1 metɹe], [2 metɹes and 1,500 kilometɹes]")]
    [InlineData(10, "Eat 1/2 of it (now).", "[Eat one half of it] ([now]).")]
    [InlineData(10, "Luna can go.", "[Luna can go].")]
    [InlineData(14, "« L’eau ! » dit-il ; 75 cL.", "“[L'eau]!” [ditil]; [75 centilitre].")]
    [InlineData(14, "Il est 10 h 30.", "[Il est 10 heures 30].")]
    [InlineData(14, "Le dragon … faim.", "[Le dragon]", "[faim].")]
    public void ATextIsSplitAtItsPunctuation(int inLanguage, string inText, params string[] inSigns) => Assert.Equal(inSigns, Write(inLanguage, inText, static words => $"[{words}]"));

    /// <summary>The speech model takes at most 509 signs at a time.</summary>
    [Fact]
    public void ALongTextIsSplitAfterASentence()
    {
        // 60 words of two letters, 59 spaces and a full stop make 180 signs.
        var sentence = $"{string.Join(' ', Enumerable.Repeat("go", 60))}.";
        // Both sentences together have 361 signs, which is below 509, and are still split. The
        // short sentences of the test above stay in one part.
        Assert.Equal([sentence, sentence], Write(10, $"{sentence} {sentence}", static words => words));
        // These 1799 signs contain no sentence end to split at, yet no part may be empty or exceed
        // the limit.
        Assert.All(Write(10, string.Join(' ', Enumerable.Repeat("go", 600)), static words => words), static part => Assert.InRange(part.Length, 1, 509));
    }

    static IReadOnlyList<string> Write(int inLanguage, string inText, Func<string, string> inPronounce)
    {
        var faults = new Faults();
        var pronunciation = new PronunciationList(TestContent.Folder, faults);
        // A fault found in the content folder ends the test here, before any signs are compared.
        Assert.Empty(faults.Found);
        return new SignWriter(pronunciation, (_, words) => inPronounce(words)).Write(inLanguage, inText);
    }
}
