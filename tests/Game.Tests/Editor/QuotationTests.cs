using System.Globalization;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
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

    /// <summary>Reading pages and pictures may have no question of their own.</summary>
    [Theory]
    [InlineData("Qui nage ?", "Lis bien.", "Le héron", "Exercise 2, question 1 “Qui nage ?”")]
    [InlineData(" ", "Lis bien.", "Le héron", "Exercise 2, question 1 “Lis bien.”")]
    [InlineData("", "", "Le héron", "Exercise 2, question 1 “Le héron”")]
    [InlineData("", "", "", "Exercise 2, question 1")]
    public void AQuestionIsNamedByItsPlaceAndItsFirstWords(string inMain, string inSub, string inField, string inName)
    {
        var question = new QuestionModel(5) { mainQuestion = inMain, subQuestion = inSub, successMessage = "", fields = [new(6) { type = "textCheckBox", textA = inField }] };
        Assert.Equal(ArabicText.FromLeft + inName, NameInList.Of(new ExerciseModel(4) { displayIndex = 2, questions = [question] }, question));
    }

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
