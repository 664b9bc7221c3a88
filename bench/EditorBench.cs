/*
 * Times the editor with a chapter of 400 questions: opening it, scrolling its list, selecting
 * questions and starting a trial. Run signs in through GoTo, has Fill create the records, and then
 * lets a Watch press and scroll until a condition on the editor's state holds. The steps build on
 * each other: the list and the question holders exist once the chapter is open, and the trial is
 * started from the last question selected. GoTo also serves PickerBench.
 */
using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Tree;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.Server;
using Norvel.Tests;

namespace Norvel.Bench;

/// <summary>An author at work in a long chapter.</summary>
static class EditorBench
{
    const int Openings = 3, Exercises = 40, Questions = 10, Fields = 2, Phrases = 1;

    static MenuSystem Menu => Application.GetSystem<MenuSystem>()!;
    static ScrollView List => Application.GetPanel<MenuPanel>()!.mainHolder;

    public static void Run(Report inReport)
    {
        using var game = new GameSession(inSection: AppSection.Editor);
        GoTo(game, "Year 3", "Français", "Grammaire", "La phrase magique");
        Fill(game, Application.GetEditorModel()!.selectedChapter!.id);
        game.Pass(1);

        using var watch = new Watch(game);
        // The first times compile what the published program brings compiled.
        double time = double.PositiveInfinity, frame = time;
        // The smallest opening time and the smallest longest frame are kept separately, so they
        // may come from different rounds. From the second round on, the chapter is left first and
        // the wait lasts until it is selected again in the tree.
        for (var i = 0; i < Openings; i++)
        {
            if (i > 0)
            {
                game.Tap("Leave chapter");
                game.WaitForScene("MainEditor");
                game.WaitFor(() => Application.GetEditorModel()!.selectedChapter != null && game.Find("Edit chapter") != null, "the place of the last time");
                game.Pass(1);
            }
            var (opening, longestFrame) = watch.Press(game.Find("Edit chapter")!, () => game.Scene == "InEditor" && Menu.SelectedGroupQuestion != null);
            (time, frame) = (Math.Min(time, opening), Math.Min(frame, longestFrame));
            game.Pass(1);
        }
        inReport.Add($"a chapter of {Exercises} exercises with {Questions} questions each, from press to its list", time, "ms", 300);
        inReport.Add("the longest frame meanwhile", frame, "ms");
        // Position 0 is the bottom and 1 the top. The list may touch 0 while exercises are still
        // being added, so the count of 40 must be reached too.
        var longest = watch.Scroll(List, -1, static () => List.VerticalPosition <= 0 && List.Content.Object.Children.Count == Exercises).Longest;
        longest = Math.Max(longest, watch.Scroll(List, 1, static () => List.VerticalPosition >= 1).Longest);
        inReport.Add("the longest frame while this list is scrolled", longest, "ms", 50);

        var fields = Application.GetSystem<QuizFieldContainerSystem>()!;
        // ToList makes the presses happen here, one after another. Comparing questionId keeps the
        // form of the question before from ending the wait early.
        var times = Menu.SelectedGroupQuestion!.Holders.Skip(1).Take(4).Select(holder =>
            watch.Press(holder.Object, () => fields.AllFields.Count > 0 && fields.AllFields[0].model.questionId == holder.Model.id).time).ToList();
        inReport.Add("from a click on a question to its filled form, slowest of 4", times.Max(), "ms", 300);
        (time, _) = watch.Press(game.Find("Try it")!, () => Application.GetSystem<DesignModeSystem>()!.Stage?.Template is { IsReady: true });
        inReport.Add("from \"Try it\" to the playable question", time, "ms", 300);
    }

    /// <summary>Signs in and chooses a chapter by its place in the tree.</summary>
    internal static void GoTo(GameSession inGame, params string[] inPlace)
    {
        // Typing goes to whatever has the focus, so nothing may be typed before a field has it.
        inGame.WaitFor(() => inGame.Host.Input.Focused is InputField, "the form");
        inGame.Pass(0.3f);
        inGame.Type("editor");
        inGame.Press(Key.Enter);
        inGame.Type("1234");
        inGame.Press(Key.Enter);
        inGame.WaitForScene("MainEditor");
        foreach (var place in inPlace)
        {
            // Looked up afresh at each call, because an entry may appear only after the one above
            // it was tapped. The label must match exactly.
            MainButton? Entry() => inGame.Host.Scenes.Active.GetAll<MainButton>().FirstOrDefault(entry => entry.Object.ActiveInTree && entry.LabelText.Value == place);
            inGame.WaitFor(() => Entry() != null, place);
            inGame.Tap(Entry()!);
        }
        inGame.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the chapter");
    }

    /// <summary>Until the chapter is as long as authors make them.</summary>
    static void Fill(GameSession inGame, int inChapter)
    {
        // 40 * 10 * 2 = 800 fields. A question needs the id of its exercise and a field that of
        // its question, so each is created in the callback of its parent. Only the callbacks of
        // the fields count down, and 0 means that the whole chapter exists.
        var left = Exercises * Questions * Fields;
        for (var i = 0; i < Exercises; i++)
            Records.Create(new ExerciseModel(inChapter, "Exercise", i), exercise =>
            {
                for (var j = 1; j <= Questions; j++)
                    Records.Create(new QuestionModel(inChapter, exercise.id, j, Phrases, (int)ContentLanguage.French) { mainQuestion = "Quel animal vole ?" }, question =>
                    {
                        for (var k = 0; k < Fields; k++)
                            Records.Create(new QuizFieldModel(question.id, Phrases, k) { type = "textCheckBox", textA = "Le hibou vole " + k, toggleA = k == 0 }, _ => left--);
                    });
            });
        inGame.WaitFor(() => left == 0, "a long chapter", 60);
    }
}
