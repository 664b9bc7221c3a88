/*
 * Builds the loading screen and fills the fields that the rest of LoadingView works with. The
 * screen starts with the program's name, a title and the progress bar; the chapter group stays
 * hidden until ShowChapter swaps it in. The failure group lies inside the chapter group, so it can
 * be seen only while a chapter is shown. OnUpdate hides the waiting sign and the separate back
 * button during a failure.
 */
using Norvel.Ui;
using Norvel.Ui.Scenery;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Loading;

partial class LoadingView
{
    /// <summary>The parts of a chapter's data, in the order in which they are loaded.</summary>
    static readonly string[] parts = ["List of files", "Chapter picture", "Pictures", "Voices"];

    /// <summary>
    /// Has the same indexes as parts. ShowStep and ShowFailure take such an index, so the constants
    /// in MainEditorLoadingSystem must follow the same order.
    /// </summary>
    readonly List<LoadingStep> steps = [];
    Component name = null!, chapter = null!, failure = null!, waiting = null!, leave = null!;
    Image picture = null!;
    Text title = null!;
    StaffPath place = null!;
    /// <summary>
    /// Set by ShowFailure and ShowChapter, after the buttons exist. The buttons therefore read
    /// these fields at the click, and do nothing while they are null.
    /// </summary>
    Action? tryAgain, goBack;

    public static LoadingView Build(Builder inScene)
    {
        const float StepWidth = 622, StepHeight = 70, StepsTop = 390;
        var view = inScene.Box("Loading", StaffLook.Page).Fill().Object.Add<LoadingView>();
        var inside = view.Inside();
        view.yearText = inside.Text("Year", "", StaffLook.TextSize, 500, Look.InkSoft).At(Anchor.Bottom, 0, 40).Size(200, 44);
        var block = inside.Group("Block").Size(1400, 860).At(Anchor.Center, 0, 24).Inside();
        view.name = block.Wordmark(120).At(Anchor.Top, 0, -40);
        view.loadingTitle = block.Text("Title", "", StaffLook.TextSize, 600, Look.InkSoft).At(Anchor.Top, 0, -312).Size(1000, 44);
        // The bar takes up -292 to -312, directly above the title.
        view.progressFill = block.Progress("Progress", Look.Lagoon, StaffLook.Line).Size(1004, 20).At(Anchor.Top, 0, -336 + 44);

        var chapter = block.Group("Chapter").Fill().Hidden();
        view.chapter = chapter;
        var about = chapter.Inside();
        var card = about.StaffPanel("Picture", 40).At(Anchor.Top).Size(152, 152);
        view.picture = card.Inside().Image("Image").Size(104, 104).Untouchable();
        view.title = about.Text("Name", "", 50, 800, Look.Ink).At(Anchor.Top, 0, -164).Size(1300, 72);
        view.place = about.StaffPath("Place", inSide: Anchor.Center).At(Anchor.Top, 0, -234).Size(1300, 40);
        view.title.Overflow = TextOverflow.Ellipsis;
        // The rows start at -342, -416, -490 and -564. The last ends at -634, which leaves 26
        // before the failure group at -660.
        for (var i = 0; i < parts.Length; i++)
            view.steps.Add(LoadingStep.Build(about, parts[i]).Size(StepWidth, StepHeight).At(Anchor.Top, 0, -StepsTop + 48 - i * (StepHeight + 4)));

        var failure = about.Group("Failure").Size(StepWidth, 150).At(Anchor.Top, 0, -660).Hidden();
        view.failure = failure;
        failure.Inside().Text("What", "The chapter did not load completely.", StaffLook.TextSize, 600, Look.Ink).At(Anchor.Top).Size(StepWidth, 44);
        view.BackButton(failure.Inside()).At(Anchor.LowerLeft);
        failure.Inside().StaffPush("Again", "Try again", StaffLook.Next, "retry").At(Anchor.LowerRight).OnClick += () => view.tryAgain?.Invoke();

        var waiting = block.Group("Waiting").Size(StepWidth, 150).At(Anchor.Top, 0, -660).Hidden();
        view.waiting = waiting;
        waiting.Inside().StaffBusy("Busy").At(Anchor.Top, 20);
        // Isn't hidden here, because OnUpdate decides in each update whether it shows.
        view.leave = view.BackButton(block).At(Anchor.Top, 0, -750);
        return view;
    }

    Button BackButton(Builder inInside)
    {
        var button = inInside.StaffPush("Back", "Back to the chapters", inGlyph: "back").LeadsOut();
        button.OnClick += () => goBack?.Invoke();
        return button;
    }
}
