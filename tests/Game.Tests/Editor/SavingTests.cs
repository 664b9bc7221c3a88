using Norvel.App;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Engine;
using Norvel.Server;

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

    /// <summary>All that can be read, piece by piece. What still stands in the line of a text with gaps is its last piece.</summary>
    static string Screen(EditedText[] inTexts) => string.Join('|',
        inTexts.Select(text => string.Join(' ', Fields.Object.GetAll<Text>()
            .Where(word => word.Name == "Word" && word.Object.Parent!.Name == "WordElement" && text.Object.GetUpwards<WordsGenerator>() is { } field && word.Object.GetUpwards<WordsGenerator>() == field)
            .Select(static word => word.Value).Append(text.Field.Value).Where(static piece => piece.Length > 0))));

    /// <summary>Letters are typed and taken back while saves are on their way, come late or get lost, and the chapter is left in the middle of it.</summary>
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
                game.Host.Input.Focus(text.Field);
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
}
