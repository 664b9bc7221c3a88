using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.Exercises.Pieces;

namespace Norvel.Tests;

/// <summary>What the authoring tool is for: an author writes a question, a child plays it.</summary>
public class StoryTests
{
    [Theory]
    [InlineData("fr", "Français", "Lecture", "Au bord de la rivière", "Compléter avec des mots", "Où dort le chat ?", "Le chat|dort|sur le grand tapis de la|cuisine|vole", "sous la")]
    [InlineData("ar", "اللغة العربية", "القراءة", "في بيتنا", "إكمال الفقرة بالكلمات", "أين ينام القط؟", "القط|ينام|على السرير الكبير في غرفة|سلمى|يطير", "تحت سرير")]
    public void AChildPlaysExactlyWhatTheAuthorWrote(string inLanguage, string inSubject, string inType, string inChapter, string inKind, string inAsk, string inWords, string inChanged)
    {
        var words = inWords.Split('|');
        using var game = WritingTests.Open("Year 3", inSubject, inType, inChapter);
        var models = Application.GetEditorModel()!;
        var chapter = models.selectedChapter!.id;
        game.Tap("New exercise");
        game.WaitFor(() => game.Sees("has no question yet"), "the new exercise");
        game.Pass(0.6f);
        game.Tap("Note button");
        WritingTests.Choose(game, "Completing", inKind);
        game.WaitFor(() => game.Find("Add a field") != null, "the fields");
        game.Pass(0.6f);
        // The caret is in the new question already.
        game.Type(inAsk);

        Line(game, 0);
        Piece(game, words[0]);
        game.Tap("Gap");
        Piece(game, words[1]);
        Piece(game, words[2]);
        game.Tap("Gap");
        Piece(game, words[3]);
        Line(game, 1);
        Piece(game, words[4]);
        game.Picture("story-written-" + inLanguage);

        game.Tap("Try it");
        Judge(game, false, "TryAgain");
        Judge(game, true, "Continue");
        // Behind the last exercise lies the form.
        game.WaitFor(() => game.Find("Frame") == null && game.Find("Add a field") != null, "the form");
        game.Pass(0.5f);
        QuestionFieldTests.TapWord(game, words[2]);
        game.Press(Key.Home);
        foreach (var _ in words[2]) game.Press(Key.Delete);
        game.Type(inChanged);
        game.Tap("Change");
        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");

        game.RestartAsParent("20000001", inLanguage);
        var play = new PlaySession(game);
        play.Open(chapter);
        game.Tap("Exercise" + play.Models.selectedChapter!.Exercises.Count);
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true }, "the question");
        var shown = play.Play.CurrentPlayableTemplate!.Object;
        game.Picture("story-played-" + inLanguage);
        Assert.Equal(inAsk, play.Play.CurrentQuestion!.mainQuestion);
        Assert.Equal([words[1], words[3]], shown.GetAll<SlotParagraphBlock>().Select(static gap => gap.CorrectSentence));
        Assert.Equal(new[] { words[1], words[3], words[4] }.Order(), shown.GetAll<DraggableParagraphBlock>().Select(static word => word.Content).Order());
        Assert.Equal($"{words[0]} {inChanged}", string.Join(' ', shown.GetAll<StaticParagraphBlock>().Select(static word => word.multiStyleText.Content)));
        play.Answer(true);
        game.Tap("Collect");
    }

    static void Line(GameSession inGame, int inField) => inGame.Tap(Application.GetPanel<FieldsContainer>()!.Object.GetAll<EditedText>().ElementAt(inField).Field);

    static void Piece(GameSession inGame, string inText)
    {
        inGame.Type(inText);
        inGame.Press(Key.Enter);
    }

    static void Judge(GameSession inGame, bool inRight, string inThen)
    {
        inGame.WaitFor(() => Application.GetSystem<DesignModeSystem>()!.Stage?.Template is { IsReady: true } && inGame.Find("AnswersTransition") == null, "the question");
        inGame.Pass(0.5f);
        PlaySession.Give(inGame, Application.GetSystem<DesignModeSystem>()!.Stage.Template!.Object, inRight);
        inGame.Tap("Validate");
        inGame.Tap(inThen);
    }
}
