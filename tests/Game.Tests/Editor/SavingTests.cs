using Norvel.App;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Server;
using Norvel.Ui.Staff;

namespace Norvel.Tests;

public class SavingTests
{
    static FieldsContainer Fields => Application.GetPanel<FieldsContainer>()!;

    static EditedText[] Open(GameSession inGame)
    {
        var gaps = QuestionFieldTests.OfKind(31);
        Application.GetSystem<MenuSystem>()!.OpenSelectedExercise(Application.GetEditorModel()!.selectedChapter!.Exercises.Find(exercise => exercise.Questions.Contains(gaps))!, gaps);
        inGame.WaitFor(() => inGame.Find("Add a field") != null, "the fields");
        inGame.Pass(0.1f);
        var form = Application.GetPanel<EditModePanel>()!.questionForm;
        return [form.mainQuestion, form.successMessage, .. Fields.Object.GetAll<EditedText>()];
    }

    /// <summary>Returns all texts on the screen, piece by piece. What is being typed into a text with gaps counts as its last piece.</summary>
    static string Screen(EditedText[] inTexts) => string.Join('|',
        inTexts.Select(text => string.Join(' ', Fields.Object.GetAll<Text>()
            .Where(word => word.Name == "Word" && word.Object.Parent!.Name == "WordElement" && text.Object.GetUpwards<WordsGenerator>() is { } field && word.Object.GetUpwards<WordsGenerator>() == field)
            .Select(static word => word.Value).Append(text.Field.Value).Where(static piece => piece.Length > 0))));

    /// <summary>
    /// The author types and deletes letters while saves are delayed or their responses get lost, and leaves the chapter in between.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void WhatTheScreenShowedIsThereWhenTheChapterIsOpenedAgain(int inSeed)
    {
        var chance = new Random(inSeed);
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        for (var time = 0; time < 4; time++)
        {
            var texts = Open(game);
            for (var step = 0; step < 20; step++)
            {
                if (step % 5 == 0) game.Server.Fault("/v2/**", chance.Next(4) == 0 ? "lose" : "pass", inTimes: 3, inDelayMs: chance.Next(900), inMethod: "PUT");
                var text = texts[chance.Next(texts.Length)];
                game.Host.Keyboard.Focus(text.Field);
                text.Field.Caret = text.Field.Value.Length;
                game.Type("xyz"[..chance.Next(1, 4)]);
                if (chance.Next(3) == 0) game.Press(Key.Enter);
                game.Pass(chance.Next(14) / 10f);
                for (var letters = chance.Next(4); letters > 0; letters--) game.Press(Key.Backspace);
                game.Pass(chance.Next(10) / 10f);
            }
            var before = Screen(texts);
            game.Server.EndFaults();
            game.Tap("Leave chapter");
            game.WaitFor(() => game.Scene == "MainEditor" && Application.GetEditorModel()!.selectedChapter != null, "the way out", 60);
            WritingTests.GoIn(game);
            Assert.Equal(before, Screen(Open(game)));
        }
    }

    /// <summary>
    /// Each attempt also contains the texts that were sent before: long ones as hashes, so that even the last attempt fits into a request.
    /// </summary>
    [Theory]
    [InlineData("lose")]
    [InlineData("status")]
    public void ALongTextIsSavedHoweverOftenThatFailedBefore(string inFailure)
    {
        const int Tries = 40;
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var (desk, text) = (Application.GetSystem<SavingDesk>()!, Application.GetPanel<EditModePanel>()!.questionForm.mainQuestion);
        var chapter = Application.GetEditorModel()!.selectedChapter!;
        var words = new string('ب', StaffLook.MostLetters - 3);
        game.Server.Fault("/v2/questions/*", inFailure, inTimes: -1, inStatus: 503, inMethod: "PUT");
        for (var i = 0; i < Tries; i++)
        {
            text.Field.Value = words + i;
            text.End();
            game.WaitFor(() => desk.Refused == 1, "the failure");
        }
        var kept = KeptChanges.Of(chapter.id).SelectMany(static change => change.values).SelectMany(static value => value.sent).Sum(static sent => sent.Length);
        game.Server.EndFaults();
        desk.TryAgain();
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(words + (Tries - 1), text.Field.Value);
        Assert.False(game.Sees(EditorPopUpText.Changed));
        // The stored attempts must not fill the device either.
        Assert.InRange(kept, 1, words.Length);
    }
}
