/*
 * Lets the parent check the children and closes itself once each remaining card is saved.
 * OpenPanel spawns a card per child and connects its save request to EditStudentSystem. The submit
 * button runs UpdateStudentsData, which checks all cards and starts SaveNext; from there each
 * finished save calls SaveNext again, until no unsaved card is left and ClosePanel brings up the
 * list of children. isConfirmed tells such a run from a single save by a card's own button. A
 * refusal ends the run, while a child that no longer exists is only taken out of it.
 */
using System.Numerics;
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts.Children;

/// <summary>
/// Shows the names and genders of all children, which the parent must confirm before using the home. The header of the home can still be used.
/// </summary>
public sealed class StudentDataVerificationPanel : AppPanel, IForm
{
    const float Width = 844, Gap = 20;

    readonly List<StudentDataVerificationCard> generatedCards = [];
    Text titleText = null!, descriptionText = null!;
    RefusedNote note = null!;
    /// <summary>
    /// Set by UpdateStudentsData and cleared by a refusal. While it is false, a finished save
    /// concerns just the card whose own button was pressed, and no other card is sent.
    /// </summary>
    bool isConfirmed;

    public Button submitButton = null!;
    public CustomGridLayout gridLayout = null!;
    public ScrollView scrollRect = null!;
    public string cardName = nameof(StudentDataVerificationCard);

    public bool IsUnsaved => generatedCards.Exists(static card => card.IsUnsaved);

    public static StudentDataVerificationPanel Build(Builder inScene)
    {
        var panel = inScene.Box("Check", Look.Cream).Fill().Object.Add<StudentDataVerificationPanel>();
        panel.Canvas.Order = 1;
        panel.Inside().Scenery(SceneryKind.Parent);
        var page = panel.Inside().Group("Page").Edge(Anchor.Center, 1080).Inside().Group("Column").Size(Width + 60, 1080).Inside();
        // Title, text and button start without words, because FixDisplay and Say choose them when
        // the panel opens.
        panel.titleText = page.Text("Title", "", 56, 800, Look.Ink).Edge(Anchor.Top, 80, 30, 30, 124);
        panel.descriptionText = page.Text("Text", "", 34, 500, Look.InkSoft).Edge(Anchor.Top, 48, 30, 30, 196);
        panel.titleText.Overflow = TextOverflow.Shrink;
        panel.scrollRect = page.Scroll("Children");
        panel.gridLayout = panel.scrollRect.Content.Object.Add<CustomGridLayout>();
        panel.gridLayout.alignment = Alignment.UpperCenter;
        panel.gridLayout.padding = new Vector2(0, 4);
        panel.gridLayout.spacing = new Vector2(0, Gap);
        panel.note = RefusedNote.Build(page, Width).At(Anchor.Bottom, 0, 158);
        panel.submitButton = page.Push("All correct", "", Look.Adult).Width(Width).At(Anchor.Bottom, 0, 28);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        submitButton.OnClick += UpdateStudentsData;
    }

    public override void OpenPanel(Action? callback = null)
    {
        base.OpenPanel(callback);
        foreach (var child in Models.parentChildren ?? [])
        {
            var card = Need<PoolSystem>().Spawn<StudentDataVerificationCard>(cardName, gridLayout.Object);
            card.Initialize();
            card.RequestStudentEdit = (shown, typed, done) => Need<EditStudentSystem>().RequestStudentEdit(shown, typed, stored =>
            {
                // Must run before SaveNext: it sets isUpdated on the card, without which SaveNext
                // would find the same card and send it again.
                done(stored);
                if (isConfirmed) SaveNext();
            }, refusal =>
            {
                // Stops the run. The cards saved so far keep isUpdated, so the next press sends
                // only those that are left.
                isConfirmed = false;
                Say(refusal);
            }, () => Miss(card, child));
            card.BindData(child);
            generatedCards.Add(card);
        }
        Say("");
        FixDisplay();
        scrollRect.VerticalPosition = 1;
    }

    public void FixDisplay()
    {
        // Without cards there is no first one to take the height from.
        if (generatedCards.Count == 0) return;
        var reading = Reading.Program;
        var isOne = generatedCards.Count == 1;
        titleText.Value = string.Format(null, UiTexts.Get(isOne ? "PupilCheckOne" : "PupilCheckSeveral"), generatedCards.Count);
        descriptionText.Value = UiTexts.Get(isOne ? "PupilCheckTextOne" : "PupilCheckText");
        titleText.Anchor = descriptionText.Anchor = reading.Start;
        scrollRect.Turn(reading, 0);
        gridLayout.Rect.Height = gridLayout.CalculateScrollHeight(generatedCards.Count, generatedCards[0].Rect.Height);
        gridLayout.UpdateLayout();
    }

    /// <summary>
    /// An empty id removes the message. With a message, the list gets 676 - 552 = 124 shorter to
    /// make room for the note above the button, and the button offers another try.
    /// </summary>
    void Say(string inRefusal)
    {
        note.Show(inRefusal);
        submitButton.Dress().Label!.Value = UiTexts.Get(inRefusal.Length > 0 ? "ButtonTryAgain" : "PupilCheckDone");
        scrollRect.Edge(Anchor.Top, inRefusal.Length > 0 ? 552 : 676, inDistance: 250);
    }

    /// <param name="index">The number of the card, counted from 1.</param>
    public void ScrollToTargetVertical(int index) =>
        Host.Tweens.To(scrollRect, () => scrollRect.VerticalPosition, value => scrollRect.VerticalPosition = value, 1 - (index - 1) / MathF.Max(1, generatedCards.Count - 1), 0.5f);

    /// <summary>Called when the parent confirms that all is correct. Saves the children that aren't saved yet.</summary>
    public void UpdateStudentsData()
    {
        if (!IsOpen) return;
        // Ends as the number of the topmost wrong card, counted from 1, or 0 if there is none. The
        // loop runs from the last card to the first and doesn't stop early, so that each card
        // without a valid name gets marked. If cards 2 and 3 of three are wrong, it ends at 2, and
        // the list scrolls to 1 - 1 / 2 = 0.5.
        var wrong = 0;
        for (var i = generatedCards.Count; i > 0; i--)
            if (!generatedCards[i - 1].IsValid(true)) wrong = i;
        if (wrong > 0)
        {
            // The card itself shows what to do.
            ScrollToTargetVertical(wrong);
            return;
        }
        Say("");
        isConfirmed = true;
        SaveNext();
    }

    /// <summary>
    /// Saves one card after the other. Each request locks the screen, so the parent can't type in a card that is about to be saved.
    /// </summary>
    void SaveNext()
    {
        if (!IsOpen) return;
        // BindData clears isUpdated and only a finished save sets it, so children that the parent
        // left as they were are sent too.
        if (generatedCards.Find(static card => !card.isUpdated) is { } next) next.SaveButtonClicked();
        else ClosePanel();
    }

    /// <summary>Removes a child that was deleted on another device. What was typed for the others stays.</summary>
    void Miss(StudentDataVerificationCard inCard, UserModel inChild)
    {
        Models.parentChildren!.RemoveAll(child => child.id == inChild.id);
        generatedCards.Remove(inCard);
        Need<PoolSystem>().Despawn(inCard.Object);
        FixDisplay();
        Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("ProfileDeleteNotFound"));
        // Goes on with the run that this child interrupted. With no card left, SaveNext closes the
        // panel even if nothing was confirmed.
        if (isConfirmed || generatedCards.Count == 0) SaveNext();
    }

    public override void ClosePanel(Action? callback = null)
    {
        // Must be cleared before GenerateStudents, which would otherwise open this check again
        // instead of the list.
        Models.parentUser!.fixStudents = false;
        Need<EditStudentSystem>().RequestVerifyStudents();
        Need<StudentListSystem>().GenerateStudents();
        base.ClosePanel(() =>
        {
            foreach (var card in generatedCards) Need<PoolSystem>().Despawn(card.Object);
            // OpenPanel only adds to this list, so cards that went back to the pool must not stay
            // in it.
            generatedCards.Clear();
            callback?.Invoke();
        });
    }
}
