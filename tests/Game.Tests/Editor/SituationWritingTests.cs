using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Chapter;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>Authors write the situation of a question: the story that pupils read before it.</summary>
public class SituationWritingTests
{
    const string Shared = "Change it there, too?";

    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    static SituationView View => Application.GetPanel<SituationView>()!;
    static string[] Titles => [.. Application.GetPanel<SelectSituationDialogView>()!.Object.GetAll<SelectableSituationItem>().Select(static item => item.Model.title)];

    static void Choose(GameSession inGame, int inExercise, int inQuestion)
    {
        if (Application.GetSystem<MenuSystem>()!.SelectedGroupQuestion!.Model != Chapter.Exercises[inExercise])
            inGame.Tap(inGame.Host.Scenes.Active.GetAll<GroupQuestionButton>().First(entry => entry.Model == Chapter.Exercises[inExercise]));
        inGame.Tap(inGame.Host.Scenes.Active.GetAll<QuestionHolderButton>().First(entry => entry.Model == Chapter.Exercises[inExercise].Questions[inQuestion]));
    }

    internal static QuestionModel Open(GameSession inGame, int inExercise, int inQuestion)
    {
        Choose(inGame, inExercise, inQuestion);
        inGame.Tap("Situation");
        inGame.WaitFor(static () => View.IsOpen, "the dialog");
        inGame.Pass(0.6f);
        return Chapter.Exercises[inExercise].Questions[inQuestion];
    }

    internal static void Write(GameSession inGame, string inTitle, string inText)
    {
        inGame.Tap(View.situationTitle.Field);
        inGame.Type(inTitle);
        inGame.Tap(View.inputField.Field);
        inGame.Type(inText);
    }

    /// <summary>Saves the open situation, but not those of other questions that share it.</summary>
    internal static void SaveAlone(GameSession inGame)
    {
        inGame.Tap("Save situation");
        inGame.Pass(0.3f);
        if (inGame.Sees(Shared)) inGame.Tap("No");
    }

    internal static void WaitUntilClosed(GameSession inGame)
    {
        inGame.WaitFor(static () => !View.IsOpen, "the end of the dialog");
        inGame.Pass(0.6f);
    }

    [Theory]
    [InlineData("Le marché d’Ali & “Léa”", "Il y a des pommes.", "marché d’ali", "Year 3", "Français", "Vocabulaire", "Les métiers")]
    [InlineData("سُوقُ \"عَلِيٍّ\" & ليلى", "في السوق تفاح وموز.", "سوق \"علي", "Year 3", "اللغة العربية", "القراءة", "في بيتنا")]
    public void AnAuthorWritesASituationAndCopiesItIntoAnotherQuestion(string inTitle, string inText, string inSearch, params string[] inPlace)
    {
        using var game = WritingTests.Open(inPlace);
        var without = Chapter.Exercises.Index().First(static exercise => exercise.Item.Questions.Count > 0 && exercise.Item.Questions.TrueForAll(static question => !question.HasSituation)).Index;
        var question = Open(game, without, 0);
        game.Picture("situation-new-" + inPlace[1]);
        Assert.Equal([false, false, false, false], new[] { View.saveButton, View.deleteSituationBtn, View.clearButton, View.previewBtn }.Select(static button => button.Interactable));
        game.Tap(View.situationTitle.Field);
        game.Type(inTitle);
        Assert.False(View.saveButton.Interactable);
        game.Tap(View.inputField.Field);
        game.Type(inText);
        game.Tap("Choose picture");
        game.WaitFor(static () => Application.GetPanel<SelectIconDialogView>()!.Object.GetAll<RecyclableIconItem>().Any(), "the pictures");
        game.Pass(0.6f);
        game.Tap(Application.GetPanel<SelectIconDialogView>()!.Object.GetAll<RecyclableIconItem>().First());
        game.Tap("Choose");
        game.WaitFor(static () => !Application.GetPanel<SelectIconDialogView>()!.IsOpen, "the choice");
        game.Pass(0.6f);
        game.Picture("situation-written-" + inPlace[1]);
        var icon = View.GetCurrentIcon;
        game.Tap("Save situation");
        WaitUntilClosed(game);
        Assert.Equal((inTitle, inText, icon, true), (question.situation!.title, question.situation.text, question.situation.iconId, question.situationId > 0));
        Assert.Equal(question.situation, Application.GetEditorModel()!.situationModels![^1]);

        // Copies the situation into another question.
        var target = Chapter.Exercises.Index().Last(exercise => exercise.Index != without && exercise.Item.Questions.Exists(static question => !question.HasSituation));
        var place = target.Item.Questions.FindIndex(static question => !question.HasSituation);
        var second = Open(game, target.Index, place);
        game.Type("A");
        game.Tap("Copy from this chapter");
        game.Pass(0.8f);
        game.Picture("situations-" + inPlace[1]);
        Assert.Contains(inTitle, Titles);
        game.Tap(Application.GetPanel<SelectSituationDialogView>()!.Object.GetAll<Button>().Last(static button => button.Name == "Preview entry"));
        game.Pass(1);
        game.Picture("situation-preview-" + inPlace[1]);
        Assert.True(game.Sees(inText));
        game.Press(Key.Escape);
        game.Pass(0.6f);
        game.Tap("Maths");
        game.Pass(0.3f);
        game.Picture("situations-none-" + inPlace[1]);
        Assert.Empty(Titles);
        game.Tap("With text");
        game.Pass(0.3f);
        Assert.Empty(Titles);
        game.Tap("Maths");
        game.Tap("Search situations");
        game.Type(inSearch);
        Assert.Equal([inTitle], Titles);
        game.Tap("Situation entry");
        game.Tap("Copy into the question");
        game.WaitFor(() => game.Sees("replaces what is there"), "the question");
        Assert.Equal("A", View.situationTitle.Field.Value);
        game.Tap("Yes");
        game.Pass(0.6f);
        game.Tap("Save situation");
        WaitUntilClosed(game);
        Assert.Equal((inTitle, inText, icon), (second.situation!.title, second.situation.text, second.situation.iconId));
        Assert.NotEqual(question.situation.id, second.situation.id);

        Open(game, without, 0);
        game.Tap("Delete situation");
        game.Tap("Yes");
        WaitUntilClosed(game);
        Assert.Equal((false, -1), (question.HasSituation, question.situationId));
        Assert.DoesNotContain(Application.GetEditorModel()!.situationModels!, situation => situation.questionId == question.id);
        Assert.True(second.HasSituation);
    }

    /// <summary>Nothing that was typed is lost, and the author is told whether it is saved.</summary>
    [Fact]
    public void WhatIsWrittenSurvivesRefusalsAndTheEndOfTheProgram()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = Open(game, 0, 0);
        var (title, text) = (question.situation!.title, question.situation.text);
        game.Picture("situation-stored");
        // Nothing was changed, so the dialog closes without a question.
        game.Press(Key.Escape);
        game.Press(Key.Escape);
        WaitUntilClosed(game);

        Open(game, 0, 0);
        Assert.False(View.saveButton.Interactable);
        // A new title can be saved. Once it is changed back, there is nothing to save.
        game.Tap(View.situationTitle.Field);
        game.Type("A");
        Assert.True(View.saveButton.Interactable);
        game.Press(Key.Backspace);
        Assert.False(View.saveButton.Interactable);
        game.Pass(1);
        Write(game, "A", "B");
        game.Server.Fault("/v2/situations/*/update", inStatus: 500, inMethod: "POST");
        SaveAlone(game);
        game.Tap("Ok");
        Assert.Equal((title, text), (question.situation.title, question.situation.text));
        Assert.True(View.IsOpen);
        game.Tap(View.Object.Find("Close")!.Get<Button>()!);
        game.Tap("No");
        game.Pass(0.5f);

        // This time the connection is lost: the author can leave the dialog, and the save is sent once the connection is back.
        game.Server.Stop();
        game.WaitFor(static () => Application.GetSystem<SavingDesk>()!.IsOffline, "the loss", 60);
        SaveAlone(game);
        game.Pass(0.5f);
        game.Picture("situation-waiting");
        Assert.True(game.Sees("Waiting for the connection"));
        game.Tap(View.Object.Find("Close")!.Get<Button>()!);
        WaitUntilClosed(game);
        game.Server.Start();
        game.WaitFor(() => question.situation.title == title + "A", "the save", 60);
        Assert.Equal(text + "B", question.situation.text);

        question = Open(game, 0, 1);
        Write(game, "C", "D");
        var written = (View.situationTitle.Field.Value, View.inputField.Field.Value);
        game.Tap("Choose picture");
        game.Pass(1);
        KeptWorkTests.StartAgain(game);
        game.WaitForScene("InEditor");
        game.WaitFor(() => game.Sees("Exercise 1, question 2"), "the word about it");
        game.Pass(0.5f);
        game.Picture("situation-told");
        game.Tap("Ok");
        Open(game, 0, 1);
        game.Picture("situation-draft");
        Assert.Equal(written, (View.situationTitle.Field.Value, View.inputField.Field.Value));
        SaveAlone(game);
        WaitUntilClosed(game);
        Assert.Equal(written, (Chapter.Exercises[0].Questions[1].situation!.title, Chapter.Exercises[0].Questions[1].situation!.text));
        question = Open(game, 0, 1);
        Assert.False(game.Sees("not saved yet"));

        // A colleague deletes the situation meanwhile, but the later save counts.
        var gone = question.situation!.id;
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{gone}/delete");
        Write(game, "E", "F");
        SaveAlone(game);
        WaitUntilClosed(game);
        game.Pass(1);
        Assert.False(game.Sees(EditorPopUpText.Changed));
        Assert.Equal((written.Item1 + "E", written.Item2 + "F"), (question.situation!.title, question.situation.text));
        Assert.NotEqual(gone, question.situation.id);
    }

    /// <summary>Pupils read the same story before several questions. Without a correction in all of them, they would soon read the old one again.</summary>
    [Fact]
    public void ACorrectionReachesTheOtherQuestionsOnlyIfTheAuthorWants()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        string[] TitlesIn(int inExercise) => [.. Chapter.Exercises[inExercise].Questions.Select(static question => question.situation!.title)];
        var title = Open(game, 0, 0).situation!.title;
        Write(game, "A", "");
        SaveAlone(game);
        WaitUntilClosed(game);
        Assert.Equal([title + "A", title, title], TitlesIn(0));
        // From now on the stories differ, so nothing is asked any more.
        Open(game, 0, 0);
        Write(game, "B", "");
        game.Tap("Save situation");
        WaitUntilClosed(game);

        var last = Open(game, 5, 0).situation!;
        game.Tap("Copy from this chapter");
        game.Pass(0.8f);
        Assert.Single(Titles, last.title);
        game.Press(Key.Escape);
        game.Pass(0.6f);
        // A colleague has changed one of the copies: their text stays, and the author can copy the other one.
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{Chapter.Exercises[5].Questions[3].situation!.id}/update", ("title", "Le vent"));
        Write(game, "C", "");
        game.Tap("Save situation");
        game.WaitFor(() => game.Sees($"(3). {Shared}"), "the question");
        game.Pass(0.5f);
        game.Picture("situation-shared");
        // Neither key answers. After an accidental "No", the questions would no longer share the story.
        game.Press(Key.Enter);
        game.Press(Key.Escape);
        game.Pass(0.6f);
        Assert.True(game.Sees(Shared));
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Your own words"), "the offer");
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == last.title + "C", "the words");
        Assert.Equal([last.title + "C", last.title + "C", last.title + "C", "Le vent"], TitlesIn(5));
    }

    [Fact]
    public void ACorrectionTakesItsSwitchAlongAndLeavesDraftsAlone()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var title = Open(game, 0, 1).situation!.title;
        Write(game, "A", "");
        KeptWorkTests.StartAgain(game);
        game.WaitForScene("InEditor");
        game.Tap("Ok");
        game.Pass(0.5f);
        Open(game, 0, 0);
        Write(game, "B", "");
        game.Tap(View.isMathematicalToggle);
        game.Tap("Save situation");
        game.WaitFor(() => game.Sees($"(1). {Shared}"), "the question");
        game.Tap("Yes");
        WaitUntilClosed(game);
        game.WaitFor(static () => DataBaseManager.Changes.Count == 0, "the other question");
        Assert.Equal([(title + "B", true), (title, false), (title + "B", true)], Chapter.Exercises[0].Questions.Select(static question => (question.situation!.title, question.situation.isMathematical)));
        Open(game, 0, 1);
        Assert.Equal(title + "A", View.situationTitle.Field.Value);
    }

    [Fact]
    public void AQuestionThatDidNotGetTheCorrectionIsNamed()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        Open(game, 0, 0);
        Write(game, "A", "");
        game.Server.Fault($"/v2/situations/{Chapter.Exercises[0].Questions[1].situation!.id}/update", inStatus: 500, inMethod: "POST");
        game.Tap("Save situation");
        game.Tap("Yes");
        game.Tap("Ok");
        game.WaitFor(() => game.Sees("A situation was not saved (") && game.Sees("question 2)"), "the word about it");
        game.Pass(0.5f);
        game.Picture("situation-not-everywhere");
    }

    /// <summary>The program was killed before the corrected story could be sent. The author goes on with it, again for all questions.</summary>
    [Fact]
    public void ACorrectionForSeveralQuestionsSurvivesTheEndOfTheProgram()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var title = Open(game, 0, 0).situation!.title;
        Write(game, "A", "");
        game.Server.Stop();
        game.Tap("Save situation");
        game.Tap("Yes");
        game.Pass(1);
        KeptWorkTests.StartAgain(game, inMeanwhile: () => game.Server.Start());
        game.WaitForScene("InEditor");
        game.WaitFor(() => game.Sees("question 1;") && game.Sees("question 2;") && game.Sees("question 3)"), "the word about it");
        game.Tap("Ok");
        game.Pass(0.5f);
        Open(game, 0, 0);
        Write(game, "B", "");
        game.Tap("Save situation");
        game.WaitFor(() => game.Sees($"(2). {Shared}"), "the question");
        game.Tap("Yes");
        WaitUntilClosed(game);
        Assert.All(Chapter.Exercises[0].Questions, question => Assert.Equal(title + "AB", question.situation!.title));
    }

    [Fact]
    public void ASituationWithOnlySwitchesAndBlanksCannotBeSaved()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        Open(game, 1, 0);
        Write(game, " ", " ");
        Assert.False(View.saveButton.Interactable);
        game.Tap("Clear situation");
        game.Tap(View.isMathematicalToggle);
        game.Tap(View.Object.Find("Close")!.Get<Button>()!);
        WaitUntilClosed(game);
    }

    [Fact]
    public void ANewSituationShowsWhatIsMissingAndKeepsItsPicture()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        Open(game, 1, 0);
        var icon = Application.GetEditorModel()!.chapterIconsHolder.Icons[0];
        View.SubmitIcon(icon);
        Assert.True(game.Sees("once it has a title"));
        game.Tap("Copy from this chapter");
        game.Pass(0.8f);
        game.Tap("Situation entry");
        game.Tap("Copy into the question");
        game.Tap("No");
        game.Pass(0.5f);
        game.Press(Key.Escape);
        game.Pass(0.5f);
        Assert.Equal(icon.id, View.GetCurrentIcon);
        game.Picture("situation-lacks-title");
        game.Tap(View.situationTitle.Field);
        game.Type("Un matin");
        Assert.Equal((true, false), (View.saveButton.Interactable, game.Sees("once it has")));
        View.SubmitIcon(new IconModel(-1));
        Assert.Equal((false, true), (View.saveButton.Interactable, game.Sees("once it has a text")));
    }

    [Fact]
    public void AnEmptiedSituationIsDeleted()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = Open(game, 0, 0);
        View.inputField.Field.Value = " ";
        View.SubmitIcon(new IconModel(-1));
        View.selectAudio.SubmitAudio(new AudioModel());
        game.Tap("Save situation");
        game.Picture("situation-emptied");
        game.Tap("Yes");
        WaitUntilClosed(game);
        Assert.Equal((false, -1), (question.HasSituation, question.situationId));
    }

    static T Fresh<T>(GameSession inGame, Func<T, bool> inIsFresh) where T : Component
    {
        T? Find() => inGame.Host.Scenes.Active.GetAll<T>().FirstOrDefault(item => item.Object.ActiveInTree && inIsFresh(item));
        inGame.WaitFor(() => Find() != null, "something that the chapter doesn't have yet");
        return Find()!;
    }

    /// <summary>The picture and the voice of the draft aren't stored in this chapter yet, so they aren't loaded with it.</summary>
    [Fact]
    public void ADraftBringsItsPictureAndItsVoice()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        static EditorModels Models() => Application.GetEditorModel()!;
        Open(game, 0, 0);
        game.Tap("Choose picture");
        game.Tap(Fresh<RecyclableIconItem>(game, static item => !Models().chapterIconsHolder.HasIcon(item.IconModel.id)));
        game.Tap("Choose");
        game.Pass(1);
        game.Tap("Choose voice");
        game.Pass(1);
        game.Tap(Fresh<CategoryButton>(game, static button => button.Id == (int)ContentLanguage.English));
        game.Tap(Fresh<RecyclableAudioItem>(game, static item => item.AudioModel.category?.id == (int)ContentLanguage.English && !Models().audioModelHolder.HasAudioClip(item.AudioModel.id)));
        game.Tap("Choose");
        game.Pass(1);
        var (icon, clip) = (View.GetCurrentIcon, View.selectAudio.GetCurrentAudio);
        KeptWorkTests.StartAgain(game);
        game.WaitForScene("InEditor");
        game.Tap("Ok");
        Open(game, 0, 0);
        Assert.Equal((icon, clip), (View.GetCurrentIcon, View.selectAudio.GetCurrentAudio));
        game.WaitFor(() => Models().chapterIconsHolder.HasIcon(icon) && Models().audioModelHolder.HasAudioClip(clip), "both", 10);
        game.Picture("situation-draft-files");
        Assert.Contains(View.Object.GetAll<Image>(), image => image.Picture == Application.GetChapterIcon(icon));
    }

    /// <summary>The program was killed, and a colleague has changed the situation since.</summary>
    [Fact]
    public void ADraftLeavesWhatAColleagueHasChanged()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var situation = Open(game, 0, 0).situation!;
        Write(game, "A", "B");
        KeptWorkTests.StartAgain(game, inMeanwhile: () => game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{situation.id}/update", ("title", "Le vent"), ("iconId", "0")));
        game.WaitForScene("InEditor");
        game.Tap("Ok");
        game.Tap("Situation");
        game.WaitFor(() => game.Sees(EditorPopUpText.ChangedSituation), "the word about it");
        game.Pass(0.5f);
        game.Picture("situation-changed");
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == $"{situation.title}A\n{situation.text}B", "the words");
        Assert.Equal(("Le vent", situation.text, 0), (View.situationTitle.Field.Value, View.inputField.Field.Value, View.GetCurrentIcon));
    }

    /// <summary>Saves the situation. Every request arrives, but none of the responses.</summary>
    static void SaveUnheard(GameSession inGame)
    {
        inGame.Server.Fault("/v2/situations/*/update", "lose", inTimes: -1, inMethod: "POST");
        SaveAlone(inGame);
        inGame.Pass(1);
        inGame.Tap(View.Object.Find("Close")!.Get<Button>()!);
        WaitUntilClosed(inGame);
    }

    /// <summary>The save has arrived, and only its response got lost. The author went on writing before the program was killed.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(0, 1)]
    public void TheAuthorsSituationIsNotTakenForAColleagues(int inExercise, int inQuestion)
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        Open(game, inExercise, inQuestion);
        Write(game, "A", "B");
        SaveUnheard(game);
        Open(game, inExercise, inQuestion);
        Write(game, "C", "D");
        var written = (View.situationTitle.Field.Value, View.inputField.Field.Value);
        KeptWorkTests.StartAgain(game, inMeanwhile: game.Server.EndFaults);
        game.WaitForScene("InEditor");
        game.Tap("Ok");
        game.Pass(0.5f);
        Open(game, inExercise, inQuestion);
        Assert.Equal(written, (View.situationTitle.Field.Value, View.inputField.Field.Value));
        Assert.False(game.Sees(EditorPopUpText.ChangedSituation));
        SaveAlone(game);
        WaitUntilClosed(game);
        Assert.Equal(written, (Chapter.Exercises[inExercise].Questions[inQuestion].situation!.title, Chapter.Exercises[inExercise].Questions[inQuestion].situation!.text));
    }

    /// <summary>The back-end has stored a newer text, but its responses got lost. Then the author types the old text again.</summary>
    [Fact]
    public void TheOldTextTypedBackIsStored()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = Open(game, 0, 0);
        var (id, text) = (question.situation!.id, question.situation.text);
        Write(game, "", "B");
        SaveUnheard(game);
        Open(game, 0, 0);
        View.inputField.Field.Value = text;
        game.Server.EndFaults();
        SaveAlone(game);
        WaitUntilClosed(game);
        var stored = "";
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest($"{ApiList.BaseAddress}/v2/chapters/{Chapter.id}/situations"), reply => stored = reply, null, true);
        game.WaitFor(() => stored.Length > 0, "what is stored");
        Assert.Equal(text, Json.Read<List<SituationModel>>(stored).Find(situation => situation.id == id)!.text);
    }

    /// <summary>The author has already pressed “Leave chapter”, but the chapter only closes when the connection is back.</summary>
    [Fact]
    public void ASituationThatIsOpenWhenTheChapterClosesBecomesADraft()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        Open(game, 0, 0);
        game.Tap(View.situationTitle.Field);
        game.Type("Un matin");
        // The chapter is loaded again, as after a colleague's change.
        Application.GetSystem<EditModeSystem>()!.OpenAnew();
        game.WaitFor(() => game.Sees("Exercise 1, question 1"), "the word about it");
    }
}
