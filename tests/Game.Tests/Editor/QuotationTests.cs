using System.Globalization;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Engine;

namespace Norvel.Tests;

public class QuotationTests
{
    const string Fish = "Le petit poisson argenté nage doucement dans la rivière, sous les branches du vieux saule. ";

    [Theory]
    [InlineData("Bravo", "“Bravo”")]
    [InlineData("", "“”")]
    [InlineData(Fish + Fish + "La loutre rit.", $"“{Fish}{Fish}La loutre rit.”")]
    [InlineData(Fish + Fish + Fish + Fish + "La loutre rit.", $"“{Fish}Le petit … le. {Fish}{Fish}La loutre rit.”")]
    public void AQuotationShowsHowATextBeginsAndWhatWasAddedLast(string inText, string inShown) => Assert.Equal(inShown, Quotation.Of(inText));

    /// <summary>Wherever the text is cut, no vowel mark loses its letter and no emoji is split.</summary>
    [Theory]
    [InlineData("اَلسَّمَكَةُ👩‍🚀الصَّغِيرَةُ")]
    [InlineData("🐟🐠")]
    public void LettersStayWhole(string inWord)
    {
        var text = string.Concat(Enumerable.Repeat(inWord, 200));
        Assert.Subset(Letters(text).ToHashSet(), Letters(Quotation.Of(text).Replace(" … ", "").Trim('“', '”', ArabicText.FromLeft, ArabicText.ApartFromRight, ArabicText.EndApart)).ToHashSet());

        static IEnumerable<string> Letters(string inText)
        {
            for (var letters = StringInfo.GetTextElementEnumerator(inText); letters.MoveNext();) yield return letters.GetTextElement();
        }
    }
}
