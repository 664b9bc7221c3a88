using System.Globalization;
using Norvel.Editor;
using Norvel.Engine;

namespace Norvel.Tests;

public class QuotationTests
{
    const string Fish = "Le petit poisson argenté nage doucement dans la rivière, sous les branches du vieux saule.";

    [Theory]
    [InlineData("Bravo", "Bravi", "“Bravo”")]
    [InlineData("", "Bravo", "“”")]
    [InlineData(Fish, "", "“Le petit poisson argenté nage doucement…”")]
    [InlineData(Fish, "Le petit poisson argenté nageait.", "“…nage doucement dans la rivière, sous les…”")]
    [InlineData(Fish, "Le petit poisson argenté nage doucement dans la rivière, sous les branches du vieux saul", "“…sous les branches du vieux saule.”")]
    [InlineData(Fish, Fish + " Il a faim.", "“…sous les branches du vieux saule.”")]
    [InlineData("https://www.lumora.example/textes/annee-3/francais/poisson-1.pdf", "https://www.lumora.example/textes/annee-3/francais/poisson-2.pdf", "“…1.pdf”")]
    public void AQuotationShowsWhatDiffers(string inText, string inOther, string inShown) => Assert.Equal(inShown, Quotation.Of(inText, inOther));

    /// <summary>Neither a mark without its letter nor half an emoji, wherever the text is cut.</summary>
    [Theory]
    [InlineData("اَلسَّمَكَةُ👩‍🚀الصَّغِيرَةُ")]
    [InlineData("🐟🐠")]
    public void LettersStayWhole(string inWord)
    {
        var text = string.Concat(Enumerable.Repeat(inWord, 9));
        var whole = Letters(text).ToHashSet();
        for (var same = 0; same < text.Length; same++)
            Assert.Subset(whole, Letters(Quotation.Of(text, text[..same]).Trim('“', '”', '…', ArabicText.FromLeft, ArabicText.ApartFromRight, ArabicText.EndApart)).ToHashSet());

        static IEnumerable<string> Letters(string inText)
        {
            for (var letters = StringInfo.GetTextElementEnumerator(inText); letters.MoveNext();) yield return letters.GetTextElement();
        }
    }
}
