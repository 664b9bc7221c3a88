/*
 * Builds the controls of the arranging panel and decides which of them are visible and can be
 * pressed. Build only creates and places them; Initialize attaches most of the handlers later.
 * ShowWaiting is the broadest refresh: it ends by calling ShowOrder and ShowButtons, which can
 * also run alone after a smaller change. All three depend on the entry, the order being tried out,
 * the target and the waiting flag, which the rest of the class sets.
 */
using Norvel.Editor.Chapter;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Arrange;

partial class MenuElementEditor
{
    /// <summary>
    /// Inner is the width left between both side margins: 762 - 2 * 26 = 710. The rows below divide
    /// it up.
    /// </summary>
    const float Width = 762, Side = 26, Inner = Width - 2 * Side, HeadHeight = 92, Gap = 24, ListEnd = 440, Top = -20;

    ScrollView mainHolder = null!;
    Text number = null!, title = null!;
    Component chip = null!, modes = null!, difficultySection = null!;
    StaffBusy busy = null!;

    public static MenuElementEditor Build(Builder inScene)
    {
        // Covers the question with a pale layer, but leaves the list of exercises free.
        var ground = inScene.Box("Arranging", StaffLook.Page.WithAlpha(199)).Fill(ListEnd, PermanentUIPanel.Height, 0, 0);
        var panel = ground.Object.Add<MenuElementEditor>();
        panel.Canvas.Order = 6;
        var card = ground.Inside().Card("Card", StaffLook.PanelCorner).Edge(Anchor.Left, Width, 20, 20, 20);
        card.Shadow = Look.Lifted;
        panel.BuildHead(card.Inside());
        panel.mainHolder = card.Inside().StaffColumn("Content", Side, Gap).Fill(Side, HeadHeight, 0, 8);
        var content = panel.mainHolder.Content.Object.Inside();
        // The column shows the sections in the order of these calls.
        panel.BuildModes(content);
        panel.BuildTarget(content);
        panel.BuildDifficulty(content);
        panel.tags = QuestionTags.Build(content, Inner);
        return panel;
    }

    void BuildHead(Builder inHead)
    {
        chip = inHead.Box("Number", Look.Lagoon, 12).At(Anchor.UpperLeft, Side, Top).Size(StaffLook.Control, StaffLook.Control);
        number = chip.Inside().Text("Number", "", StaffLook.TextSize, 800, Look.Paper).Fill(4, 0, 4, 0);
        number.Overflow = TextOverflow.Shrink;
        title = inHead.Text("Title", "", 30, 800, Look.Ink, TextAnchor.MiddleLeft).At(Anchor.UpperLeft, Side + 72, Top).Size(132, StaffLook.Control);
        title.Overflow = TextOverflow.Shrink;
        closeEditor = inHead.StaffTool("Close arranging", "close", StaffLook.Quiet, 52).At(Anchor.UpperRight, -Side, Top - 4).LeadsOut();
        delete = inHead.StaffTool("Delete exercise", "trash", StaffLook.Remove, 52).At(Anchor.UpperRight, -Side - 64, Top - 4);
        reorderBtn = inHead.StaffPush("Save order", "Save order", StaffLook.Next, "check").At(Anchor.UpperRight, -Side - 132, Top);
        // The save button is as wide as its text needs, so the arrows are placed from its measured
        // width. With a width of 150, before is 26 + 132 + 150 + 12 = 320: "down" sits 320 from
        // the right edge and "up" 382, which leaves 10 between the two 52 wide buttons.
        var before = Side + 132 + reorderBtn.Rect.Width + 12;
        orderDown = inHead.StaffTool("Exercise down", "down", inSide: 52).At(Anchor.UpperRight, -before, Top - 4);
        orderUp = inHead.StaffTool("Exercise up", "up", inSide: 52).At(Anchor.UpperRight, -before - 62, Top - 4);
    }

    void BuildModes(Builder inContent)
    {
        var ground = inContent.Box("Modes", StaffLook.Page, StaffLook.Corner).Edge(Anchor.Top, StaffLook.Control);
        modes = ground;
        questionMode = Mode(ground.Inside(), "One question", Anchor.Left);
        exerciseMode = Mode(ground.Inside(), "Whole exercise", Anchor.Right);
    }

    /// <summary>
    /// Each half is 710 / 2 - 6 = 349 wide and 4 away from its edge, which leaves 4 between the
    /// two.
    /// </summary>
    static Button Mode(Builder inInside, string inName, Anchor inSide) =>
        inInside.StaffPush(inName, inName).Size(Inner / 2 - 6, StaffLook.Control - 8).At(inSide, inSide == Anchor.Left ? 4 : -4);

    void BuildTarget(Builder inContent)
    {
        const float ListsTop = 74, ButtonsTop = 254;
        // The group ends with the row of buttons, so its height must grow with ButtonsTop.
        var inside = inContent.Group("Copy or move").Edge(Anchor.Top, ButtonsTop + StaffLook.Control).Inside();
        inside.Heading("Copy or move to");
        copyBtn = inside.StaffPush("Copy there", "Copy there", StaffLook.White, "copy").At(Anchor.UpperLeft, 0, -ButtonsTop).Size((Inner - 16) / 2, StaffLook.Control);
        moveButton = inside.StaffPush("Move there", "Move there", StaffLook.Next, "arrow").At(Anchor.UpperRight, 0, -ButtonsTop).Size((Inner - 16) / 2, StaffLook.Control);
        // Shares the place of the two buttons above. ShowWaiting shows either them or this, never
        // both.
        busy = inside.StaffBusy("Arranging").At(Anchor.UpperLeft, 0, -ButtonsTop - 8).Hidden();
        target = TargetChoice.Build(inside, Inner).At(Anchor.UpperLeft, 0, -ListsTop);
    }

    void BuildDifficulty(Builder inContent)
    {
        const float ButtonsTop = 48;
        // Three buttons with two gaps of 16: (710 - 32) / 3 = 226, so they start at 0, 242 and 484
        // and the last one ends at 710.
        var third = (Inner - 32) / 3;
        difficultySection = inContent.Group("Difficulty").Edge(Anchor.Top, ButtonsTop + StaffLook.Control);
        var inside = difficultySection.Inside();
        inside.Heading("Difficulty");
        foreach (var level in Enum.GetValues<DifficultyLevel>())
        {
            var button = DifficultyButton.Build(inside, level);
            // Count is read before the button is added, so it is the index of this button. Adding
            // it first would shift the whole row.
            button.btn.Size(third, StaffLook.Control).At(Anchor.UpperLeft, difficultyButtons.Count * (third + 16), -ButtonsTop);
            difficultyButtons.Add(button);
        }
    }

    /// <summary>Hides the choice between question and exercise when no question is open: then only the whole exercise can be moved.</summary>
    void ShowQuestion(QuestionModel? inQuestion)
    {
        modes.Object.Active = inQuestion != null;
        if (inQuestion != null) questionMode.Dress().Label!.Value = $"Question {inQuestion.index}";
    }

    /// <summary>Shows the controls for the chosen mode: difficulty and tags for a question, the delete button for an exercise.</summary>
    void ShowMode(bool inIsExercise)
    {
        difficultySection.Object.Active = tags.Object.Active = !inIsExercise;
        delete.Object.Active = inIsExercise;
        questionMode.ShowChosen(!inIsExercise);
        exerciseMode.ShowChosen(inIsExercise);
    }

    /// <summary>
    /// Needs an open entry; callers check that first.
    /// </summary>
    void ShowOrder()
    {
        var place = order.IndexOf(entry!.Model);
        var isCounted = GroupQuestionButton.HasNumber(entry.Model);
        chip.Object.Active = isCounted;
        number.Value = GroupQuestionButton.ShortNameOf(entry.Model);
        title.Value = GroupQuestionButton.KindOf(entry.Model);
        // Without a number the chip is hidden, and the title moves left into its place, from 98 to
        // 26.
        title.At(Anchor.UpperLeft, isCounted ? Side + 72 : Side, Top);
        // The first exercise can't go up and the last can't go down: of three, place 0 allows only
        // "down" and place 2 only "up".
        orderUp.Interactable = !isWaiting && place > 0;
        orderDown.Interactable = !isWaiting && place < order.Count - 1;
        // Compares with the saved order, so moving an exercise up and down again disables the
        // button.
        reorderBtn.Interactable = !isWaiting && !order.SequenceEqual(Menu.SelectedChapter.Exercises);
    }

    /// <summary>Enables the buttons for the chosen target. The place where the exercise or question already is only allows a copy.</summary>
    void ShowButtons()
    {
        // The target can also report a change while no exercise is open.
        if (entry == null) return;
        // A whole exercise is compared by chapter, a single question by exercise.
        var isHere = IsExercise ? target.ChapterId == Menu.SelectedChapter.id : target.ExerciseId == entry.Model.id;
        copyBtn.Interactable = target.IsComplete;
        moveButton.Interactable = target.IsComplete && !isHere;
    }

    void ShowWaiting(bool inIsWaiting)
    {
        // Set even when the panel is closed, because the refresh below may return early. Open then
        // shows the right state.
        isWaiting = inIsWaiting;
        ShowWaiting();
    }

    /// <summary>
    /// Also runs at each change that the saving desk reports, so it must work at any time.
    /// </summary>
    void ShowWaiting()
    {
        // The awaited response may arrive after the panel was closed.
        if (entry == null) return;
        // Broader than isWaiting: work that the menu reports also hides the copy and move buttons,
        // but leaves the order buttons alone.
        var waits = isWaiting || Menu.IsGoing;
        copyBtn.Object.Active = moveButton.Object.Active = !waits;
        busy.Object.Active = waits;
        delete.Interactable = !waits;
        tags.ShowGoing();
        ShowOrder();
        ShowButtons();
    }
}

static class ArrangeVerbs
{
    /// <summary>
    /// The heading takes the top 40 of its section, so the content must start below that, as with
    /// the offsets of 48 and 74.
    /// </summary>
    public static Text Heading(this Builder inInside, string inText) =>
        inInside.Text("Heading", inText, 28, 800, Look.Ink, TextAnchor.MiddleLeft).Edge(Anchor.Top, 40);
}
