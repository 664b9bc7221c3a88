using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Presentation;

namespace Norvel.Tests;

public class ReadingTests
{
    /// <summary>When the language has changed, the next question mirrors the header of the card.</summary>
    [Fact]
    public void AnOpenCardChangesItsDirectionWithTheLanguage()
    {
        using var app = new ExerciseApp();
        var header = app.Host.Build(app.Card, static card => QuestionCard.Build(card).Fill()).questionHeader;
        var voice = header.mainQuestionAudioBtn;
        (float voice, TextAnchor text, bool isMirrored) Show(ContentLanguage inLanguage)
        {
            if (Application.Need<MLSystem>().CurrentLanguage!.language != (int)inLanguage) Application.Need<MLSystem>().ChangeLanguage((int)inLanguage);
            header.Initialize(new QuestionModel { mainQuestion = "7 + 1", mainQuestionVocalId = 1 });
            return (voice.Rect.LocalPosition.X, header.mainQuestionTxt.Renderer.Anchor, voice.Object.GetAll<Image>().Single().Mirrored);
        }

        var arabic = Show(ContentLanguage.Arabic);
        Assert.Equal((true, TextAnchor.MiddleRight, true), (arabic.voice > 0, arabic.text, arabic.isMirrored));
        Assert.Equal((-arabic.voice, TextAnchor.MiddleLeft, false), Show(ContentLanguage.French));
        Assert.Equal(arabic, Show(ContentLanguage.Arabic));
    }

    /// <summary>Most answers in words have a text size of 46 to 52. The size of the question must lie in that range, too.</summary>
    [Theory]
    [InlineData("ما لون باب البيت؟", "تسكن سلمى في بيت صغير له باب أحمر.")]
    [InlineData("ما لَوْنُ بابِ البَيْتِ؟", "تَسْكُنُ سَلْمى في بَيْتٍ صَغيرٍ لَهُ بابٌ أَحْمَرُ.")]
    [InlineData("أُعِدُّ الأُمَّ.\nثُمَّ أَخْتارُ.", "لِلَّهِ")]
    [InlineData("Lis.\nPuis choisis.", "Deux réponses sont justes.")]
    [InlineData("Lis.\nPuis choisis.", "")]
    [InlineData("اقرأ النص القصير عن بيت سلمى وعائلتها الصغيرة ثم اختر كل الجمل الصحيحة من بين هذه الجمل الخمس", "")]
    [InlineData("أَقْرَأُ النَّصَّ القَصيرَ عَنْ بَيْتِ سَلْمى وَعائِلَتِها الصَّغيرَةِ ثُمَّ أَخْتارُ الجُمَلَ الصَّحيحَةَ مِنْ بَيْنِ هَذِهِ الجُمَلِ الخَمْسِ", "")]
    public void AQuestionHasTheTextSizeOfMostAnswers(string inQuestion, string inSecond)
    {
        using var app = new ExerciseApp(1280, 720);
        Application.Need<MLSystem>().ChangeLanguage((int)(ArabicText.HasArabic(inQuestion) ? ContentLanguage.Arabic : ContentLanguage.French));
        var header = app.Host.Build(app.Card, static card => QuestionCard.Build(card).Fill()).questionHeader;
        header.Initialize(new QuestionModel { mainQuestion = inQuestion, subQuestion = inSecond, mainQuestionVocalId = 1 });
        app.Pass(0.1f);
        Sheet.Keep(app.Host, $"question-{inQuestion.Length}-{inSecond.Length}");
        Assert.InRange(header.mainQuestionTxt.Renderer.Layout.Size, 46, 52);
    }
}
