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
    [InlineData("Bravo", "“Bravo”")]
    [InlineData("", "“”")]
    [InlineData(Fish, "“Le petit poisson argenté nage doucement…”")]
    public void AQuotationShowsTheFirstWords(string inText, string inShown) => Assert.Equal(inShown, Quotation.Of(inText));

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
        Assert.Subset(Letters(text).ToHashSet(), Letters(Quotation.Of(text).Trim('“', '”', '…', ArabicText.FromLeft, ArabicText.ApartFromRight, ArabicText.EndApart)).ToHashSet());

        static IEnumerable<string> Letters(string inText)
        {
            for (var letters = StringInfo.GetTextElementEnumerator(inText); letters.MoveNext();) yield return letters.GetTextElement();
        }
    }
}
