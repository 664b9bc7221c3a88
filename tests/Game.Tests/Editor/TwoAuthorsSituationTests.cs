using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Both authors write situations.</summary>
public class TwoAuthorsSituationTests : TwoAuthors
{
    [Fact]
    public void TheSituationOfADeletedQuestionCanBeCopied()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Tap("Situation");
        var view = Application.GetPanel<SituationView>()!;
        game.WaitFor(() => view.IsOpen, "the dialog");
        game.Pass(0.5f);
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{question.id}");
        view.inputField.Field.Value = "Le héron";
        SituationWritingTests.SaveAlone(game);
        game.WaitFor(() => game.Sees("Copy them, to paste them elsewhere?"), "the offer");
        game.Pass(0.5f);
        game.Picture("two-authors-situation");
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == "Le héron", "the words");
        game.Pass(1);
        Assert.NotEqual(question.id, Menu.QuestionHolder!.Model.id);
    }

    [Fact]
    public void DeletingASituationWithUnseenWordsNeedsASecondConfirmation()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{question.situation!.id}/update", ("title", "À la ferme"));
        game.Tap("Situation");
        var view = Application.GetPanel<SituationView>()!;
        game.WaitFor(() => view.IsOpen, "the dialog");
        game.Pass(0.6f);
        game.Tap(view.deleteSituationBtn);
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.Unseen), "the second question");
        Assert.True(game.Sees("“À la ferme”"));
        game.Tap("Yes");
        game.WaitFor(() => !view.IsOpen, "its end");
        Assert.False(question.HasSituation);
    }

    /// <summary>Both authors write the first situation of a question. A lost response alone must not be reported as a colleague's change.</summary>
    [Fact]
    public void TheSituationOfAColleagueStaysAndTheAuthorsWordsCanBeCopied()
    {
        using var first = WritingTests.Open(river);
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river, inIsInUse: true);
        var icon = Application.GetEditorModel()!.chapterIconsHolder.Icons[0];
        first.Server.Fault("/v2/situations/*/update", "lose", inTimes: 5, inMethod: "POST");
        WriteSituation(second, "Le héron");
        second.Pass(2);
        // The author writes more before the first save gets a response. The text of that save must not replace the newer one.
        var view = Application.GetPanel<SituationView>()!;
        second.Tap(view.Object.Find("Close")!.Get<Button>()!);
        second.WaitFor(() => !view.IsOpen, "the end of the dialog");
        second.Tap("Situation");
        second.Pass(0.6f);
        view.inputField.Field.Value = "Il pêche.";
        view.SubmitIcon(icon);
        second.Tap("Save situation");
        second.WaitFor(() => !view.IsOpen, "the save", 60);
        WritingTests.WaitUntilSaved(second);
        second.Pass(1);
        Assert.Null(second.Find("Ok") ?? second.Find("Yes"));

        WriteSituation(first, "La loutre");
        first.WaitFor(() => first.Sees("Copy them, to paste them elsewhere?"), "the offer");
        first.Pass(0.5f);
        first.Picture("two-authors-situations");
        first.Tap("Yes");
        first.WaitFor(() => first.Host.ReadClipboard().Contains("La loutre", StringComparison.Ordinal), "the words");
        first.Pass(0.5f);
        first.Tap("Situation");
        view = Application.GetPanel<SituationView>()!;
        first.WaitFor(() => view.IsOpen, "the dialog");
        first.Pass(0.6f);
        Assert.Equal(("Le héron", "Il pêche.", icon.id), (view.situationTitle.Field.Value, view.inputField.Field.Value, view.GetCurrentIcon));
        // From now on both authors write in the same situation.
        view.situationTitle.Field.Value = "Au bord de l’eau";
        first.Tap("Save situation");
        first.WaitFor(() => !view.IsOpen, "the save");
        var stored = Stored(first);
        var situation = Menu.QuestionHolder!.Model.situation!;
        Assert.Equal(("Au bord de l’eau", "Il pêche.", $"{icon.id}"), (stored[Name(situation, "title")], stored[Name(situation, "text")], stored[Name(situation, "iconId")]));
    }

    [Fact]
    public void TwoToolsOfOneAccountDoNotReplaceEachOthersSituation()
    {
        using var first = WritingTests.Open(river);
        using var second = new GameSession(inSection: AppSection.Editor, inBeside: first);
        StaffSignInTests.SignIn(second, "1234");
        second.WaitForScene("MainEditor");
        second.Pass(0.5f);
        WritingTests.GoIn(second, river);
        WriteSituation(second, "Le héron");
        second.WaitFor(static () => !Application.GetPanel<SituationView>()!.IsOpen, "the save");
        WriteSituation(first, "La loutre");
        first.WaitFor(() => first.Sees("“La loutre”\n“Au matin.”"), "the offer");
    }

    /// <summary>Writes a situation for the first question that has none.</summary>
    static void WriteSituation(GameSession inGame, string inTitle)
    {
        Switch(inGame);
        GoTo(Chapter.Exercises.SelectMany(static exercise => exercise.Questions).First(static question => !question.HasSituation));
        inGame.Step();
        inGame.Tap("Situation");
        var view = Application.GetPanel<SituationView>()!;
        inGame.WaitFor(() => view.IsOpen, "the dialog");
        inGame.Pass(0.6f);
        (view.situationTitle.Field.Value, view.inputField.Field.Value) = (inTitle, "Au matin.");
        inGame.Tap("Save situation");
    }
}
