using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Play;
using Norvel.Play.List;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>The purpose of the authoring tool: an author writes a question, and a child plays it.</summary>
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
        // The exercise gets its number with the first complete question, because pupils see it from then on.
        bool HasNumber() => GroupQuestionButton.HasNumber(Application.GetSystem<MenuSystem>()!.SelectedGroupQuestion!.Model);
        Assert.False(HasNumber());
        // The new question already has the caret.
        game.Type(inAsk);
        WritingTests.WaitUntilSaved(game);
        Assert.False(HasNumber());

        Line(game, 0);
        Piece(game, words[0]);
        game.Tap("Gap");
        Piece(game, words[1]);
        Piece(game, words[2]);
        game.Tap("Gap");
        Piece(game, words[3]);
        Line(game, 1);
        Piece(game, words[4]);
        game.WaitFor(HasNumber, "the number");
        game.Picture("story-written-" + inLanguage);

        game.Tap("Try it");
        Judge(game, false, "TryAgain");
        Judge(game, true, "Continue");
        // After the last exercise the form appears again.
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

    /// <summary>"Exercise 2" must mean the same exercise to authors and to children.</summary>
    [Fact]
    public void AuthorsAndChildrenCountTheSameExercises()
    {
        using var game = StaffSignInTests.AtTree();
        // One array for each exercise, with the kinds of its questions. A negative kind stands for a question without fields, because the
        // connection broke before they were created. Nothing is written in a question of the kind 113, and in one of the kind 26 only what to explain.
        int[][] added = [[70, 1], [70], [], [58], [58, 1], [-1], [70, -1], [39], [], [50], [113], [1], [26], [113, 113], [50, 50], [70, 113]];
        var made = 0;
        Make(0);
        game.WaitFor(() => made == added.Length, "a mixed chapter");
        WritingTests.GoIn(game, "Year 3", "Français", "Lecture", "Au bord de la rivière");
        Application.GetSystem<MenuSystem>()!.LoadAll();
        game.Step();
        var entries = game.Host.Scenes.Active.GetAll<GroupQuestionButton>().ToList();
        Assert.All(entries.Where(static entry => entry.Model.PlayableQuestions.Count == 0), static entry => Assert.Equal("Exercise", GroupQuestionButton.NameOf(entry.Model)));
        string Written(ExerciseModel inExercise) => GroupQuestionButton.NameOf(inExercise).Replace("Exercise ", "");
        Assert.All(entries, static entry => Assert.DoesNotContain(entry.Model.PlayableQuestions, static question => question.templateId == 113));
        Assert.Contains(entries, static entry => entry.Model.PlayableQuestions is [{ templateId: 26 }]);
        var written = entries.Where(static entry => entry.Model.PlayableQuestions.Count > 0).Select(entry => Written(entry.Model)).ToList();
        game.Picture("chapter-mixed");

        // The trial shows the same number, and the stars that children see.
        var mixed = entries.Find(static entry => entry.Model.questions is [{ templateId: 70 }, { templateId: 1 }])!;
        Application.GetSystem<MenuSystem>()!.OpenSelectedExercise(mixed.Model, mixed.Model.questions[0]);
        game.Pass(0.5f);
        game.Tap("Try it");
        game.WaitFor(() => game.Host.Scenes.Active.GetAll<ExerciseBanner>().Any(), "the trial");
        game.Pass(0.5f);
        var banner = game.Host.Scenes.Active.GetAll<ExerciseBanner>().Single();
        Assert.Equal((Written(mixed.Model), true), (banner.exerciseIndex.Value, banner.stars.Object.ActiveInTree));
        Application.GetSystem<GameplaySystem>()!.ExerciseSelected(entries.Find(static entry => entry.Model.questions is [{ templateId: 58 }])!.Model, 0);
        game.Pass(1);
        game.Picture("trial-arabic-name");
        game.Tap("Edit");
        game.Pass(1);
        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");

        game.RestartAsParent("20000001", "fr");
        var play = new PlaySession(game);
        play.Open(321);
        game.WaitFor(() => play.Play.Stage.IsShown, "the first question");
        PlaySession.ReadSituation(game);
        game.Tap("List");
        game.WaitFor(() => game.Find("Exercise1") != null, "the exercise list");
        game.Pass(0.5f);
        var tiles = game.Host.Scenes.Active.GetAll<ExerciseButton>().ToList();
        game.Picture("chapter-mixed-played");
        Assert.Equal((tiles.Count, 3 * tiles.Count(static tile => !TemplatesSystem.IsOnlyRead(tile.Model!))), (play.Models.selectedChapter!.totalExercises, play.Models.selectedChapter.totalStars));
        Assert.Equal(written, tiles.Select(static tile => tile.displayedIndex.Object.Active ? tile.displayedIndex.Value : GroupQuestionButton.KindOf(tile.Model!)));

        // Creates one exercise after the other, because the one that arrives last gets the last place.
        void Make(int inPlace)
        {
            if (inPlace < added.Length) Records.Create(new ExerciseModel(321, "Exercise", 5 + inPlace), exercise =>
            {
                Ask(exercise, added[inPlace], 0);
                Make(inPlace + 1);
            });
        }

        void Ask(ExerciseModel inExercise, int[] inKinds, int inPlace)
        {
            if (inPlace == inKinds.Length) made++;
            else
                Records.Create(new QuestionModel(321, inExercise.id, inPlace + 1, Math.Abs(inKinds[inPlace]), 14) { mainQuestion = inKinds[inPlace] == 113 ? "" : "Une histoire" },
                    question => Write(question, new(Texts(inKinds[inPlace])), () => Ask(inExercise, inKinds, inPlace + 1)));
        }

        static void Write(QuestionModel inQuestion, Queue<(string type, string text)> inTexts, Action inThen)
        {
            if (inTexts.TryDequeue(out var next))
                Records.Create(new QuizFieldModel(inQuestion.id, inQuestion.templateId, inTexts.Count) { type = next.type, textA = next.text, textAVocal = next.type == "text" && next.text != "" ? 205 : 0, toggleA = next.text == "Oui", groupId = "0" },
                    _ => Write(inQuestion, inTexts, inThen));
            else inThen();
        }

        // The titles have a voice, which is enough for a page.
        static (string, string)[] Texts(int inKind) => inKind switch
        {
            < 0 => [],
            1 => [("textCheckBox", "Oui"), ("textCheckBox", "Non")],
            26 => [("text", "")],
            39 => [("text", "https://school.example/june.pdf")],
            // The text of a check box is the number of its column.
            113 => [("checkBox", "1")],
            50 => [("paragraphetext", "Une légende")],
            _ => [("text", "Un titre")],
        };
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
