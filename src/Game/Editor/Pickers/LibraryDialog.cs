using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>
/// A dialog for choosing from a library: its categories, a search, one page of
/// entries, and the buttons below them. Without entries, a message takes their place.
/// </summary>
public abstract class LibraryDialog : StaffDialog
{
    protected const float Width = 1800, Height = 1008, CategoriesTop = 98;
    const float Foot = 24, Patience = 0.25f;

    ScrollView categories = null!;
    CanvasGroup area = null!, waiting = null!;
    CanvasGroup? note;
    Text elementNumber = null!;
    Button submitBtn = null!, nextBtn = null!, previousBtn = null!;
    float categoriesWidth;

    protected RecyclingList List { get; private set; } = null!;
    public InputDress Search { get; protected set; } = null!;

    public event Action? OnSubmit, OnClear, OnClosed;
    /// <summary>Raised with true for the next page, and with false for the previous one.</summary>
    public event Action<bool>? OnTurn;

    /// <param name="inNone">The text of the button that removes the present choice.</param>
    /// <param name="inTop">The distance between the top of the dialog and the entries.</param>
    protected void PutTogether(string inNone, float inTop, float inGap, int inColumns)
    {
        var inside = Card.Inside();
        Cross(() => ClosePanel());
        categories = inside.ScrollAcross("Categories").At(Anchor.UpperLeft, Edge, -CategoriesTop).Size(0, CategoryButton.Height);
        area = inside.Group("Area").Fill(Edge, inTop, 0, 128);
        List = area.Inside().List("Entries", inGap, inColumns).Fill();
        List.View.VerticalBar!.StaffBar(9);
        waiting = area.Inside().Group("Waiting").Fill(0, 0, Edge, 0).Hidden();
        var clear = inside.StaffPush(inNone, inNone, inGlyph: "close").At(Anchor.LowerLeft, Edge, Foot);
        clear.OnClick += () => OnClear?.Invoke();
        elementNumber = inside.Text("Page", "", StaffLook.TextSize, 700, Look.Ink).At(Anchor.Bottom, 0, Foot).Size(140, StaffLook.Control);
        previousBtn = inside.StaffTool("Previous page", "back").At(Anchor.Bottom, -100, Foot);
        nextBtn = inside.StaffTool("Next page", "next").At(Anchor.Bottom, 100, Foot);
        previousBtn.OnClick += () => OnTurn?.Invoke(false);
        nextBtn.OnClick += () => OnTurn?.Invoke(true);
        submitBtn = inside.StaffPush("Choose", "Choose", StaffLook.Next, "check").At(Anchor.LowerRight, -Edge, Foot);
        submitBtn.OnClick += () => OnSubmit?.Invoke();
    }

    /// <summary>Builds the empty plates that stand for entries while these are loading, and a message over them.</summary>
    protected void BuildWaiting(Action<Builder> inPlates)
    {
        inPlates(waiting.Inside());
        waiting.Inside().StaffBusyCard();
    }

    internal CategoryButton AddCategory(int inId, string inName, EditorGroupColors inColors, string? inPicture, float inMost)
    {
        const float Gap = 12;
        var button = Host.Build(categories.Content.Object, inside => CategoryButton.Build(inside, inId, inName, inColors, inPicture)).At(Anchor.UpperLeft, categoriesWidth);
        categoriesWidth += button.Rect.Width + Gap;
        categories.Content.Width = categoriesWidth - Gap;
        categories.Width(MathF.Min(inMost, categoriesWidth - Gap));
        return button;
    }

    protected float CategoriesEnd => Edge + categories.Rect.Width;

    /// <summary>Shows that entries are loading. The old ones stay visible for a moment, because most responses arrive quickly.</summary>
    public void ShowBusy()
    {
        HideNote();
        LetButtons(false);
        CallLater(nameof(ShowBusy), () =>
        {
            LetButtons(false);
            List.View.Object.Active = false;
            waiting.Object.Active = true;
        }, Patience);
    }

    /// <param name="inFirst">The entry to which the list scrolls.</param>
    public void ShowEntries(int inCount, int inFirst, bool inCanSubmit)
    {
        // The list fills its cells when it becomes visible, so it must know the new entries before that.
        List.Count = inCount;
        EndBusy(true);
        List.View.VerticalPosition = 1;
        List.ScrollTo(inFirst);
        submitBtn.Interactable = inCanSubmit;
    }

    public void ShowPage(int inNumber, int inCount, bool inHasPrevious, bool inHasNext)
    {
        elementNumber.Value = $"{inNumber} / {inCount}";
        (previousBtn.Interactable, nextBtn.Interactable) = (inHasPrevious, inHasNext);
    }

    public void ShowChoice()
    {
        submitBtn.Interactable = true;
        Refresh();
    }

    public void Refresh() => List.Refill();

    public void ShowNothing(string inTitle, string inText) => Say(TumboState.Asleep, inTitle, inText, "", null);
    public void ShowFailure(string inText, Action inAgain) => Say(TumboState.WrongAnswer, "This page did not load", inText, "Try again", inAgain);

    void Say(TumboState inState, string inTitle, string inText, string inLabel, Action? inDo)
    {
        EndBusy(false);
        List.Count = 0;
        HideNote();
        note = Host.Build(area.Object, inside => inside.StaffNote(inState, inTitle, inText, inLabel, "retry", StaffLook.Outline, inDo, 700)).Scaled(1.25f).At(Anchor.Center, 0, inDo == null ? -60 : 0);
    }

    void HideNote()
    {
        note?.Object.Destroy();
        note = null;
    }

    void EndBusy(bool inHasEntries)
    {
        CancelCall(nameof(ShowBusy));
        waiting.Object.Active = false;
        List.View.Object.Active = inHasEntries;
    }

    void LetButtons(bool inMay) => submitBtn.Interactable = previousBtn.Interactable = nextBtn.Interactable = inMay;

    public override void ClosePanel(Action? callback = null) => base.ClosePanel(() =>
    {
        Clear();
        OnClosed?.Invoke();
        callback?.Invoke();
    });

    /// <summary>Empties the dialog, so that its last content doesn't appear when it opens again.</summary>
    public virtual void Clear()
    {
        EndBusy(false);
        HideNote();
        List.Count = 0;
        Search.Field.Value = "";
    }
}
