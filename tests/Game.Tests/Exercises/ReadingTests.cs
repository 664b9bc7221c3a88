using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Play.Hud;
using Norvel.Presentation;

namespace Norvel.Tests;

public class ReadingTests
{
    /// <summary>Authors go from a chapter in one language to one in another, and the card stays.</summary>
    [Fact]
    public void ACardThatStaysOpenIsReadTheOtherWayInAnotherLanguage()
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
}
