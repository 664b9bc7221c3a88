/*
 * Measures scrolling in the editor's picture and sound pickers when the library behind them is
 * large. Run fills the library, opens a chapter and calls Look for each picker with its button and
 * the steps that set it up. A visit in Look opens the picker three times: for the wheel, for
 * dragging the bar and for a jump. Open must have finished before List is called, since List
 * starts from an item that is showing.
 */
using System.Numerics;
using Norvel.App;
using Norvel.Editor.Pickers;
using Norvel.Engine;
using Norvel.Tests;

namespace Norvel.Bench;

/// <summary>An author looks through a large library.</summary>
static class PickerBench
{
    const int Pictures = 20_000, Clips = 5_000, Visits = 4, Steps = 40;

    public static void Run(Report inReport)
    {
        using var game = new GameSession(inSection: AppSection.Editor, inHurries: true);
        game.Server.FillLibrary(Pictures, Clips);
        EditorBench.GoTo(game, "Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Tap("Edit chapter");
        game.WaitForScene("InEditor");
        game.Pass(1);
        using var watch = new Watch(game);
        Look<RecyclableIconItem>(game, watch, inReport, "Success picture", "200 pictures", () =>
        {
            game.Tap("Per page");
            // Removes up to three characters from the field before the new number is typed.
            for (var i = 0; i < 3; i++) game.Press(Key.Backspace);
            game.Type("200");
            game.Press(Key.Enter);
        });
        Look<RecyclableAudioItem>(game, watch, inReport, "Voice", "30 clips", static () => { });
    }

    /// <summary>Each visit finds new pictures, for those of the last one were given back. The first ones compile what the published program brings compiled.</summary>
    static void Look<T>(GameSession inGame, Watch inWatch, Report inReport, string inButton, string inPage, Action inChoose) where T : Component
    {
        // Null until the first visit, whose result Least takes as it is.
        Frames? wheel = null, bar = null;
        var wait = 0.0;
        for (var visit = 0; visit < Visits; visit++)
        {
            Open();
            var down = inWatch.Scroll(List().View, -1, () => List().View.VerticalPosition <= 0);
            var up = inWatch.Scroll(List().View, 1, () => List().View.VerticalPosition >= 1);
            // Dearest combines the two directions of one visit, Cheapest then compares the visits.
            wheel = Least(wheel, Frames.Dearest(down, up));
            Close();
            Open();
            // Negative y leads down, so the handle goes one view height down and, with -way, up
            // again.
            var way = new Vector2(0, -List().View.Rect.Height);
            down = inWatch.Drag(List().View.VerticalBar!.Handle, way, Steps);
            up = inWatch.Drag(List().View.VerticalBar!.Handle, -way, Steps);
            bar = Least(bar, Frames.Dearest(down, up));
            Close();
            Open();
            // Half the height in a single step is the jump. Rest then gives the wait, of which the
            // slowest visit counts.
            inWatch.Drag(List().View.VerticalBar!.Handle, way / 2, 1);
            wait = Math.Max(wait, inWatch.Rest());
            Close();
        }
        Tell("the wheel", wheel!.Value);
        Tell("the bar", bar!.Value);
        inReport.Add("from a jump into the middle until all there can be seen, slowest", wait, "ms", 1000);

        // Searched anew at each call, so no list from an earlier opening is kept.
        RecyclingList List() => inGame.Host.Scenes.Active.GetAll<T>().First(static item => item.Object.ActiveInTree).Object.GetUpwards<RecyclingList>()!;

        void Open()
        {
            inGame.Tap(inButton);
            inChoose();
            inGame.WaitFor(() => inGame.Host.Scenes.Active.GetAll<T>().Any(static item => item.Object.ActiveInTree), inPage);
            inWatch.Pass(0.5f);
        }

        void Close()
        {
            inGame.Tap("Close");
            inWatch.Pass(0.5f);
        }

        void Tell(string inHow, Frames inFrames)
        {
            inReport.Add($"{inPage} scrolled with {inHow}, work for the dearest frame", inFrames.Hardest, "ms", 16);
            inReport.Add("the longest of these frames", inFrames.Longest, "ms");
        }
    }

    static Frames Least(Frames? inKnown, Frames inNew) => inKnown is { } known ? Frames.Cheapest(known, inNew) : inNew;
}
